import { StyleSheet, Text } from 'react-native';
import { font, fontColor, textBaseSize } from '../ui/styles';

/** Says what the rows below are for. */
export const Explanation = ({ text }: { text: string }) => <Text style={styles.text}>{text}</Text>;

const styles = StyleSheet.create({
  text: { padding: 15, color: fontColor.SECONDARY, ...font.REGULAR, fontSize: textBaseSize },
});
