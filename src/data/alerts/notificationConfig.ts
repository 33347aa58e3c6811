/*
 * Holds the user's notification settings and their defaults, with the text keys under which the
 * receiver choices are shown. `update` carries a whole configuration, and the reducer puts it in
 * place of the old one without merging, so a caller must pass on the fields it does not change.
 */
import { slice } from '../../store/slice';

/** Whose events of a category reach the user. */
export const ContextReceiver = { None: 0, All: 1, Active: 2, Private: 3, PrivateAndActive: 4 } as const;

/** Bits of the push-to-talk tone categories. */
export const Flag = { Sound: 1, Vibration: 2 } as const;

export const ContextReceiverTranslationsMap: Record<number, string> = {
  [ContextReceiver.Active]: 'settings:notificationsSettings:optionActive',
  [ContextReceiver.All]: 'settings:notificationsSettings:optionAll',
  [ContextReceiver.Private]: 'settings:notificationsSettings:optionPrivate',
  [ContextReceiver.PrivateAndActive]: 'settings:notificationsSettings:optionPrivateAndActive',
  [ContextReceiver.None]: 'settings:notificationsSettings:optionNone',
};

export type NotificationConfig = {
  sound: boolean;
  vibrate: boolean;
  /**
   * Two encodings share this type: the first three hold a `ContextReceiver`, the tones hold `Flag`
   * bits. Sound and vibration together give 1 | 2 = 3, which as a receiver would mean `Private`.
   */
  categories: Record<'messages' | 'files' | 'newGroups' | 'txStart' | 'rxStart' | 'rxEnd', number>;
};

type ConfigAction = { type: 'SET_NOTIFICATION_CONFIG'; payload: NotificationConfig };

const START: NotificationConfig = {
  sound: true,
  vibrate: true,
  categories: {
    messages: ContextReceiver.All,
    files: ContextReceiver.All,
    newGroups: ContextReceiver.All,
    txStart: Flag.Sound | Flag.Vibration,
    rxStart: Flag.Sound,
    rxEnd: Flag.Sound,
  },
};

export const notificationConfig = slice<NotificationConfig, ConfigAction>(START, {
  SET_NOTIFICATION_CONFIG: (_, { payload }) => payload,
});

export const NotificationConfigActions = {
  update: (payload: NotificationConfig): ConfigAction => ({ type: 'SET_NOTIFICATION_CONFIG', payload }),
};
