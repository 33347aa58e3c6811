import { failure, refuse, text, type Call, type Feature, type Reply } from '../routing';
import type { World } from '../world';

/** Does the work after the answer; clients ask for its outcome by the number that they get. */
export const later = (world: World, work: () => Reply) => {
  const task_id = String(world.nextId());
  world.tasks.set(task_id, { status: 'pending' });
  setTimeout(() => {
    try {
      world.tasks.set(task_id, { status: 'success', result: { success: true, ...(work() as object | undefined) } });
    } catch (error) {
      world.tasks.set(task_id, { success: false, status: 'error', result: failure(error).reply });
    }
  }, world.taskTime);
  return { task_id };
};

/** The two roads to a long piece of work: one answers when it is done, its "_async" twin at once. */
export const withTwin = (route: string, work: (call: Call) => Reply) => ({
  [route]: work,
  [`${route}_async`]: (call: Call) => later(call.world, () => work(call)),
});

export const tasks: Feature = {
  routes: {
    'GET /api/task_status': ({ world, fields }) => world.tasks.get(text(fields, 'task_id')) ?? refuse('There is no such task'),
  },
};
