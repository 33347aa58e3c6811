import { StyleSheet, Text, View } from 'react-native';
import { font, fullWidth } from '../styles';

type Notification = { severity: 'error' | 'warning'; title: string; message: string };

/** What is wrong with a file that is shown, in words over its lower end. It goes when the reason goes. */
export const ViewerNotification = ({ severity, title, message }: Partial<Notification>) =>
  severity ? (
    <View role="alert" style={[styles.box, severity === 'error' && styles.error]}>
      <Text style={styles.title}>{title}</Text>
      <Text style={styles.message}>{message}</Text>
    </View>
  ) : null;

// White has to be read on both.
const styles = StyleSheet.create({
  box: { ...fullWidth, bottom: 8, marginHorizontal: 8, padding: 8, borderRadius: 4, backgroundColor: '#a34e00' },
  error: { backgroundColor: '#b00000' },
  title: { color: '#fff', fontFamily: font.BOLD, fontSize: 16 },
  message: { color: '#fff', fontFamily: font.REGULAR, fontSize: 14 },
});
