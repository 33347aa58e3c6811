import type { ShownNotification } from './notifier';

const shown = new Map<number, Notification>();

export const withdrawNotification = (id: number) => {
  shown.get(id)?.close();
  shown.delete(id);
};

export const showNotification = async ({ id, title, text, sound }: ShownNotification): Promise<void> => {
  if (globalThis.Notification?.permission !== 'granted') return;
  try {
    const notification = new Notification(title, { body: text, tag: String(id), silent: !sound });
    notification.onclick = () => {
      window.focus();
      notification.close();
    };
    shown.set(id, notification);
  } catch {
    // Some browsers grant the permission but let no page show a notification. The marks in the app say the same.
  }
};
