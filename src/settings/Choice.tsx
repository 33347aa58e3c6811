/*
 * Draws one row of a radio list, with its text and a mark that shows whether it is chosen. It
 * keeps no state: the owner decides which row is chosen and acts on the press.
 */
import { StyleSheet, Text } from 'react-native';
import { useSelect } from '../store/hooks';
import { markOf } from '../ui/SelectOption';
import { SvgUri } from '../ui/SvgUri';
import { Touch } from '../ui/Touch';
import { centeredRow, font } from '../ui/styles';

/**
 * The colour applies to the text alone; without one, or with an empty one, the theme's primary
 * text colour is used.
 */
type Properties = { text: string; color?: string; isChosen: boolean; onPress: () => void };

/** One of several, of which one is chosen. */
export const Choice = ({ text, color, isChosen, onPress }: Properties) => {
  const { textColor, borderColor } = useSelect(({ theme }) => theme);
  return (
    <Touch role="radio" aria-checked={isChosen} onPress={onPress} style={[styles.row, { borderColor: borderColor.LIGHT }]}>
      <Text style={[styles.text, { color: color || textColor.PRIMARY }]}>{text}</Text>
      <SvgUri width={20} height={20} svgXmlData={markOf(true, isChosen)} />
    </Touch>
  );
};

const styles = StyleSheet.create({
  row: { ...centeredRow, gap: 15, minHeight: 60, paddingHorizontal: 15, paddingVertical: 10, borderBottomWidth: StyleSheet.hairlineWidth },
  text: { flex: 1, ...font.REGULAR, fontSize: 18 },
});
