/** Runs asynchronous work strictly one after another, in the order asked; a failure ends only its own piece. */
export const createSerial = () => {
  let last: Promise<unknown> = Promise.resolve();
  return <T>(work: () => Promise<T>): Promise<T> => {
    const result = last.then(work);
    last = result.catch(() => undefined);
    return result;
  };
};
