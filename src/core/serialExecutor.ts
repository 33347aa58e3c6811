import { RunnableTask, type Task } from './task';

/** Runs tasks strictly one after another, whether they complete or fail. */
export class SerialExecutor {
  private readonly tasks: Task[] = [];
  private active?: Task;

  constructor(private readonly executor: (task: Task) => void) {}

  execute(task: Task) {
    const turn = async () => {
      try {
        await task.start();
      } finally {
        this.scheduleNext();
      }
    };
    this.tasks.push(new RunnableTask(turn));
    if (!this.active) this.scheduleNext();
  }

  private scheduleNext() {
    this.active = this.tasks.shift();
    if (this.active) this.executor(this.active);
  }
}
