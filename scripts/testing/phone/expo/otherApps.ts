import type { App } from '../app';
import type { StandIn } from '../expoBridge';

interface Intent {
  data?: string;
  type?: string;
  flags?: number;
  extra?: Record<string, unknown>;
}

/** FLAG_ACTIVITY_NEW_TASK */
const OWN_TASK = 0x10000000;

/** Windows of other apps. The test is the one who uses them. */
export const otherApps = ({ activity }: App): Record<string, StandIn> => {
  let isWaiting = false;
  return {
    ExpoIntentLauncher: {
      startActivity: async (action: string, intent: Intent) => {
        if (isWaiting)
          throw new Error('IntentLauncher activity is already started. You need to wait for its result before starting another activity.');
        if (!activity.exists()) throw new Error('The current activity is no longer available');
        const window = activity.goTo({ action, ...intent });
        // One with a task of its own gives its result at once. The others are waited for, also when the app's screen has gone meanwhile.
        if ((intent.flags ?? 0) & OWN_TASK) return { resultCode: 0 };
        isWaiting = true;
        const data = await window;
        isWaiting = false;
        return data ? { resultCode: -1, data } : { resultCode: 0 };
      },
    },
  };
};
