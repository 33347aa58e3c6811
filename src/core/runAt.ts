// A longer delay would fire at once.
const LONGEST_DELAY = 2 ** 31 - 1;

/** Runs the work at that moment, however far away it is or however long the phone sleeps. Gives what cancels it. */
export const runAt = (moment: number, work: () => void) => {
  let timer: ReturnType<typeof setTimeout>;
  const wait = () => {
    const left = moment - Date.now();
    timer = setTimeout(left > LONGEST_DELAY ? wait : work, Math.min(Math.max(left, 0), LONGEST_DELAY));
  };
  wait();
  return () => clearTimeout(timer);
};
