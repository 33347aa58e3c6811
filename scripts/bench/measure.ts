import type { Answers } from './answers';

/** One line of the table. What was measured has to stay below `limit`; `basis` says what a limit is made of that is no fixed one. */
export type Figure = { name: string; limit: number; basis?: string } & ({ ms: number } | { kB: number });
/** Gets the answers of the server, as texts. */
export type Measurement = (answers: Answers) => Figure[] | Promise<Figure[]>;

export const median = (times: number[]) => times.sort((a, b) => a - b)[times.length >> 1];

/** How long the work takes on what `prepare` gives it, which does not count. */
export const time = <T>(work: (given: T) => unknown, prepare: () => T) => {
  const given = prepare();
  const start = performance.now();
  work(given);
  return performance.now() - start;
};

/** Runs it often enough for the engine to know the code, and for a pause of its own not to count. */
export const repeat = <T>(run: () => T, times = 9): T[] => Array.from({ length: times }, run);
