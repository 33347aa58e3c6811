import { StyleSheet, Text, View } from 'react-native';
import { MapToolIcons } from '../../icons/mapTools';
import { cover, font } from '../../ui/styles';
import { SvgUri } from '../../ui/SvgUri';

/** How many cells a search grid has on each side, written over a grid. */
export const GridSize = ({ size }: { size: number }) => (
  <View>
    <SvgUri width={32} height={32} svgXmlData={MapToolIcons.gridIcon()} style={styles.grid} />
    <View style={styles.over}>
      <Text style={styles.size}>{size}</Text>
    </View>
  </View>
);

const styles = StyleSheet.create({
  grid: { opacity: 0.4 },
  over: { ...cover, alignItems: 'center', justifyContent: 'center' },
  size: { color: '#fff', ...font.BOLD, fontSize: 22 },
});
