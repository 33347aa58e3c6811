import { AppState } from './appState';

let isWanted = false;
let lock: Promise<WakeLockSentinel | undefined> | undefined;

// A browser may refuse, with a battery that runs low for instance; then the screen follows the system's rule.
const take = () => {
  if (isWanted && AppState.current() === 'active') lock = navigator.wakeLock?.request('screen').catch(() => undefined);
};
// A hidden page loses it.
AppState.add(take);

/** Whether the screen stays on while the app is open. */
export const keepScreenOn = async (on: boolean): Promise<void> => {
  if (on === isWanted) return;
  isWanted = on;
  if (on) take();
  else await (await lock)?.release();
};

/** Here nobody else takes it away. */
export const renewScreenLock = async () => {};
