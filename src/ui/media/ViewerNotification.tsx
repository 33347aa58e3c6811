import { StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { CloseButton } from '../CloseButton';
import { centeredRow, font, fullWidth } from '../styles';
import { UrgentView } from '../Urgent';

type Notification = { severity: 'error' | 'warning'; title: string; message: string; style: ViewStyle };

/** What has gone wrong with a film or a sound, in words over its lower end. It goes with its reason, or when it is closed. */
export const ViewerNotification = ({ severity, title, message, style, onClose }: Partial<Notification> & { onClose?: () => void }) => {
  if (!severity) return null;
  return (
    <UrgentView style={[styles.box, severity === 'error' && styles.error, style]}>
      <View style={styles.words}>
        <Text style={styles.title}>{title}</Text>
        <Text style={styles.message}>{message}</Text>
      </View>
      {onClose && <CloseButton color="#fff" onPress={onClose} />}
    </UrgentView>
  );
};

// White has to be read on both.
const styles = StyleSheet.create({
  box: { ...centeredRow, ...fullWidth, bottom: 8, marginHorizontal: 8, padding: 8, borderRadius: 4, backgroundColor: '#a34e00' },
  error: { backgroundColor: '#b00000' },
  words: { flex: 1 },
  title: { color: '#fff', ...font.BOLD, fontSize: 16 },
  message: { color: '#fff', ...font.REGULAR, fontSize: 14 },
});
