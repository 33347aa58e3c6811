import { StyleSheet, View } from 'react-native';
import { fullWidth } from './styles';

/** A hairline along the bottom of its parent. */
export const HorizontalRule = ({ bottom = 0 }: { bottom?: number }) => <View style={[styles.line, { bottom }]} />;

const styles = StyleSheet.create({
  line: { ...fullWidth, height: StyleSheet.hairlineWidth, backgroundColor: 'rgba(100,100,100,1)' },
});
