import type { TFunction } from 'i18next';
import { Alert } from '../platform/alert';
import { openAppSettings } from '../platform/permissions';

/** A permission that was refused can often be granted in the system's settings only. */
export const offerSettings = (title: string, name: string, t: TFunction) => {
  const buttons = [
    { text: t('common:actions:noThanks') },
    // Where the system does not open its settings, nothing else helps either.
    { text: t('common:actions:ok'), onPress: () => void openAppSettings().catch(() => undefined) },
  ];
  Alert.alert(title, t('mobile:permissions:alertBodyNote', { name }), buttons, { cancelable: false });
};
