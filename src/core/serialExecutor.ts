import { createSerial } from '../platform/serial';
import { RunnableTask, type Task } from './task';

/** Runs tasks strictly one after another, whether they complete or fail. */
export class SerialExecutor {
  private readonly inTurn = createSerial();

  constructor(private readonly executor: (task: Task) => void) {}

  execute(task: Task) {
    void this.inTurn(() => {
      const turn = new RunnableTask(() => task.start());
      this.executor(turn);
      return turn.completion();
    }).catch(() => undefined);
  }
}
