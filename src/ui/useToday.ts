import { useSyncExternalStore } from 'react';
import { runAt } from '../core/runAt';
import { AppState } from '../platform/appState';

const today = () => new Date().toDateString();

const watch = (changed: () => void) => {
  let cancel = () => {};
  const wait = () => {
    cancel();
    cancel = runAt(new Date().setHours(24, 0, 0, 0), look);
  };
  const look = () => {
    wait();
    changed();
  };
  wait();
  // While a phone sleeps, its timers stand still.
  const { remove } = AppState.add((state) => state === 'active' && look());
  return () => {
    cancel();
    remove();
  };
};

/** For what tells the times of this day without it. A command post leaves the app open over midnight. */
export const useToday = () => useSyncExternalStore(watch, today);
