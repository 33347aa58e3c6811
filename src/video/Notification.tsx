import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { QM_ERROR, QM_INFO, QM_SUCCESS, QM_WARNING } from '../core/colors';
import { CloseButton } from '../ui/CloseButton';
import { centeredRow, font, fullWidth, textBaseSize } from '../ui/styles';
import type { Notice } from './call';

const GROUNDS = { success: QM_SUCCESS, error: QM_ERROR, pending: QM_INFO, warning: QM_WARNING };

/** What lies below it keeps this much free. */
export const NOTICE_HEIGHT = 46;

type Properties = { notice: Notice | null; onClose?: () => void };

/** Tells across the top how the call stands. */
export const Notification = (properties: Properties) => <Strip key={properties.notice?.timeout} {...properties} />;

/** Made anew when the time it is given changes, and not for another text alone. */
const Strip = ({ notice, onClose }: Properties) => {
  const { t } = useTranslation();
  const [isVisible, setVisible] = useState(true);
  const { message, severity = 'pending', timeout } = notice ?? {};

  useEffect(() => {
    if (!timeout) return;
    const timer = setTimeout(setVisible, timeout, false);
    return () => clearTimeout(timer);
  }, [timeout]);

  if (!message || !isVisible) return null;
  return (
    <View role="status" style={[styles.strip, { backgroundColor: GROUNDS[severity] }]}>
      <Text style={styles.message}>{t(message)}</Text>
      {onClose && <CloseButton subject={t(message)} onPress={onClose} />}
    </View>
  );
};

const styles = StyleSheet.create({
  strip: { ...fullWidth, ...centeredRow, top: 0, minHeight: NOTICE_HEIGHT, paddingStart: 15 },
  // White letters need an edge on the brighter grounds.
  message: {
    flex: 1,
    paddingVertical: 8,
    color: '#fff',
    ...font.BOLD,
    fontSize: textBaseSize,
    textShadowColor: '#000',
    textShadowRadius: 3,
  },
});
