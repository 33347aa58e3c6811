const WITHOUT_ANSWER = 8000;
const AFTER_FAILURES = [1000, 2000, 4000, 5000];
const MOST = 3;

type Wish<T> = {
  attempt: (signal: AbortSignal) => Promise<T>;
  /** Whether a failure is an answer: trying again would change nothing. */
  isAnswer: (error: unknown) => boolean;
  /** Asked before each try: once it is false, the wait fails. */
  isWanted: () => boolean;
};

/**
 * For what has to arrive as soon as anything does. A slow try is not cut off, since on a slow line none would ever count: others begin
 * beside it, and the first answer ends them all. With a fourth the oldest ends.
 */
export const insist = <T>({ attempt, isAnswer, isWanted }: Wish<T>) =>
  new Promise<T>((resolve, reject) => {
    const underWay = new Set<AbortController>();
    let failures = 0;
    let due = Infinity;
    let timer: ReturnType<typeof setTimeout> | undefined;

    const end = () => {
      clearTimeout(timer);
      due = -Infinity;
      underWay.forEach((one) => one.abort());
      underWay.clear();
    };
    const plan = (ms: number) => {
      if (Date.now() + ms >= due) return;
      due = Date.now() + ms;
      clearTimeout(timer);
      timer = setTimeout(begin, ms);
    };
    const begin = () => {
      if (!isWanted()) {
        end();
        return reject(new Error('Nobody waits for it any more'));
      }
      const [oldest] = underWay;
      if (underWay.size === MOST) {
        underWay.delete(oldest);
        oldest.abort();
      }
      const mine = new AbortController();
      underWay.add(mine);
      due = Infinity;
      plan(WITHOUT_ANSWER);
      attempt(mine.signal).then(
        (answer) => {
          underWay.delete(mine);
          end();
          resolve(answer);
        },
        (error) => {
          if (!underWay.delete(mine)) return;
          if (isAnswer(error)) {
            end();
            reject(error);
          } else plan(AFTER_FAILURES[Math.min(failures++, AFTER_FAILURES.length - 1)]);
        },
      );
    };
    begin();
  });
