import { Slider } from '@miblanchard/react-native-slider';
import { View, type AccessibilityActionEvent, type ViewStyle } from 'react-native';

type Properties = {
  value: number;
  minimumValue?: number;
  maximumValue?: number;
  step?: number;
  onChange: (value: number) => void;
  accessibilityLabel?: string;
  thumbStyle?: ViewStyle;
  /** Of the track before the thumb, and of the rest. */
  minimumTrackTintColor?: string;
  maximumTrackTintColor?: string;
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

const KEYS: Record<string, number> = { ArrowLeft: -1, ArrowDown: -1, ArrowRight: 1, ArrowUp: 1 };

/** Picks one number of a range: by touch, with the arrow keys, or with the gestures of a screen reader. */
export const RangeSlider = ({ value, minimumValue = 0, maximumValue = 1, step, onChange, accessibilityLabel, ...look }: Properties) => {
  const move = (steps: number) => {
    const next = value + steps * (step ?? (maximumValue - minimumValue) / 20);
    onChange(Math.min(Math.max(next, minimumValue), maximumValue));
  };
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
      aria-label={accessibilityLabel}
      aria-valuemin={minimumValue}
      aria-valuemax={maximumValue}
      aria-valuenow={value}
      accessibilityActions={[{ name: 'increment' }, { name: 'decrement' }]}
      onAccessibilityAction={({ nativeEvent }: AccessibilityActionEvent) => move(nativeEvent.actionName === 'increment' ? 1 : -1)}
      {...keyboard}
    >
      <Slider
        {...look}
        {...{ minimumValue, maximumValue, step }}
        animationType="timing"
        trackClickable
        value={value}
        onValueChange={([next]) => onChange(next)}
      />
    </View>
  );
};
