import type { ReactNode } from 'react';
import { StyleSheet, Text, View, type StyleProp, type ViewStyle } from 'react-native';
import type { Theme } from '../core/themes';
import { FontIcon } from './FontIcon';
import { Touch } from './Touch';
import { centeredRow, font, textBaseSize } from './styles';

type Properties = {
  label: string;
  value?: string;
  /** Draws what stands before the value. */
  icon?: () => ReactNode;
  /** There is nothing else to choose. The press is told all the same. */
  disabled?: boolean;
  onPress: () => void;
  theme: Theme;
  style?: StyleProp<ViewStyle>;
};

/** A field whose value is chosen in a window of its own. */
export const SelectBoxModalnput = ({ label, value, icon, disabled, onPress, theme, style }: Properties) => (
  <Touch
    aria-label={`${label}: ${value ?? ''}`}
    onPress={onPress}
    style={[styles.box, { borderColor: theme.borderColor.LIGHT, backgroundColor: theme.modalColor }, style]}
  >
    {icon?.()}
    <View style={styles.texts}>
      <Text style={[styles.label, { color: theme.textColor.HEADING }]}>{label}</Text>
      <Text numberOfLines={1} style={[styles.value, { color: theme.textColor.PRIMARY }]}>
        {value}
      </Text>
    </View>
    {!disabled && <FontIcon name="chevron-down" size={14} color={theme.iconColor} />}
  </Touch>
);

const styles = StyleSheet.create({
  box: { ...centeredRow, gap: 12, minHeight: 56, paddingHorizontal: 12, paddingVertical: 6, borderWidth: 1 },
  texts: { flex: 1 },
  label: { ...font.REGULAR, fontSize: 14 },
  value: { ...font.REGULAR, fontSize: textBaseSize },
});
