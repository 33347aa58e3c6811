/*
 * Lays out a fixed set of colours as wrapping rows of square swatches; a touch hands the colour's
 * hex string to onSelect, and without show nothing is drawn.
 */
import { StyleSheet, View } from 'react-native';
import { keepsColors, touchTarget } from '../../ui/styles';
import { Touch } from '../../ui/Touch';

/**
 * Each string is at once the React key, the spoken label and the value given to onSelect, so none
 * may stand here twice.
 */
export const COLOR_PICKER_COLORS = [
  ...['#FF0000', '#FF9900', '#FFFF00', '#99FF00', '#FF00FF', '#000000'],
  ...['#FFFFFF', '#00FF00', '#9900FF', '#0000FF', '#0099FF', '#00FF99'],
];

/** The colours that are at hand. */
export const ColorPicker = ({ show, onSelect }: { show?: boolean; onSelect: (color: string) => void }) =>
  show ? (
    <View style={styles.colors}>
      {COLOR_PICKER_COLORS.map((color) => (
        <Touch key={color} aria-label={color} style={touchTarget} onPress={() => onSelect(color)}>
          <View style={[styles.color, keepsColors, { backgroundColor: color }]} />
        </Touch>
      ))}
    </View>
  ) : null;

const styles = StyleSheet.create({
  colors: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', padding: 8 },
  color: { width: 40, height: 40, borderWidth: 1, borderColor: '#888' },
});
