/*
 * Shows notifications by storing them on the device under their id. Out of the app's sight this
 * happens at once; otherwise schedule puts the showing into waiting and sends an event, and
 * handleNotificationAsync later carries it out or drops it.
 */
import type { App } from '../app';
import type { StandIn } from '../expoBridge';

const PERMISSION = 'android.permission.POST_NOTIFICATIONS';

/** The system's notifications. While the app is seen it asks the app before it shows one, and shows none without an answer. */
export const notifications = ({ device, activity, emitExpo }: App): Record<string, StandIn> => {
  // Uses the stored grant unless device.ask has just given a new one. Without an entry the answer
  // is 'denied' with canAskAgain true, so the app may still ask.
  const status = (grant = device.grants.get(PERMISSION)) => ({
    status: grant === 'granted' ? 'granted' : 'denied',
    granted: grant === 'granted',
    canAskAgain: grant !== 'never_ask_again',
    expires: 'never',
    android: { importance: 3 },
  });
  const waiting = new Map<string, () => void>();

  const schedule = (id: string, { title, body }: { title: string; body: string }, trigger: { channelId?: string } | null) => {
    const show = () => {
      // Checked when it is shown, not when it is scheduled, so a permission withdrawn in between
      // counts. The caller gets its id either way.
      if (device.grants.get(PERMISSION) !== 'granted') return;
      device.notifications.set(id, { title, text: body, channel: trigger?.channelId });
      device.notices++;
    };
    if (!activity.isSeen()) show();
    else {
      // Stored before the event goes out, so that an answer finds it even if it comes while the
      // event is being sent.
      waiting.set(id, show);
      const request = { identifier: id, content: { title, body }, trigger };
      emitExpo('ExpoNotificationsHandlerModule', 'onHandleNotification', { id, notification: { date: Date.now(), request } });
    }
    return id;
  };

  return {
    ExpoNotificationsHandlerModule: {
      handleNotificationAsync: (id: string, behaviour: { shouldShowBanner: boolean; shouldShowList: boolean }) => {
        // Banner or list, either is enough. The entry is deleted after the first answer, so a
        // second one for the same id does nothing.
        if (behaviour.shouldShowBanner || behaviour.shouldShowList) waiting.get(id)?.();
        waiting.delete(id);
      },
    },
    NotificationsServerRegistrationModule: { getRegistrationInfoAsync: () => null },
    ExpoNotificationsEmitter: { getLastNotificationResponse: () => null },
    ExpoNotificationPermissionsModule: {
      getPermissionsAsync: () => status(),
      requestPermissionsAsync: () => status(device.ask(PERMISSION)),
    },
    ExpoNotificationChannelManager: {
      setNotificationChannelAsync: (id: string, channel: object) => ({ id, ...channel }),
    },
    ExpoNotificationScheduler: { scheduleNotificationAsync: schedule },
    ExpoNotificationPresenter: { dismissNotificationAsync: (id: string) => void device.notifications.delete(id) },
  };
};
