/*
 * Draws the bar with icon and name that stands below a picture, film or sound. FileAttachment has
 * a row of its own and takes only the struck style from here, so hidden names look alike in both.
 */
import { StyleSheet, Text, View } from 'react-native';
import { QM_GRAYSCALE_3, QM_WHITE } from '../../core/colors';
import { inOneLine } from '../../platform/longText';
import { centeredRow, font } from '../../ui/styles';
import { SvgUri } from '../../ui/SvgUri';

type Properties = { name?: string; icon: string; sent: boolean; width: number; hidden?: boolean };

/** The name below a picture, film or sound. */
export const Info = ({ name, icon, sent, width, hidden }: Properties) => (
  <View style={[styles.bar, { width }, sent ? styles.sent : styles.received]}>
    <SvgUri width={24} height={24} svgXmlData={icon} />
    <Text numberOfLines={1} style={[styles.name, hidden && struck]}>
      {name && inOneLine(name)}
    </Text>
  </View>
);

/** Of everything that its sender has hidden. */
export const struck = { textDecorationLine: 'line-through' } as const;

/**
 * The wide padding of 30 lies opposite the side to which the content is aligned. Start and end,
 * unlike left and right, follow the direction of writing.
 */
const styles = StyleSheet.create({
  bar: { ...centeredRow, gap: 8, minHeight: 36, backgroundColor: QM_GRAYSCALE_3 },
  sent: { justifyContent: 'flex-end', paddingStart: 30, paddingEnd: 8 },
  received: { paddingStart: 8, paddingEnd: 30 },
  name: { flexShrink: 1, color: QM_WHITE, ...font.ITALIC, fontSize: 14 },
});
