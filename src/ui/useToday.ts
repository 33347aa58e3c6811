import { useSyncExternalStore } from 'react';
import { runAt } from '../core/runAt';

const today = () => new Date().toDateString();

const watch = (changed: () => void) => {
  let cancel = () => {};
  const wait = () => {
    cancel = runAt(new Date().setHours(24, 0, 0, 0), () => {
      wait();
      changed();
    });
  };
  wait();
  return () => cancel();
};

/** For what tells the times of this day without it. A command post leaves the app open over midnight. */
export const useToday = () => useSyncExternalStore(watch, today);
