import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';

// A name of its own: the app also stays awake for other reasons, and each ends by itself.
const TAG = 'screen';

/** Whether the screen stays on while the app is open. */
export const keepScreenOn = (on: boolean): Promise<void> => (on ? activateKeepAwakeAsync(TAG) : deactivateKeepAwake(TAG));
