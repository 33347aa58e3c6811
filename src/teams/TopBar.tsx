/*
 * Draws a back arrow, a heading in which the label and a bold name run together over at most two
 * lines, and then whatever buttons the caller nests inside.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { inOneLine } from '../platform/longText';
import { BackArrow } from '../ui/BackArrow';
import { HorizontalRule } from '../ui/HorizontalRule';
import { centeredRow, font, fontColor } from '../ui/styles';

/**
 * Without `name` the heading holds the label alone.
 */
type Properties = { label: string; name?: string; onBack: () => void; children?: ReactNode };

/** The top of a screen inside a tab: what it shows and of whom, with its buttons behind. */
export const TopBar = ({ label, name = '', onBack, children }: Properties) => (
  <View style={styles.bar}>
    <BackArrow onPress={onBack} style={styles.back} />
    <Text role="heading" numberOfLines={2} style={styles.title}>
      {label} <Text style={styles.name}>{inOneLine(name)}</Text>
    </Text>
    {children}
    <HorizontalRule />
  </View>
);

/**
 * `flex: 1` with `minWidth: 0` lets the title shrink below the width of its text, so a long name
 * wraps or is cut instead of pushing the buttons out.
 */
const styles = StyleSheet.create({
  bar: { ...centeredRow, minHeight: 56 },
  back: { width: 50 },
  title: { flex: 1, minWidth: 0, color: fontColor.PRIMARY, ...font.REGULAR, fontSize: 18 },
  name: { ...font.BOLD },
});
