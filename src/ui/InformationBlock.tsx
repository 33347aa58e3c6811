import { useState, type ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { INFO_BACKGROUND, QM_WHITE, URI } from '../core/colors';
import { CommonIcons } from '../icons/common';
import { HtmlView } from '../platform/htmlView';
import { readable } from '../platform/longText';
import { HorizontalRule } from './HorizontalRule';
import type { CleanHtml } from './sanitize';
import { centeredRow, font, textBaseSize } from './styles';
import { SvgUri } from './SvgUri';
import { Touch } from './Touch';
import { mirrored } from './turned';
import { openLink } from './urlify';

type Fact = {
  label: string;
  /** A text, a number, or the pieces of `urlify`. The empty text heads a group. */
  value?: ReactNode;
  /** 0 and 1 are always shown, deeper facts only while their group is open. */
  level: number;
  /** The label of the outermost group that the row belongs to. */
  root?: string;
  isDescription?: false;
};
type Description = { label?: string; value: CleanHtml; level: number; root?: string; isDescription: true };
export type InformationRow = Fact | Description;

const INDENT = 20;

/** A group opens as a whole: only the outermost ones have an arrow. */
const Group = ({ label, isOpen, onPress }: { label: string; isOpen: boolean; onPress: () => void }) => (
  <Touch aria-expanded={isOpen} onPress={onPress} style={[styles.row, styles.group]}>
    <View style={isOpen ? styles.open : mirrored()}>
      <SvgUri width={24} height={24} svgXmlData={CommonIcons.treeArrow('#ffff9e')} />
    </View>
    <Text style={styles.label}>{label}</Text>
    <HorizontalRule />
  </Touch>
);

const FactRow = ({ label, value, level }: Fact) => (
  <View style={[styles.row, level > 1 && { paddingStart: level * INDENT }]}>
    <Text selectable style={styles.label}>
      {label}
    </Text>
    <Text selectable style={styles.value}>
      {typeof value === 'string' ? readable(value) : value}
    </Text>
    <HorizontalRule />
  </View>
);

/** Facts about something: each a label with its value, in groups that open and close. */
export const InformationBlock = ({ data, header }: { data?: readonly InformationRow[]; header?: string }) => {
  const [open, setOpen] = useState<readonly string[]>([]);
  if (!data) return null;

  const toggle = (name: string) => setOpen(open.includes(name) ? open.filter((other) => other !== name) : [...open, name]);
  const rows: ReactNode[] = [];
  data.forEach((row, key) => {
    if (row.isDescription) {
      // Descriptions come before all else, the last one first, and belong to no group that could be opened.
      rows.unshift(
        <View key={key} style={styles.description}>
          <HtmlView html={row.value} color="#ccc" linkColor={URI} fontFamily={font.REGULAR.fontFamily} fontSize={17} onLink={openLink} />
        </View>,
      );
    } else if (row.level <= 1 && row.value === '') {
      rows.push(<Group key={key} label={row.label} isOpen={open.includes(row.label)} onPress={() => toggle(row.label)} />);
    } else if (row.level <= 1 || open.includes(row.root ?? '')) rows.push(<FactRow key={key} {...row} />);
  });

  return (
    <View>
      {header ? (
        <Text role="heading" style={styles.header}>
          {header}
        </Text>
      ) : null}
      {rows}
    </View>
  );
};

const styles = StyleSheet.create({
  header: {
    padding: 10,
    color: QM_WHITE,
    backgroundColor: INFO_BACKGROUND,
    ...font.BOLD,
    fontSize: textBaseSize,
  },
  description: { padding: 10 },
  // What does not fit beside its label stands below it.
  row: {
    ...centeredRow,
    flexWrap: 'wrap',
    justifyContent: 'space-between',
    columnGap: 16,
    minHeight: 44,
    paddingHorizontal: 10,
    paddingVertical: 8,
  },
  group: { flexWrap: 'nowrap', justifyContent: 'flex-start', columnGap: 6 },
  open: { transform: [{ rotate: '90deg' }] },
  label: { flexShrink: 1, color: QM_WHITE, ...font.BOLD, fontSize: textBaseSize, textTransform: 'capitalize' },
  value: { flexShrink: 1, color: QM_WHITE, ...font.REGULAR, fontSize: textBaseSize },
});
