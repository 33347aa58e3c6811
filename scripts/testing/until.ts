import { setTimeout as pause } from 'node:timers/promises';

/** On busy cores one step may take long; this only ends what hangs. */
export const LONGEST_STEP = 100_000;

/** Asks again and again until there is something, and gives it. The pauses leave a busy page and server the time to get there. */
export const until = async <T>(ask: () => T | Promise<T>) => {
  const end = performance.now() + LONGEST_STEP;
  for (;;) {
    const answer = await ask();
    if (answer) return answer;
    if (performance.now() > end) throw new Error(`Still nothing from ${ask}`);
    await pause(20);
  }
};
