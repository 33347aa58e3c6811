import { StyleSheet, Text, View } from 'react-native';
import { QM_GRAYSCALE_3, QM_WHITE } from '../../core/colors';
import { cover, font } from '../../ui/styles';

type Section = { value: number; color: string };

const percent = (value: number, total: number) => (total > 0 ? (value / total) * 100 : 0);

/** The widths of the sections in per cent: each is rounded up so that it can be seen, and all of them fit in. */
export const sectionWidths = (total: number, values: readonly number[]) => {
  let left = 100;
  return values.map((value) => {
    const width = Math.min(left, Math.ceil(percent(value, total)));
    left -= width;
    return width;
  });
};

/** How much of something has been done, and how it went. */
export const ProgressBar = ({ total, sections }: { total: number; sections: readonly Section[] }) => {
  const widths = sectionWidths(
    total,
    sections.map(({ value }) => value),
  );
  const done = Math.round(
    percent(
      sections.reduce((sum, { value }) => sum + value, 0),
      total,
    ),
  );
  return (
    <View role="progressbar" aria-valuemin={0} aria-valuemax={100} aria-valuenow={done} style={styles.bar}>
      <View style={styles.sections}>
        {sections.map(({ color }, index) => (
          <View key={color} style={{ width: `${widths[index]}%`, backgroundColor: color }} />
        ))}
      </View>
      <Text style={styles.text}>{done}%</Text>
    </View>
  );
};

const styles = StyleSheet.create({
  bar: { minHeight: 20, borderRadius: 4, overflow: 'hidden', justifyContent: 'center', backgroundColor: QM_GRAYSCALE_3 },
  sections: { ...cover, flexDirection: 'row' },
  // Readable on each of the colours below it.
  text: {
    color: QM_WHITE,
    ...font.BOLD,
    fontSize: 14,
    textAlign: 'center',
    textShadowColor: '#000',
    textShadowRadius: 3,
    textShadowOffset: { width: 0, height: 0 },
  },
});
