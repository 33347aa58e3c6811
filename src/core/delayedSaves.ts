import debounce from 'lodash/debounce';

const savers: { flush: () => void }[] = [];

/** A save that waits until `ms` have passed without another one, but not for ever. */
export const delayedSave = <A extends unknown[]>(save: (...args: A) => unknown, ms: number) => {
  const saver = debounce(save, ms, { maxWait: 10 * ms });
  savers.push(saver);
  return saver;
};

/** For a save that is delayed by other means: it runs before a log-out too, or its last value would be lost. */
export const flushBeforeLogOut = (saver: { flush: () => void }) => void savers.push(saver);

/** Runs what still waits: before the account goes, and before what is saved is read again. */
export const flushSaves = () => savers.forEach((saver) => saver.flush());
