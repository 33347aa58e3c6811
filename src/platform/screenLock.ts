import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';
import { AppState } from './appState';
import { CrashReporter } from './crash';

const TAG = 'screen';
let isWanted = false;

/** Whether the screen stays on while the app is open. */
export const keepScreenOn = (on: boolean): Promise<void> => {
  isWanted = on;
  return on ? activateKeepAwakeAsync(TAG) : deactivateKeepAwake(TAG);
};

/** For whoever has taken the window's lock away with his own. It is only set again once it has been given up. */
export const renewScreenLock = async () => {
  if (!isWanted) return;
  await deactivateKeepAwake(TAG);
  if (isWanted) await activateKeepAwakeAsync(TAG);
};

// A window that is opened anew has none.
AppState.add((state) => {
  if (state === 'active') renewScreenLock().catch(CrashReporter.report);
});
