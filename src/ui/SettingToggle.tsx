/*
 * Draws a labelled switch whose whole row is the control. The inner Switch is a picture: it takes
 * no touches, and the press on the row calls toggleSwitch with the opposite of isEnabled. No state
 * is kept here, so the owner must pass the new isEnabled back for anything to move. While loading,
 * a spinner stands in for the switch and presses are ignored.
 */
import { Pressable, StyleSheet, Switch, Text, View, type StyleProp, type TextStyle, type ViewStyle } from 'react-native';
import { QM_LIGHT_GREEN, SWITCH_DISABLED, SWITCH_ENABLED, SWITCH_TRACK } from '../core/colors';
import { hiddenWhen } from './Layer';
import { Spinner } from './Spinner';
import { centeredRow, font, fontColor, textBaseSize } from './styles';

type Properties = {
  label: string;
  description?: string;
  isEnabled: boolean;
  /**
   * Gets the wanted state, not the present one: a tap on a row that is on passes false.
   */
  toggleSwitch: (on: boolean) => void;
  disabled?: boolean;
  /** It is being found out how the switch stands. */
  loading?: boolean;
  style?: StyleProp<ViewStyle>;
  labelStyle?: StyleProp<TextStyle>;
};

/** A row that is on or off; a tap anywhere on it flips the switch. It moves only when its owner changes it. */
export const SettingToggle = ({
  label,
  description,
  isEnabled,
  toggleSwitch,
  disabled = false,
  loading,
  style,
  labelStyle,
}: Properties) => {
  // A disabled row that is on gets the disabled colour, yet is still announced as checked.
  const thumb = isEnabled && !disabled ? SWITCH_ENABLED : SWITCH_DISABLED;
  return (
    <Pressable
      role="switch"
      aria-label={label}
      aria-checked={isEnabled}
      aria-busy={loading}
      disabled={disabled || loading}
      onPress={() => toggleSwitch(!isEnabled)}
      style={[styles.row, style]}
    >
      <View style={styles.texts}>
        <Text style={[styles.label, labelStyle]}>{label}</Text>
        {description ? <Text style={styles.description}>{description}</Text> : null}
      </View>
      {loading ? (
        <Spinner color="#fff" />
      ) : (
        <View pointerEvents="none" {...hiddenWhen(true)}>
          <Switch value={isEnabled} disabled={disabled} trackColor={TRACK} thumbColor={thumb} activeThumbColor={thumb} />
        </View>
      )}
    </Pressable>
  );
};

/**
 * One colour for both states, so the place and colour of the thumb tell them apart.
 */
const TRACK = { false: SWITCH_TRACK, true: SWITCH_TRACK };

const styles = StyleSheet.create({
  row: { ...centeredRow, gap: 15, minHeight: 60, paddingHorizontal: 15, paddingVertical: 10 },
  texts: { flex: 1, gap: 4 },
  label: { color: QM_LIGHT_GREEN, ...font.BOLD, fontSize: textBaseSize },
  description: { color: fontColor.SECONDARY, ...font.REGULAR, fontSize: textBaseSize },
});
