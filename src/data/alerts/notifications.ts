import { isDeptJid } from '../../core/jid';
import type { Thunk } from '../../store/access';
import { ServiceRegistry } from '../services';
import { ContextReceiver } from './notificationConfig';

export const NOTIFICATION_GENERAL = 'NOTIFICATION_GENERAL';
export const NOTIFICATION_NEW_MESSAGE = 'NOTIFICATION_NEW_MESSAGE';
export const NOTIFICATION_NEW_FILE = 'NOTIFICATION_NEW_FILE';
export const NOTIFICATION_NEW_GROUP = 'NOTIFICATION_NEW_GROUP';

type NotificationData = { recipient?: string };

/** Notifies the user of an event, as far as the notification settings let it through. */
export const createNotification =
  (kind: string = NOTIFICATION_GENERAL, data: NotificationData = {}): Thunk<{ type: string; data: NotificationData }> =>
  (_, getState) => {
    const { appInForeground, notificationConfig, me, activeGroups } = getState();
    const { categories, sound, vibrate } = notificationConfig;
    const { recipient } = data;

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

    const shows = isDeptJid(recipient) ? undefined : configured[kind];
    if (!shows) ServiceRegistry.Notification.createLegacy(1, true, true, !appInForeground);
    else if (shows()) ServiceRegistry.Notification.createLegacy(1, sound, vibrate, !appInForeground);
    return { type: 'CREATE_NOTIFICATION', data };
  };
