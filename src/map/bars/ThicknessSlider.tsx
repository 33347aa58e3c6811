/*
 * Lets a thickness between min and max be chosen, with a preview drawn by the caller on top. The
 * value belongs to the caller: both inputs show what they are given and report through the same
 * filter, so a new thickness is seen only once the caller passes it back.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { SWITCH_THUMB_ENABLED, SWITCH_TRACK } from '../../core/colors';
import { isRightToLeft } from '../../platform/direction';
import { NumberBox } from '../../ui/NumberBox';
import { RangeSlider, roundThumb } from '../../ui/RangeSlider';

type Properties = {
  visible?: boolean;
  value: number;
  min: number;
  max: number;
  /**
   * Called only with a value that differs from the current one.
   */
  onChange: (value: number) => void;
  renderValue: (value: number) => ReactNode;
};

/**
 * Made once, outside the component, so the slider gets the same style objects at each render.
 */
const THUMB = roundThumb(28, SWITCH_THUMB_ENABLED);
const TRACK = { height: 8, borderRadius: 4 };

/** Picks a thickness, which stands above it. Where texts run from right to left it is typed. */
export const ThicknessSlider = ({ visible, value, min, max, onChange, renderValue }: Properties) => {
  const { t } = useTranslation();
  // Comes after useTranslation, so that showing and hiding does not change the number of hooks.
  if (!visible) return null;

  // Drops reports that change nothing: at thickness 4 another 4 is ignored, while 5 is passed on.
  const change = (next: number) => next !== value && onChange(next);
  const label = t('wb:lineThickness');
  return (
    <View style={styles.frame}>
      {renderValue(value)}
      {isRightToLeft() ? (
        <NumberBox label={label} placeholder={`${min}-${max}`} least={min} bound={max} value={value} onChange={change} />
      ) : (
        <RangeSlider
          value={value}
          minimumValue={min}
          maximumValue={max}
          step={1}
          onChange={change}
          accessibilityLabel={label}
          thumbStyle={THUMB}
          trackStyle={TRACK}
          minimumTrackTintColor={SWITCH_TRACK}
          maximumTrackTintColor={SWITCH_TRACK}
        />
      )}
    </View>
  );
};

const styles = StyleSheet.create({ frame: { gap: 4, paddingHorizontal: 20 } });
