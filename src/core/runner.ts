import { CrashReporter } from '../platform/crash';

const START_DELAY = 100;

/**
 * Does one piece of work at a time, however often it is started. `work` gives how long to wait before the next piece, and nothing
 * when there is none.
 */
export const createRunner = (work: () => Promise<number | undefined>) => {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let run: { startAgain?: true } | undefined;
  let isStopped = false;

  const start = (delay = START_DELAY) => {
    if (isStopped) return;
    if (run) {
      run.startAgain = true;
      return;
    }
    clearTimeout(timer);
    timer = setTimeout(() => void doNext(), delay);
  };
  const doNext = async () => {
    const mine: typeof run = (run = {});
    const pause = await work().catch((error) => void CrashReporter.report(error));
    const isForgotten = run !== mine;
    if (!isForgotten) run = undefined;
    // What came behind forgotten work may have had to wait for it.
    if (isForgotten || mine.startAgain) start();
    else if (pause !== undefined) start(pause);
  };
  /** What is under way goes on, but nobody waits for it. */
  const stop = () => {
    clearTimeout(timer);
    run = undefined;
    isStopped = true;
  };
  const restart = () => {
    stop();
    isStopped = false;
    start();
  };
  return { start, stop, restart };
};
