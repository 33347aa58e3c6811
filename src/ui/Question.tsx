import { ScrollView, StyleSheet, Text, View } from 'react-native';
import type { Theme } from '../core/themes';
import { readable } from '../platform/longText';
import { ConfirmCancelButtons } from './ConfirmCancelButtons';
import { font } from './styles';

type Properties = {
  text?: string;
  theme: Theme;
  confirm?: boolean;
  /** It has been confirmed, and waits for the outcome. */
  busy?: boolean;
  onConfirm?: () => void;
  onCancel?: () => void;
};

/** A question in large letters and the buttons that answer it; with `confirm` one that only acknowledges. */
export const Question = ({ text, theme, confirm, busy, onConfirm, onCancel }: Properties) => (
  <View style={styles.question}>
    {text ? (
      <ScrollView style={styles.scroll}>
        <Text style={[styles.text, { color: theme.textColor.PRIMARY }]}>{readable(text)}</Text>
      </ScrollView>
    ) : null}
    <ConfirmCancelButtons
      theme={theme}
      confirm={confirm}
      confirmBtnDisabled={busy}
      handleAction={onConfirm}
      handleRequestClose={onCancel}
    />
  </View>
);

const styles = StyleSheet.create({
  question: { flex: 1, justifyContent: 'center', gap: 24 },
  scroll: { flexGrow: 0, flexShrink: 1 },
  text: { ...font.REGULAR, fontSize: 24, lineHeight: 32, textAlign: 'center' },
});
