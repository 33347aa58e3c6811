/*
 * Keeps a draft number, changed by a slider or by a percentage box, and hands it to `onSubmit`
 * only on confirmation. `value` is what gets submitted; `percent` is kept beside it for the box
 * alone, so that rounding to a step does not rewrite what was typed.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { QM_GREEN, QM_LIGHT_GREEN, QM_ORANGE } from '../../core/colors';
import { isRightToLeft } from '../../platform/direction';
import { ConfirmCancelButtons } from '../ConfirmCancelButtons';
import { NumberBox } from '../NumberBox';
import { CLEAR_TRACK, RangeSlider, roundThumb } from '../RangeSlider';
import { font } from '../styles';
import type { FrameProps } from './frame';

/** Picks one number of a range. Where texts run from right to left it is typed as a percentage of the range. */
export const SliderPicker = ({ metadata, theme, onClose }: FrameProps) => {
  const { label, minimumValue = 0, maximumValue = 1, step, onSubmit } = metadata;
  // A numeric text is converted; whatever does not give a number starts as 0.
  const [value, setValue] = useState(Number(metadata.value) || 0);
  const range = maximumValue - minimumValue;
  const [percent, setPercent] = useState(() => Math.round(((value - minimumValue) / range) * 100));

  const changePercent = (next: number) => {
    setPercent(next);
    const offset = (next / 100) * range;
    // Steps are counted from the minimum. In a range from 10 to 20 with a step of 2, 33 percent is
    // an offset of 3.3, or 1.65 steps, which rounds to 2 and gives 14. Without a step it gives
    // 13.3.
    setValue(minimumValue + (step ? Math.round(offset / step) * step : offset));
  };
  const confirm = () => {
    onSubmit?.(value);
    onClose();
  };
  // In the tracking style the thumb grows with the value: its size is 20 at 0, 40 at 1 and 60 at
  // 2.
  const look =
    metadata.style === 'tracking'
      ? { ...CLEAR_TRACK, thumbStyle: roundThumb((40 * value) / 2 + 20, QM_ORANGE) }
      : { minimumTrackTintColor: QM_GREEN, maximumTrackTintColor: theme.borderColor.DARK, thumbStyle: roundThumb(25, QM_GREEN) };

  return (
    <View style={styles.frame}>
      <Text style={styles.label}>{label}</Text>
      {isRightToLeft() ? (
        <NumberBox label={label} placeholder="0-100" bound={100} value={percent} onChange={changePercent} />
      ) : (
        <RangeSlider
          value={value}
          minimumValue={minimumValue}
          maximumValue={maximumValue}
          step={step}
          onChange={setValue}
          accessibilityLabel={label}
          {...look}
        />
      )}
      <ConfirmCancelButtons theme={theme} handleRequestClose={onClose} handleAction={confirm} />
    </View>
  );
};

const styles = StyleSheet.create({
  frame: { gap: 24 },
  label: { color: QM_LIGHT_GREEN, ...font.BOLD, fontSize: 24, textAlign: 'center' },
});
