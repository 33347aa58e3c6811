import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { QM_LIGHT_GREEN, QM_WHITE } from '../../core/colors';
import { FontIcon, type FontAwesomeName } from '../../ui/FontIcon';
import { centeredRow, font, textBaseSize } from '../../ui/styles';
import { SvgUri } from '../../ui/SvgUri';
import { Touch } from '../../ui/Touch';

const BAR_HEIGHT = 59;
const BIG_ICON = 28;

/** A row of tools. What finds no place on it stands on a second one. */
export const Bar = ({ children }: { children?: ReactNode }) => (
  <View role="toolbar" style={styles.bar}>
    {children}
  </View>
);

type ToolMarkProps = { icon?: string; glyph?: FontAwesomeName; children?: ReactNode; name?: string };

/** Says which tool the bar belongs to. */
export const ToolMark = ({ icon, glyph, children, name }: ToolMarkProps) => (
  <View style={styles.tool}>
    <View style={styles.mark}>
      {glyph && <FontIcon name={glyph} size={BIG_ICON} color={QM_LIGHT_GREEN} />}
      {icon && <SvgUri width={BIG_ICON} height={BIG_ICON} svgXmlData={icon} />}
      {children}
    </View>
    <Text style={styles.name}>{name}</Text>
  </View>
);

export type BarButtonProps = {
  /** All of what it does, for screen readers. */
  label: string;
  /** The same in a word, below the icon. */
  caption?: string;
  /** The text of an SVG. */
  icon?: string;
  glyph?: FontAwesomeName;
  color?: string;
  width?: number;
  height?: number;
  /** Something drawn in place of an icon. */
  children?: ReactNode;
  isOn?: boolean;
  isOpen?: boolean;
  disabled?: boolean;
  onPress?: () => void;
};

/** Whoever says what stands on a button means it, so its whole name holds that too. */
const spoken = (label: string, caption = '') => (label.toLowerCase().includes(caption.toLowerCase()) ? label : `${caption}, ${label}`);

/** As high as the row, so that gloves hit it. What is on or open is underlined: at night its colour alone does not tell. */
export const BarButton = ({ label, caption, icon, glyph, color, children, isOn, isOpen, ...rest }: BarButtonProps) => {
  const { width = BIG_ICON, height = BIG_ICON, disabled, onPress } = rest;
  return (
    <Touch
      aria-label={spoken(label, caption)}
      aria-pressed={isOn}
      aria-expanded={isOpen}
      disabled={disabled}
      onPress={onPress}
      style={[styles.button, (isOn || isOpen) && styles.marked]}
    >
      <View style={styles.icon}>
        {glyph && <FontIcon name={glyph} size={width} color={color} />}
        {icon && <SvgUri width={width} height={height} svgXmlData={icon} />}
        {children}
      </View>
      {caption && <Text style={styles.caption}>{caption}</Text>}
    </Touch>
  );
};

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-around', minHeight: BAR_HEIGHT, paddingHorizontal: 4 },
  tool: { ...centeredRow, flexGrow: 1, flexShrink: 1, gap: 10, minHeight: BAR_HEIGHT, paddingHorizontal: 12 },
  mark: { width: BIG_ICON, alignItems: 'center' },
  name: { flexShrink: 1, color: QM_WHITE, ...font.BOLD, fontSize: textBaseSize },
  button: {
    flexGrow: 1,
    flexShrink: 1,
    minWidth: 44,
    maxWidth: 140,
    paddingHorizontal: 3,
    minHeight: BAR_HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 2,
    paddingTop: 3,
    borderBottomWidth: 3,
    borderColor: 'transparent',
  },
  marked: { borderColor: QM_LIGHT_GREEN, backgroundColor: 'rgba(196,255,0,0.15)' },
  icon: { height: 34, alignItems: 'center', justifyContent: 'center' },
  caption: { color: QM_WHITE, ...font.REGULAR, fontSize: 11, textAlign: 'center' },
});
