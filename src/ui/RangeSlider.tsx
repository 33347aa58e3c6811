/*
 * Draws a slider with one or two thumbs and makes it work without touch as well. Fingers move the
 * library's Slider, while Control wraps or overlays it with a focusable element that turns arrow
 * keys and accessibility actions into steps. Both ways end in the same onChange, with the first
 * value and the full list. No value is stored here: the owner has to pass the new one back, or the
 * next step starts from the old one.
 */
import { Slider } from '@miblanchard/react-native-slider';
import type { ReactNode } from 'react';
import { StyleSheet, View, type AccessibilityActionEvent, type StyleProp, type ViewStyle } from 'react-native';
import { inPageDirection } from '../platform/direction';
import { fullHeight } from './styles';

type Properties = {
  /** Two of them have a thumb each. */
  value: number | readonly number[];
  minimumValue?: number;
  maximumValue?: number;
  step?: number;
  /** Told of the first value and of all of them, with every movement. */
  onChange: (value: number, all: number[]) => void;
  accessibilityLabel?: string;
  thumbStyle?: ViewStyle;
  trackStyle?: ViewStyle;
  /** Of the track before the thumb, and of the rest. */
  minimumTrackTintColor?: string;
  maximumTrackTintColor?: string;
  /** Places on the track, and what is drawn there. */
  marks?: readonly number[];
  renderMark?: () => ReactNode;
};

export const roundThumb = (size: number, backgroundColor: string): ViewStyle => ({
  width: size,
  height: size,
  borderRadius: size / 2,
  borderWidth: 1,
  borderColor: '#000',
  backgroundColor,
});
export const CLEAR_TRACK = { minimumTrackTintColor: 'transparent', maximumTrackTintColor: 'transparent' };

/**
 * Steps for each key. One that is not listed, such as Tab, gives undefined, so the handler returns
 * before preventDefault and the key keeps its usual effect.
 */
const KEYS: Record<string, number> = { ArrowLeft: -1, ArrowDown: -1, ArrowRight: 1, ArrowUp: 1 };

type ControlProps = {
  label?: string;
  value: number;
  min: number;
  max: number;
  step: number;
  onChange: (value: number) => void;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

const Control = ({ label, value, min, max, step, onChange, ...view }: ControlProps) => {
  // The result stays within the range: from 0.98 with step 0.05 and max 1, one step up gives 1,
  // not 1.03. At the end of the range onChange is still called, with the same number.
  const move = (steps: number) => onChange(Math.min(Math.max(value + steps * step, min), max));
  const keyboard = {
    onKeyDown: (event: { key?: string; preventDefault: () => void }) => {
      const steps = KEYS[event.key ?? ''];
      if (!steps) return;
      event.preventDefault();
      move(steps);
    },
  };
  return (
    <View
      accessible
      role="slider"
      tabIndex={0}
      aria-label={label}
      aria-valuemin={min}
      aria-valuemax={max}
      aria-valuenow={value}
      accessibilityActions={[{ name: 'increment' }, { name: 'decrement' }]}
      onAccessibilityAction={({ nativeEvent }: AccessibilityActionEvent) => move(nativeEvent.actionName === 'increment' ? 1 : -1)}
      {...keyboard}
      {...view}
    />
  );
};

/** Picks one or two numbers of a range: by touch, with the arrow keys, or with the gestures of a screen reader. */
export const RangeSlider = (properties: Properties) => {
  const {
    value,
    minimumValue: min = 0,
    maximumValue: max = 1,
    step,
    onChange,
    accessibilityLabel: label,
    marks,
    renderMark,
    ...look
  } = properties;
  const values = [value].flat() as number[];
  // The Slider gets the step as given, even undefined, but a key press needs a distance: a
  // twentieth of the range, so 0.05 for 0 to 1.
  const control = { label, step: step ?? (max - min) / 20 };
  const slider = (
    <Slider
      {...look}
      minimumValue={min}
      maximumValue={max}
      step={step}
      animationType="timing"
      trackClickable
      value={values.length > 1 ? values : values[0]}
      onValueChange={(all) => onChange(all[0], all)}
      trackMarks={marks as number[] | undefined}
      renderTrackMarkComponent={marks?.length ? renderMark : undefined}
    />
  );
  if (values.length < 2) {
    return (
      <Control {...control} value={values[0]} min={min} max={max} onChange={(next) => onChange(next, [next])} {...inPageDirection}>
        {slider}
      </Control>
    );
  }
  // Each value limits the other: with 20 and 60, keys raise the low one to 60 at most and lower
  // the high one to 20 at least, so the pair keeps its order.
  const [low, high] = values;
  return (
    <View {...inPageDirection}>
      {slider}
      <Control {...control} value={low} min={min} max={high} onChange={(next) => onChange(next, [next, high])} style={styles.low} />
      <Control {...control} value={high} min={low} max={max} onChange={(next) => onChange(low, [low, next])} style={styles.high} />
    </View>
  );
};

// Fingers reach the thumbs; the focus needs a place for each.
const half = { ...fullHeight, width: '50%', pointerEvents: 'none' } satisfies ViewStyle;
const styles = StyleSheet.create({ low: { ...half, start: 0 }, high: { ...half, end: 0 } });
