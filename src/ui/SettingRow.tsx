/*
 * Shows a title with an optional value below it and an optional button beside them. The two
 * presses are separate: a short one works on the button, a long one on the texts. The theme from
 * the store colours the value; the title and the button have a fixed green.
 */
import { Pressable, StyleSheet, Text, View, type StyleProp, type TextStyle } from 'react-native';
import { QM_LIGHT_GREEN } from '../core/colors';
import { useSelect } from '../store/hooks';
import { HorizontalRule } from './HorizontalRule';
import { centeredRow, font, textBaseSize, touchTarget } from './styles';
import { Touch } from './Touch';

type Properties = {
  title: string;
  /**
   * Left out when empty, so the title then stands alone.
   */
  value?: string;
  valueStyle?: StyleProp<TextStyle>;
  button?: string;
  /**
   * Reaches the button alone; without a button text it is never called.
   */
  onPress?: () => void;
  /**
   * Without it the texts cannot be pressed.
   */
  onLongPress?: () => void;
};

/** A fact, and at its end the button that has to do with it. */
export const SettingRow = ({ title, value, valueStyle, button, onPress, onLongPress }: Properties) => {
  // Placed before valueStyle in the style list, so a colour given there wins.
  const color = useSelect(({ theme }) => theme.textColor.PRIMARY);
  return (
    <View style={styles.row}>
      <Pressable disabled={!onLongPress} onLongPress={onLongPress} style={styles.texts}>
        <Text style={styles.title}>{title}</Text>
        {value ? <Text style={[styles.text, { color }, valueStyle]}>{value}</Text> : null}
      </Pressable>
      {button && (
        <Touch onPress={onPress} style={styles.button}>
          <Text style={[styles.title, styles.middle]}>{button}</Text>
        </Touch>
      )}
      <HorizontalRule />
    </View>
  );
};

const text = { ...font.REGULAR, fontSize: textBaseSize };

const styles = StyleSheet.create({
  row: { ...centeredRow, gap: 15, minHeight: 64, paddingHorizontal: 15, paddingVertical: 10 },
  // A long button breaks its own text rather than the words beside it.
  texts: { flex: 1, gap: 4, minWidth: '35%' },
  title: { ...text, color: QM_LIGHT_GREEN },
  text,
  middle: { textAlign: 'center' },
  button: { ...touchTarget, flexShrink: 1, paddingHorizontal: 14, borderWidth: 1, borderRadius: 10, borderColor: QM_LIGHT_GREEN },
});
