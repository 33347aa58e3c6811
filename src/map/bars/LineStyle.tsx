/*
 * A panel that edits one line style: both endings and the thickness. LineStyle keeps its own copy
 * of the style and remembers which control is open; with none open it shows a tile per control,
 * otherwise the values of that control, with a slider above them for thickness. A choice goes
 * through set into the copy, and an effect then reports the whole copy to onUpdate. The props seed
 * the copy at mount and whenever visible flips; changes to them in between are not taken over.
 */
import { useEffect, useEffectEvent, useState, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { MODAL_BACKGROUND, QM_GRAYSCALE_2, QM_GRAYSCALE_5, QM_GREEN, YELLOW } from '../../core/colors';
import { LINE_ENDINGS, LineEnding, THICKNESS, type LineStyleValue } from '../../data/drawings/lineStyle';
import { ServiceRegistry } from '../../data/services';
import { CommonIcons } from '../../icons/common';
import { MapToolIcons } from '../../icons/mapTools';
import { useSelect } from '../../store/hooks';
import { IconButton } from '../../ui/IconButton';
import { centeredRow, font } from '../../ui/styles';
import { SvgUri } from '../../ui/SvgUri';
import { useTalkSide } from '../../ui/talkButton';
import { Touch } from '../../ui/Touch';
import { ThicknessSlider } from './ThicknessSlider';

const PICTURES = {
  [LineEnding.None]: MapToolIcons.lineEndingNoneRounded,
  [LineEnding.Arrow]: MapToolIcons.lineEndingArrow,
  [LineEnding.Dot]: MapToolIcons.lineEndingDot,
};
/**
 * Binds a rotation and gives back a function that draws an ending. The same picture serves both
 * ends of a line, turned round by 180 for one of them. A value without a picture is drawn like
 * LineEnding.None.
 */
const ending = (rotation: number) => (value: number, color?: string, height?: number) =>
  (PICTURES[value as keyof typeof PICTURES] ?? PICTURES[LineEnding.None])(color, height, 50, rotation);

export const lineEndingStart = ending(0);
export const lineEndingEnd = ending(180);
export const thickness = (value: number, color?: string) => MapToolIcons.line(color, value, 50);

/**
 * Besides filling the thickness tiles, these values decide when the slider vibrates and when its
 * number turns green.
 */
const PRESETS = THICKNESS.presets.map(({ value }) => value);
const ENDINGS = LINE_ENDINGS.map(({ value }) => value);

type Control = keyof LineStyleValue;
/**
 * The order of the keys is the order of the tiles. Each key is also a field of LineStyleValue, so
 * style[control] reads the current value.
 */
const CONTROLS = {
  start: { label: 'wb:lineStart', picture: lineEndingStart, values: ENDINGS },
  thickness: { label: 'wb:lineThickness', picture: thickness, values: PRESETS },
  end: { label: 'wb:lineEnd', picture: lineEndingEnd, values: ENDINGS },
} as const;

type OptionProps = {
  visible?: boolean;
  label?: string;
  /** What screen readers say where there is no label. */
  name?: string;
  content: ReactNode;
  /**
   * Left out on the tiles that open a control, which so have no pressed state for screen readers.
   */
  isChosen?: boolean;
  onPress: () => void;
};

/** A tile. */
export const Option = ({ visible = true, label, name = label, content, isChosen, onPress }: OptionProps) =>
  visible ? (
    <View style={styles.option}>
      {label && <Text style={styles.label}>{label}</Text>}
      <Touch aria-label={name} aria-pressed={isChosen} onPress={onPress} style={[styles.tile, isChosen && styles.chosen]}>
        {content}
      </Touch>
    </View>
  ) : null;

type PickerProps = { visible?: boolean; options: readonly number[]; renderContent: (value: number) => ReactNode };

export const LineStyleOptionPicker = ({ visible, options, renderContent }: PickerProps) =>
  visible ? <View style={styles.options}>{options.map(renderContent)}</View> : null;

type LineStyleProps = LineStyleValue & {
  visible?: boolean;
  title: string;
  hideEnding?: boolean;
  /** Told of the whole style after every change, and once at the beginning. */
  onUpdate: (style: LineStyleValue) => void;
  onClose: () => void;
};

/** Sets how thick a line is and how it ends. */
export const LineStyle = ({ visible, title, start, end, thickness: pixels, hideEnding, onUpdate, onClose }: LineStyleProps) => {
  const { t } = useTranslation();
  const headingColor = useSelect(({ theme }) => theme.textColor.HEADING);
  const [style, setStyle] = useState<LineStyleValue>({ start, end, thickness: pixels });
  const [open, setOpen] = useState<Control>();
  const paddingEnd = useTalkSide();

  const [wasVisible, setWasVisible] = useState(visible);
  // State is set during render here, so React starts over with the reset values before it draws
  // the children, and a reopened panel doesn't flash the old control. wasVisible has to be set in
  // the same branch, or the condition would stay true and the render would loop.
  if (visible !== wasVisible) {
    setWasVisible(visible);
    setStyle({ start, end, thickness: pixels });
    setOpen(undefined);
  }
  // Lets the effect call the newest onUpdate without depending on it; as a dependency, a callback
  // made anew on each render of the owner would report an unchanged style again.
  const report = useEffectEvent(onUpdate);
  // The dependency is the object, not its content: the reset above makes a new one, so showing or
  // hiding the panel reports as well.
  useEffect(() => void report(style), [style]);

  // Must stay below the hooks, which have to run in the same order on every render.
  if (!visible) return null;

  const set = (control: Control, value: number) => {
    // An ending vibrates at each choice, but thickness just on a preset, so that dragging the
    // slider is felt where it meets a preset and not at every step.
    if (control !== 'thickness' || PRESETS.includes(value)) ServiceRegistry.Notification.createVibration('impactHeavy');
    // Builds on the latest copy, so two changes before the next render both survive: a new
    // thickness leaves start and end as they are.
    setStyle((current) => ({ ...current, [control]: value }));
  };
  const px = (value: number) => `${value}px`;
  const picture = (control: Control, value: number, isChosen: boolean) => (
    <SvgUri svgXmlData={CONTROLS[control].picture(value, isChosen ? QM_GREEN : YELLOW)} />
  );
  // Spoken in place of the pictures: a thickness of 4 becomes "4px", an ending its translated
  // label.
  const name = (control: Control, value: number) =>
    control === 'thickness' ? px(value) : t(`wb:lineEnding:${LINE_ENDINGS.find((it) => it.value === value)?.label}`);

  // The button in the header has two meanings: with a control open it goes back to the tiles,
  // otherwise it calls onClose. hideEnding takes away the tiles of both endings and leaves
  // thickness.
  return (
    <View style={[styles.panel, { paddingEnd }]}>
      <View style={styles.header}>
        <SvgUri height={18} width={28} svgXmlData={MapToolIcons.lineWidthToolIcon()} />
        <Text role="heading" numberOfLines={1} style={[styles.heading, { color: headingColor }]}>
          {open ? t('wb:toolControlPath', { tool: title, control: t(CONTROLS[open].label) }) : title}
        </Text>
        <IconButton
          accessibilityLabel={t(open ? 'common:actions:back' : 'common:actions:close')}
          svgFunction={CommonIcons.cancelIcon(QM_GREEN)}
          svgWidth={20}
          svgHeight={20}
          onPress={() => (open ? setOpen(undefined) : onClose())}
        />
      </View>
      {!open && (
        <View style={styles.options}>
          {(Object.keys(CONTROLS) as Control[]).map((control) => (
            <Option
              key={control}
              visible={control === 'thickness' || !hideEnding}
              label={t(CONTROLS[control].label)}
              name={`${t(CONTROLS[control].label)}: ${name(control, style[control])}`}
              content={
                control === 'thickness' ? <Text style={styles.pixels}>{px(style.thickness)}</Text> : picture(control, style[control], true)
              }
              onPress={() => setOpen(control)}
            />
          ))}
        </View>
      )}
      <ThicknessSlider
        visible={open === 'thickness'}
        value={style.thickness}
        min={THICKNESS.min}
        max={THICKNESS.max}
        onChange={(value) => set('thickness', value)}
        renderValue={(value) => <Text style={[styles.pixels, PRESETS.includes(value) && styles.preset]}>{px(value)}</Text>}
      />
      {open && (
        <LineStyleOptionPicker
          visible
          options={CONTROLS[open].values}
          renderContent={(value) => (
            <Option
              key={value}
              visible={open === 'thickness' || !hideEnding}
              name={name(open, value)}
              isChosen={value === style[open]}
              content={picture(open, value, value === style[open])}
              onPress={() => set(open, value)}
            />
          )}
        />
      )}
    </View>
  );
};

/**
 * A tile has its border from the start, transparent, so that choosing it changes the colour and
 * shifts nothing.
 */
const styles = StyleSheet.create({
  panel: { gap: 12, paddingBottom: 16, backgroundColor: MODAL_BACKGROUND },
  header: { ...centeredRow, gap: 10, paddingStart: 16, borderBottomWidth: 1, borderColor: QM_GRAYSCALE_5 },
  heading: { flex: 1, ...font.BOLD, fontSize: 17 },
  options: { flexDirection: 'row', justifyContent: 'space-evenly', gap: 8, paddingHorizontal: 8 },
  // Four of them find room on the narrowest phone.
  option: { flexBasis: 90, flexShrink: 1, gap: 6 },
  label: { color: 'white', ...font.BOLD, fontSize: 16, textAlign: 'center' },
  tile: {
    height: 50,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    borderRadius: 5,
    borderWidth: 2,
    borderColor: 'transparent',
    backgroundColor: QM_GRAYSCALE_2,
  },
  chosen: { borderColor: QM_GREEN },
  pixels: { color: 'white', ...font.BOLD, fontSize: 15, textAlign: 'center' },
  preset: { color: QM_GREEN },
});
