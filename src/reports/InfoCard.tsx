/*
 * Draws a single text in a bordered card; the caller's style comes after the card's own and so
 * overrides it, as the search form does to drop the margin.
 */
import { StyleSheet, Text, View, type StyleProp, type ViewStyle } from 'react-native';
import { INFO_BACKGROUND, QM_WHITE } from '../core/colors';
import { font, textBaseSize } from '../ui/styles';
import { UrgentText } from '../ui/Urgent';

type Properties = { children: string; isUrgent?: boolean; style?: StyleProp<ViewStyle> };

/** Something that has to be known, in a frame of its own. */
export const InfoCard = ({ children, isUrgent, style }: Properties) => {
  // Only the component differs: both kinds of text get the same style from here.
  const Words = isUrgent ? UrgentText : Text;
  return (
    <View style={[styles.card, style]}>
      <Words style={styles.text}>{children}</Words>
    </View>
  );
};

const styles = StyleSheet.create({
  card: { margin: 10, padding: 12, borderWidth: 1, borderColor: QM_WHITE, backgroundColor: INFO_BACKGROUND },
  text: { color: QM_WHITE, ...font.REGULAR, fontSize: textBaseSize },
});
