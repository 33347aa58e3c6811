import * as Notifications from 'expo-notifications';
import { i18n } from '../i18n';
import { CrashReporter } from './crash';

export interface ShownNotification {
  id: number;
  channel: string;
  title: string;
  text: string;
  sound: boolean;
  vibrate: boolean;
}

// Without this handler the system shows no notification while the app is open, not even that of an emergency.
Notifications.setNotificationHandler({
  handleNotification: async () => ({ shouldShowBanner: true, shouldShowList: true, shouldPlaySound: true, shouldSetBadge: false }),
});

/** As the system's own settings list the channels. */
const NAMES: Record<string, string> = { emergency: 'emergencyAlert:title', content: 'mobile:newContent' };

// The system lets a channel, not a notification, decide about sound and vibration.
const openChannel = async ({ channel, sound, vibrate }: ShownNotification) => {
  const id = [channel, sound && 'sound', vibrate && 'vibration'].filter(Boolean).join('-');
  const name = [NAMES[channel], sound && 'mobile:sound', vibrate && 'mobile:vibrate'].flatMap((key) => (key ? i18n.t(key) : [])).join(', ');
  await Notifications.setNotificationChannelAsync(id, {
    name,
    importance: Notifications.AndroidImportance.HIGH,
    sound: sound ? 'default' : null,
    enableVibrate: vibrate,
  });
  return id;
};

export const withdrawNotification = (id: number) => {
  Notifications.dismissNotificationAsync(String(id)).catch(CrashReporter.report);
};

export const showNotification = async (notification: ShownNotification): Promise<void> => {
  try {
    await Notifications.scheduleNotificationAsync({
      identifier: String(notification.id),
      content: { title: notification.title, body: notification.text },
      trigger: { channelId: await openChannel(notification) },
    });
  } catch (error) {
    CrashReporter.report(error);
  }
};
