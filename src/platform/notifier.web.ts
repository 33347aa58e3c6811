import type { ShownNotification } from './notifier';

const shown = new Map<number, Notification>();

export const withdrawNotification = (id: number) => {
  shown.get(id)?.close();
  shown.delete(id);
};

export const showNotification = async ({ id, title, text, sound }: ShownNotification): Promise<void> => {
  if (globalThis.Notification?.permission !== 'granted') return;
  try {
    // One takes the place of the last of its kind, which alone would make no sound.
    const options: NotificationOptions & { renotify: boolean } = { body: text, tag: String(id), silent: !sound, renotify: true };
    const notification = new Notification(title, options);
    notification.onclick = () => {
      window.focus();
      notification.close();
    };
    shown.set(id, notification);
  } catch {
    // Some browsers grant the permission but let no page show a notification. The marks in the app say the same.
  }
};
