import { insist } from './insist';

/** What happens to each try, by the second at which it begins: when and how it is answered, or that it is ended. */
const follow = async (answers: (string | undefined)[], seconds: number) => {
  jest.useFakeTimers();
  const start = Date.now();
  const now = () => Math.round((Date.now() - start) / 1000);
  const log: string[] = [];
  let number = 0;
  const attempt = (signal: AbortSignal) => {
    const began = now();
    const [after, how] = (answers[number++] ?? '').split(' ');
    log.push(`${began}`);
    return new Promise<void>((resolve, reject) => {
      signal.addEventListener('abort', () => {
        log.push(`${began} ended at ${now()}`);
        reject(new Error('ended'));
      });
      if (how) setTimeout(() => (how === 'done' ? resolve() : reject(new Error(how))), Number(after) * 1000);
    });
  };
  const isAnswer = (error: unknown) => (error as Error).message === 'refused';
  insist({ attempt, isAnswer, isWanted: () => now() < 60 }).then(
    () => log.push(`done at ${now()}`),
    ({ message }) => log.push(`${message} at ${now()}`),
  );
  for (let i = 0; i < seconds * 10; i++) await jest.advanceTimersByTimeAsync(100);
  jest.useRealTimers();
  return log.join(', ');
};

test.each([
  ['the first try is answered', ['1 done'], '0, done at 1'],
  ['every answer takes ten seconds', ['10 done', '10 done'], '0, 8, 8 ended at 10, done at 10'],
  ['tries fail', Array(7).fill('0 failed'), '0, 1, 3, 7, 12, 17, 22, 27'],
  ['the server refuses', ['20 done', '1 refused'], '0, 8, 0 ended at 9, refused at 9'],
  ['one hangs and the next fails', [undefined, '1 failed', '1 done'], '0, 8, 10, 0 ended at 11, done at 11'],
])('when %s', async (_, answers, expected) => expect(await follow(answers, 32)).toBe(expected));

test('with a fourth try under way the oldest ends, and nothing comes when it is not wanted any more', async () => {
  expect(await follow([], 100)).toMatch(/^0, 8, 16, 0 ended at 24, 24, .*, 48 ended at 64, 56 ended at 64, Nobody waits .* at 64$/);
});
