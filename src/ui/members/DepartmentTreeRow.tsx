/*
 * Draws the pieces of a department tree: the row with its indent and its arrow, the marks for
 * choosing, and the name. The row keeps no state of its own: whether it is open is given to it,
 * and a press on the arrow only reports the jid to the owner. Mark and name come in as children,
 * so the row itself does not know whether one department or several can be chosen.
 */
import { memo, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { QM_GREEN, QM_ORANGE, QM_WHITE } from '../../core/colors';
import { getDisplayName } from '../../core/jid';
import { CommonIcons } from '../../icons/common';
import { isRightToLeft } from '../../platform/direction';
import { IconButton } from '../IconButton';
import { centeredRow, font, touchTarget } from '../styles';
import { SvgUri } from '../SvgUri';
import { Touch } from '../Touch';
import type { ShownDepartment } from './departmentTree';

/**
 * Indent for each level: a department at level 0 starts at the edge, one at level 2 starts 2 * 20
 * = 40 further in.
 */
const STEP = 20;
/**
 * Shared by checkbox and radio button, so that both kinds of mark take the same room.
 */
const MARK = 28;

type CheckboxProps = {
  label: string;
  selected: boolean;
  halfSelected?: boolean;
  disabled?: boolean;
  /**
   * Takes no new value: the owner works out from its own state what a tap changes.
   */
  onSelect: () => void;
  children?: ReactNode;
};

/**
 * The order of the tests decides. A disabled box is drawn grey and empty even if it is selected,
 * and selected wins over halfSelected when both are set.
 */
const checkboxIcon = ({ selected, halfSelected, disabled }: CheckboxProps) => {
  if (disabled) return CommonIcons.checkbox('#444');
  if (selected) return CommonIcons.checkboxChecked(QM_GREEN, QM_GREEN);
  return halfSelected ? CommonIcons.checkboxFilled(QM_GREEN) : CommonIcons.checkbox(QM_GREEN);
};

/** What stands behind it belongs to it, and takes the tap too. */
export const Checkbox = (properties: CheckboxProps) => {
  const { label, selected, halfSelected, disabled, onSelect, children } = properties;
  // For screen readers, selected gives true, else halfSelected gives 'mixed', else false; so a
  // disabled box still tells its real state. With children the target stretches over the rest of
  // the row, without them it keeps the size of a plain touch target.
  return (
    <Touch
      role="checkbox"
      aria-label={label}
      aria-checked={selected || (halfSelected ? 'mixed' : false)}
      aria-disabled={disabled}
      disabled={disabled}
      onPress={onSelect}
      style={children ? styles.target : touchTarget}
    >
      <SvgUri width={MARK} height={MARK} svgXmlData={checkboxIcon(properties)} />
      {children}
    </Touch>
  );
};

export const RadioButton = ({ selected }: { selected: boolean }) => (
  <SvgUri width={MARK} height={MARK} svgXmlData={selected ? CommonIcons.radioBtnPressed(QM_GREEN) : CommonIcons.radioBtn(QM_GREEN)} />
);

export const DepartmentName = ({ item }: { item: ShownDepartment }) => (
  <Text style={[styles.name, item.highlight && styles.found]}>{getDisplayName(item)}</Text>
);

type Properties = {
  item: ShownDepartment;
  /**
   * Counted from 0 at the top of the tree.
   */
  level: number;
  open: boolean;
  /**
   * Receives the jid, so one function can serve all the rows.
   */
  onTogglePress: (jid: string) => void;
  /** The name and the marks. */
  children: ReactNode;
};

/** One department of the tree, further in the deeper it lies. */
export const DepartmentTreeRow = memo(({ item, level, open, onTogglePress, children }: Properties) => {
  const { t } = useTranslation();
  // A department with children gets the arrow: down when open, otherwise pointing the way the text
  // is read. One without children gets an empty view in its place, so that its mark and name do
  // not slide to the start of the row.
  return (
    <View style={[styles.row, { paddingStart: level * STEP }]}>
      {item.children.length > 0 ? (
        <IconButton
          iconName={open ? 'chevron-down' : isRightToLeft() ? 'chevron-left' : 'chevron-right'}
          iconSize={18}
          iconColor={QM_GREEN}
          onPress={() => onTogglePress(item.jid)}
          accessibilityLabel={`${t('common:labels:departments')}, ${item.name}`}
          aria-expanded={open}
        />
      ) : (
        <View style={level === 0 ? touchTarget : styles.childless} />
      )}
      {children}
    </View>
  );
});
// An arrow function handed straight to memo has no name of its own; this one appears in developer
// tools.
DepartmentTreeRow.displayName = 'DepartmentTreeRow';

const styles = StyleSheet.create({
  row: {
    ...centeredRow,
    minHeight: 50,
    paddingEnd: 8,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: 'rgba(255, 255, 255, 0.66)',
  },
  childless: { width: 42 },
  target: { ...centeredRow, flex: 1, minWidth: 0, gap: 8, minHeight: 50, paddingStart: 8 },
  name: { flex: 1, minWidth: 0, color: QM_WHITE, ...font.REGULAR, fontSize: 18 },
  found: { color: QM_ORANGE },
});
