import { memo, useState, type ReactNode } from 'react';
import { StyleSheet, Text, type StyleProp, type ViewStyle } from 'react-native';
import { themes } from '../core/themes';
import type { ModalOption } from '../data/view/modalMetadata';
import { CommonIcons } from '../icons/common';
import { readable } from '../platform/longText';
import { SvgUri } from './SvgUri';
import { Touch } from './Touch';
import { centeredRow, font } from './styles';

const { dark } = themes;
const ICON = 32;
const MARK = 20;

/** How the switches of a list stand: a list forgets the rows that are scrolled far away. */
export type Switches = Map<ModalOption, boolean>;

type Properties = {
  option: ModalOption;
  selected?: boolean;
  onSelect?: (option: ModalOption) => void;
  /** Draws what stands before the text. */
  renderIcon?: (option: ModalOption) => ReactNode;
  style?: StyleProp<ViewStyle>;
  switches?: Switches;
};

const OptionIcon = ({ icon, iconWidth = ICON, iconHeight = ICON, isChild }: ModalOption) =>
  icon ? <SvgUri width={iconWidth} height={iconHeight} svgXmlData={icon} style={[styles.icon, isChild && styles.child]} /> : null;

/** Tells at the end of a row whether it is chosen. */
export const markOf = (radio: boolean | undefined, selected: boolean) => {
  if (radio) return selected ? CommonIcons.radioBtnPressed() : CommonIcons.radioBtn();
  return selected ? CommonIcons.checkboxChecked() : CommonIcons.checkbox();
};

/** One row of an option list. */
export const SelectOption = memo(({ option, selected, onSelect, renderIcon, style, switches }: Properties) => {
  const { text, radio, disabled, noIcon, multiLayerSelect, fontSize = 18, fontWeight } = option;
  const start = Boolean(selected || option.selected);
  const [on, setOn] = useState(switches?.get(option) ?? start);
  const isSelected = multiLayerSelect ? on : start;

  const press = () => {
    onSelect?.({ ...option, selected: !option.selected });
    if (!multiLayerSelect) return;
    switches?.set(option, !on);
    setOn(!on);
  };

  return (
    <Touch
      role={noIcon ? 'button' : radio ? 'radio' : 'checkbox'}
      aria-checked={noIcon ? undefined : isSelected}
      aria-label={text}
      aria-disabled={disabled}
      disabled={disabled}
      onPress={press}
      style={[styles.row, disabled && styles.disabled, style]}
    >
      {renderIcon ? renderIcon(option) : <OptionIcon {...option} />}
      <Text style={[styles.text, { fontSize }, fontWeight === 'bold' && font.BOLD]}>{text && readable(text)}</Text>
      {!noIcon && <SvgUri width={MARK} height={MARK} svgXmlData={markOf(radio, isSelected)} />}
    </Touch>
  );
});
SelectOption.displayName = 'SelectOption';

const styles = StyleSheet.create({
  row: {
    ...centeredRow,
    minHeight: 60,
    // Large letters take another line.
    paddingVertical: 6,
    paddingHorizontal: 15,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: dark.borderColor.LIGHT,
  },
  disabled: { opacity: 0.5 },
  // Smaller icons take the same room, so that the texts begin in one column.
  icon: { alignItems: 'center', minWidth: ICON, marginEnd: 15 },
  child: { marginStart: 32 },
  text: { flex: 1, marginEnd: 10, color: dark.textColor.SECONDARY, ...font.REGULAR },
});
