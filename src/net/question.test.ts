import { createCompletion } from '../core/task';
import { Events } from '../platform/events';
import { createLoader, createQuestions } from './question';
import { RequestError } from './request';

test('what is told while an answer is on its way is newer, and so is the answer to a later question', async () => {
  const { tell, ask } = createQuestions();
  const [first, second] = [createCompletion<string>(), createCompletion<string>()];
  tell('before');
  const [earlier, later] = [ask(first.promise, () => ['map']), ask(second.promise, () => ['map'])];
  tell('hose');
  second.complete('two');
  expect(await later).toEqual({ answer: 'two', newer: new Set(['hose']) });
  first.complete('one');
  expect(await earlier).toEqual({ answer: 'one', newer: new Set(['hose', 'map']) });
});

describe('a loader', () => {
  beforeEach(() => void jest.useFakeTimers());
  afterEach(() => void jest.useRealTimers());
  const passed = (seconds: number) => jest.advanceTimersByTimeAsync(seconds * 1000);

  test('asks a server that struggles ever more rarely, however often the same is named', async () => {
    const load = jest.fn().mockRejectedValue(new RequestError('', { status: 503 }));
    const ask = createLoader(load);
    const all: Promise<unknown>[] = [];
    for (let second = 0; second < 60; second++) {
      all.push(ask(['file']), ask(['file']));
      await passed(1);
    }
    expect(load).toHaveBeenCalledTimes(6);
    load.mockResolvedValue('there');
    await passed(30);
    await Promise.all(all);
    expect(load).toHaveBeenCalledTimes(7);
  });

  test('ends with a refusal, and begins anew when it is named again', async () => {
    const load = jest.fn().mockRejectedValue(new RequestError('', { status: 403 }));
    const ask = createLoader(load);
    await expect(ask(['file'])).rejects.toMatchObject({ outcome: 'refused' });
    await expect(ask(['file'])).rejects.toMatchObject({ outcome: 'refused' });
    expect(load).toHaveBeenCalledTimes(2);
  });

  test('asks anew after a lost connection, and whoever has asked before has that answer too', async () => {
    const answers = [createCompletion<void>(), createCompletion<void>()];
    const load = jest.fn().mockReturnValueOnce(answers[0].promise).mockReturnValueOnce(answers[1].promise);
    const ask = createLoader(load);
    const before = ask(['map', 'files']);
    Events.emit('connected', false);
    const after = ask(['map']);
    expect(load.mock.calls).toEqual([[['map', 'files']], [['map']]]);
    answers[0].fail(new RequestError('lost'));
    answers[1].complete();
    await after;
    load.mockResolvedValue(undefined);
    await passed(1);
    await before;
    expect(load.mock.calls[2]).toEqual([['files']]);
  });
});
