import { isDeptJid } from '../../core/jid';
import type { State, Thunk } from '../../store/access';
import { ServiceRegistry } from '../services';
import { ContextReceiver } from './notificationConfig';

export const NOTIFICATION_GENERAL = 'NOTIFICATION_GENERAL';
export const NOTIFICATION_NEW_MESSAGE = 'NOTIFICATION_NEW_MESSAGE';
export const NOTIFICATION_NEW_FILE = 'NOTIFICATION_NEW_FILE';
export const NOTIFICATION_NEW_GROUP = 'NOTIFICATION_NEW_GROUP';

type NotificationData = { recipient?: string };
/** Something of which somebody may want to be told. */
export type Notice = [kind: string, recipient?: string];

/** What the notification settings say of it; nothing when they leave no choice. */
const settingOf = ({ notificationConfig, me, activeGroups }: State, [kind, recipient]: Notice) => {
  const { categories } = notificationConfig;
  const reaches = (receiver: number) => {
    const isMine = recipient === me;
    const isActive = recipient === activeGroups[0];
    switch (receiver) {
      case ContextReceiver.All:
        return true;
      case ContextReceiver.Active:
        return isActive;
      case ContextReceiver.Private:
        return isMine;
      case ContextReceiver.PrivateAndActive:
        return isMine || isActive;
      default:
        return false;
    }
  };
  const configured: Record<string, (() => boolean) | undefined> = {
    [NOTIFICATION_NEW_MESSAGE]: () => reaches(categories.messages),
    [NOTIFICATION_NEW_FILE]: () => reaches(categories.files),
    [NOTIFICATION_NEW_GROUP]: () => categories.newGroups === ContextReceiver.All,
  };
  return isDeptJid(recipient) ? undefined : configured[kind]?.();
};

/** Notifies the user of an event, as far as the notification settings let it through. */
export const createNotification =
  (kind: string = NOTIFICATION_GENERAL, data: NotificationData = {}): Thunk<{ type: string; data: NotificationData }> =>
  (_, getState) => {
    const { appInForeground, notificationConfig } = getState();
    const setting = settingOf(getState(), [kind, data.recipient]);
    const { sound, vibrate } = setting ? notificationConfig : { sound: true, vibrate: true };
    if (setting !== false) ServiceRegistry.Notification.createLegacy(1, sound, vibrate, !appInForeground);
    return { type: 'CREATE_NOTIFICATION', data };
  };

/** One notification for all that has come together: the one that is heard best. */
export const notifyOnce =
  (notices: Notice[]): Thunk =>
  (dispatch, getState) => {
    const settings = notices.map((notice) => settingOf(getState(), notice));
    const found = notices[settings.indexOf(undefined)] ?? notices[settings.indexOf(true)];
    if (found) dispatch(createNotification(found[0], { recipient: found[1] }));
  };
