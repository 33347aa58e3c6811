/*
 * Checks how many questions `inTurn` lets run at a time, and in which order the waiting ones
 * begin. The server made by `open` notes a question when it begins and leaves it open until the
 * test answers, so the length of `answers` is the number that is running. `proxyOrigin` is set
 * first, since only addresses below it have to wait.
 */
import { given } from './app';
import { inTurn, type Asker } from './turns';

Object.assign(given, { proxyOrigin: 'https://here.test' });

/**
 * Promises that are already resolved run their callbacks before this one does, so the next
 * question has begun by then.
 */
const settled = () => new Promise(setImmediate);

/** A server that answers when the test wants it. */
const open = () => {
  const asked: string[] = [];
  const answers: (() => void)[] = [];
  const ask = (name: string, asker: Asker, signal?: AbortSignal, host = 'here.test') => {
    const wait = () => {
      asked.push(name);
      return new Promise<void>((answer) => answers.push(answer));
    };
    return inTurn(`https://${host}/${name}`, asker, wait, signal);
  };
  const answer = async () => {
    answers.shift()?.();
    await settled();
  };
  return { asked, answers, ask, answer };
};

test.each<[string, number, ...Asker[]]>([
  ['the ground', 4, { line: 'ground' }],
  ['layers above it', 2, { line: 'above' }, { line: 'above' }],
  ['a layer that does not answer', 1, { line: 'above', isSilent: true }],
  ['what is kept on the device', 1, { line: 'renewal' }],
  ['all of it together', 4, { line: 'download' }, { line: 'above' }, { line: 'features' }, { line: 'renewal' }, { line: 'ground' }],
])('the server is asked for %s %d at a time, until all has come', async (_, most, ...askers) => {
  const { asked, answers, ask, answer } = open();
  // The six share one asker object: a silent layer is held to one question by that object, not by
  // its line.
  for (const asker of askers) for (let number = 0; number < 6; number++) void ask('tile', asker);
  await settled();
  expect(answers).toHaveLength(most);
  while (answers.length > 0) {
    expect(answers.length).toBeLessThanOrEqual(most);
    await answer();
  }
  expect(asked).toHaveLength(6 * askers.length);
});

test('the ground goes first; what lies outside, or is given up, does not wait', async () => {
  const { asked, answers, ask, answer } = open();
  const [download, above]: Asker[] = [{ line: 'download' }, { line: 'above' }];
  const giving = new AbortController();
  // These four take all places, so what follows on the same server has to wait and shows its
  // order.
  for (let number = 0; number < 4; number++) void ask('running', download);
  void ask('download', download);
  void ask('given up', download, giving.signal);
  void ask('above', above);
  void ask('ground', { line: 'ground' });
  void ask('outside', above, undefined, 'there.test');
  giving.abort();
  while (answers.length > 0) await answer();
  expect(asked.filter((name) => name !== 'running')).toEqual(['outside', 'given up', 'ground', 'above', 'download']);
});
