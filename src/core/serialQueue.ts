import { CrashReporter } from '../platform/crash';

type Job = { process: () => Promise<unknown> };

/** Runs jobs one after another. A job that fails is reported and holds nobody up. */
export const SerialQueue = {
  last: Promise.resolve() as Promise<unknown>,
  addToQueue({ process }: Job) {
    this.last = this.last.then(process).catch((error) => CrashReporter.report(error));
  },
};
