/*
 * Draws a checkbox or radio mark, alone or inside a pressable cell. Neither form keeps state:
 * whoever renders it passes `checked` and changes it in answer to `onPress`.
 */
import { StyleSheet } from 'react-native';
import { QM_LIGHT_GREEN } from '../../core/colors';
import { CommonIcons } from '../../icons/common';
import { SvgUri } from '../../ui/SvgUri';
import { Touch } from '../../ui/Touch';
import { touchTarget } from '../../ui/styles';

/**
 * Unchecked stands first and checked second, because `Number(checked)` is the index: false takes 0
 * and true takes 1.
 */
const DRAWINGS = {
  checkbox: [CommonIcons.checkbox, CommonIcons.checkboxChecked],
  radio: [CommonIcons.radioBtn, CommonIcons.radioBtnPressed],
};

export const CheckMark = ({ role = 'checkbox', checked, size = 20 }: { role?: keyof typeof DRAWINGS; checked: boolean; size?: number }) => (
  <SvgUri width={size} height={size} svgXmlData={DRAWINGS[role][Number(checked)](QM_LIGHT_GREEN)} />
);

type Properties = { label: string; role?: keyof typeof DRAWINGS; checked: boolean; disabled?: boolean; onPress: () => void };

/** One of several marks in a row: it needs a name of its own. */
export const Check = ({ label, role = 'checkbox', checked, disabled, onPress }: Properties) => (
  <Touch role={role} aria-label={label} aria-checked={checked} disabled={disabled} onPress={onPress} style={styles.check}>
    <CheckMark role={role} checked={checked} size={25} />
  </Touch>
);

/**
 * Exported for the column headings in GroupOverlaysModal, which stand over the marks only as long
 * as both have this width.
 */
export const CHECK_WIDTH = 48;

const styles = StyleSheet.create({ check: { ...touchTarget, width: CHECK_WIDTH } });
