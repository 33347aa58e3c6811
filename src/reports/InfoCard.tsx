import { StyleSheet, Text, View, type StyleProp, type ViewStyle } from 'react-native';
import { INFO_BACKGROUND, QM_WHITE } from '../core/colors';
import { font, textBaseSize } from '../ui/styles';

type Properties = { children: string; role?: 'text' | 'alert'; style?: StyleProp<ViewStyle> };

/** Something that has to be known, in a frame of its own. */
export const InfoCard = ({ children, role = 'text', style }: Properties) => (
  <View style={[styles.card, style]}>
    <Text accessibilityRole={role} style={styles.text}>
      {children}
    </Text>
  </View>
);

const styles = StyleSheet.create({
  card: { margin: 10, padding: 12, borderWidth: 1, borderColor: QM_WHITE, backgroundColor: INFO_BACKGROUND },
  text: { color: QM_WHITE, ...font.REGULAR, fontSize: textBaseSize },
});
