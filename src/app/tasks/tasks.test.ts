/*
 * Checks that one executor runs its tasks in order, and that TaskManager matches answers to tasks
 * by number.
 */
import { SerialExecutor } from './serialExecutor';
import { RunnableTask, TaskError, createCompletion } from './task';
import { TaskManager } from './taskManager';

const later = () => new Promise((resolve) => setTimeout(resolve));
const serial = () => new SerialExecutor((task) => task.start());

test('tasks of one executor run one after another, also past a failure', async () => {
  const log: string[] = [];
  // Holds the first task open, so that the log can show whether the second one waits.
  const gate = createCompletion<void>();
  const first = new RunnableTask<void>(async () => {
    log.push('first');
    await gate.promise;
    throw new Error('broken');
  });
  const second = new RunnableTask(async () => log.push('second'));
  const executor = serial();
  // The same task is handed over twice, yet the log must hold a single 'first'.
  executor.execute(first);
  executor.execute(first);
  executor.execute(second);
  expect(log).toEqual(['first']);
  await later();
  expect(log).toEqual(['first']);

  gate.complete();
  await expect(first.completion()).rejects.toThrow('broken');
  await second.completion();
  expect(log).toEqual(['first', 'second']);
  // A task that has already run cannot be started again.
  await expect(first.start()).rejects.toThrow(TaskError);
});

test('the first answer with its number completes a task, and later ones change nothing', async () => {
  expect(() => TaskManager.create('Unknown' as 'Test', {})).toThrow('unhandled task');
  const [one, two] = [TaskManager.create('Test', {}), TaskManager.create('Timeout', { timeout: 1, event: 'end' })];
  expect(two.getId()).toBe(one.getId() + 1);
  one.start();
  two.start();
  // The number is passed as text, although getId gives a number that can be added to.
  TaskManager.resolve(String(one.getId()), 'answer');
  TaskManager.resolve(String(one.getId()), 'late');
  expect(await one.completion()).toBe('answer');
  expect(await two.completion()).toEqual({ timeout: 1, event: 'end' });
});
