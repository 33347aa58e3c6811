import { CrashReporter } from '../platform/crash';
import { createSerial } from '../platform/serial';

type Job = { process: () => Promise<unknown> };

const inTurn = createSerial();

/** Runs jobs one after another. A job that fails is reported and holds nobody up. */
export const SerialQueue = {
  addToQueue: ({ process }: Job) => void inTurn(process).catch(CrashReporter.report),
};
