import { signInApp } from '../../../scripts/testing/appSession';
import { startServer } from '../../../scripts/testing/server';
import { SerialExecutor } from '../../core/serialExecutor';
import { RunnableTask, TaskError, createCompletion } from '../../core/task';
import * as utils from '../../core/utils';
import { ApiEndpoints } from '../../net/endpoints';
import { fetchWrapper, post } from '../../net/request';
import { buildEndpoint } from '../../net/servers';
import { xmppEnd } from '../../net/xmpp/client';
import { TaskTimedout } from './integration';
import { PollTask } from './pollTask';
import { TaskManager } from './taskManager';

const later = () => new Promise((resolve) => setTimeout(resolve));
const serial = () => new SerialExecutor((task) => task.start());

test('tasks of one executor run one after another, also past a failure', async () => {
  const log: string[] = [];
  const gate = createCompletion<void>();
  const first = new RunnableTask<void>(async () => {
    log.push('first');
    await gate.promise;
    throw new Error('broken');
  });
  const second = new RunnableTask(async () => log.push('second'));
  const executor = serial();
  executor.execute(first);
  executor.execute(first);
  executor.execute(second);
  await later();
  expect(log).toEqual(['first']);

  gate.complete();
  await expect(first.completion()).rejects.toThrow('broken');
  await second.completion();
  expect(log).toEqual(['first', 'second']);
  await expect(first.start()).rejects.toThrow(TaskError);
});

test('the first answer with its number completes a task, and later ones change nothing', async () => {
  expect(() => TaskManager.create('Unknown' as 'Test', {})).toThrow('unhandled task');
  const [one, two] = [TaskManager.create('Test', {}), TaskManager.create('Timeout', { timeout: 1, event: 'end' })];
  expect(two.getId()).toBe(one.getId() + 1);
  one.start();
  two.start();
  TaskManager.resolve(String(one.getId()), 'answer');
  TaskManager.resolve(String(one.getId()), 'late');
  expect(await one.completion()).toBe('answer');
  expect(await two.completion()).toEqual({ timeout: 1, event: 'end' });
});

test('the server is asked about a long task until it is done, and an outside service answers by its number', async () => {
  const server = await startServer();
  const { connect } = await signInApp(server, 'alice');
  await connect();

  jest.spyOn(utils, 'wait').mockImplementation(() => new Promise(setImmediate));
  await server.control('taskTime', { milliseconds: 50 });
  const create = async (name: string) => {
    const wanted = post({ dept: 'd1@agency.localhost', name, jid: 'i1@incident.localhost' });
    const task = new PollTask((await fetchWrapper(buildEndpoint(ApiEndpoints.INCIDENT_CREATE_GROUP_ASYNC), wanted)).body.task_id);
    void task.start();
    return task.completion();
  };
  // Whoever took a lost question for a failure would have the group made twice.
  for (const status of [0, 401, 503]) await server.control('spoil', { path: '/api/task_status', status });
  expect(await create('Valves')).toMatchObject({ success: true });
  await expect(create('')).rejects.toMatchObject({ outcome: 'refused', reason: expect.any(String) });

  const answered = TaskManager.create('Integration', { integrationId: '3', event: 'talk', channel: 5 });
  answered.start();
  expect(await answered.completion()).toEqual({ channel: 5 });
  const unknown = TaskManager.create('Integration', { integrationId: '99', event: 'talk' });
  unknown.start();
  await expect(unknown.completion()).rejects.toMatchObject({ reason: 'There is no such integration' });
  // Without the socket no answer comes.
  xmppEnd();
  const unanswered = TaskManager.create('Integration', { integrationId: '3', event: 'talk', timeout: 1 });
  unanswered.start();
  await expect(unanswered.completion()).rejects.toThrow(TaskTimedout);
  await server.stop();
});
