import { i18n } from '../../i18n';
import { Alert } from '../../platform/alert';

/** A recording exists nowhere else, so a wrong press must not be its end. */
export const askToDelete = (remove: () => void) => {
  const title = i18n.t('common:actions:deleteNoun', { noun: i18n.t('audioRecorder:nouns:partialRecording') });
  const buttons = [
    { text: i18n.t('common:actions:cancel'), style: 'cancel' as const },
    { text: i18n.t('common:actions:confirm'), style: 'destructive' as const, onPress: remove },
  ];
  Alert.alert(title, i18n.t('audioRecorder:msg:deleteRecording'), buttons, { cancelable: false });
};
