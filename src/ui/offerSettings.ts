import type { TFunction } from 'i18next';
import { Alert } from '../platform/alert';
import { openAppSettings } from '../platform/permissions';

// Where the system does not open its settings, nothing else helps either.
export const openSettings = () => void openAppSettings().catch(() => undefined);

/** A permission that was refused can often be granted in the system's settings only. Tells whether the user has gone there. */
export const offerSettings = (title: string, name: string, t: TFunction, text = t('mobile:permissions:alertBodyNote', { name })) =>
  new Promise<boolean>((resolve) => {
    const go = () => {
      openSettings();
      resolve(true);
    };
    const buttons = [
      { text: t('common:actions:noThanks'), onPress: () => resolve(false) },
      { text: t('common:actions:ok'), onPress: go },
    ];
    Alert.alert(title, text, buttons, { cancelable: false });
  });
