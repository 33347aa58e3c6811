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
const NAMES: Record<string, string> = {
  emergency: 'emergencyAlert:title',
  content: 'mobile:newContent',
  loneWorker: 'mobile:loneWorker',
};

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

/** One that is withdrawn at once would otherwise come after that. */
let last = Promise.resolve();
const inTurn = (task: () => Promise<unknown>) => (last = last.then(async () => void (await task())).catch(CrashReporter.report));

export const withdrawNotification = (id: number) => {
  void inTurn(() => Notifications.dismissNotificationAsync(String(id)));
};

export const showNotification = (notification: ShownNotification): Promise<void> =>
  inTurn(async () =>
    Notifications.scheduleNotificationAsync({
      identifier: String(notification.id),
      content: { title: notification.title, body: notification.text },
      trigger: { channelId: await openChannel(notification) },
    }),
  );
