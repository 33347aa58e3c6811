import { StyleSheet, View } from 'react-native';
import tinycolor from 'tinycolor2';
import { MapToolIcons } from '../../icons/mapTools';
import { keepsColors } from '../../ui/styles';
import { SvgUri } from '../../ui/SvgUri';

/** Readable on a colour: white, or on a light one the same colour much darker. */
const contrastOf = (color: string) => {
  const parsed = tinycolor(color);
  if (!parsed.isLight()) return '#fff';
  const { h, s, l } = parsed.toHsl();
  return tinycolor({ h, s, l: l / 4 }).toHexString();
};

/** The colour in which something is drawn. */
export const ColorSwatch = ({ color }: { color: string }) => (
  <View style={[styles.swatch, keepsColors, { backgroundColor: color }]}>
    <SvgUri width={24} height={24} svgXmlData={MapToolIcons.colorPaletteIcon(contrastOf(color))} />
  </View>
);

const styles = StyleSheet.create({
  // Black on the black of the bar has an edge.
  swatch: { padding: 3, borderRadius: 10, borderWidth: 1, borderColor: '#888' },
});
