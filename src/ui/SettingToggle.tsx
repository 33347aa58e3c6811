import { ActivityIndicator, StyleSheet, Switch, Text, View, type StyleProp, type TextStyle, type ViewStyle } from 'react-native';
import { QM_LIGHT_GREEN, SWITCH_DISABLED, SWITCH_ENABLED, SWITCH_TRACK } from '../app/colors';
import { centeredRow, font, fontColor, textBaseSize } from './styles';

type Properties = {
  label: string;
  description?: string;
  isEnabled: boolean;
  toggleSwitch: (on: boolean) => void;
  disabled?: boolean;
  /** It is being found out how the switch stands. */
  loading?: boolean;
  style?: StyleProp<ViewStyle>;
  labelStyle?: StyleProp<TextStyle>;
};

/** A row that is on or off. It moves only when its owner changes it. */
export const SettingToggle = ({
  label,
  description,
  isEnabled,
  toggleSwitch,
  disabled = false,
  loading,
  style,
  labelStyle,
}: Properties) => (
  <View style={[styles.row, style]}>
    <View style={styles.texts}>
      <Text style={[styles.label, labelStyle]}>{label}</Text>
      {description ? <Text style={styles.description}>{description}</Text> : null}
    </View>
    {loading ? (
      <ActivityIndicator size="large" color="#fff" />
    ) : (
      <Switch
        aria-label={label}
        value={isEnabled}
        onValueChange={toggleSwitch}
        disabled={disabled}
        trackColor={{ false: SWITCH_TRACK, true: SWITCH_TRACK }}
        thumbColor={isEnabled && !disabled ? SWITCH_ENABLED : SWITCH_DISABLED}
        style={styles.switch}
      />
    )}
  </View>
);

const styles = StyleSheet.create({
  row: { ...centeredRow, gap: 15, minHeight: 60, paddingHorizontal: 15, paddingVertical: 10 },
  texts: { flex: 1, gap: 4 },
  label: { color: QM_LIGHT_GREEN, fontFamily: font.BOLD, fontSize: textBaseSize },
  description: { color: fontColor.SECONDARY, fontFamily: font.REGULAR, fontSize: textBaseSize },
  switch: { minHeight: 44 },
});
