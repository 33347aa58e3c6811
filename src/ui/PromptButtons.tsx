/*
 * Asks a question in a window and reports the answer as the text of the pressed button. It doesn't
 * close itself: the owner has to set `visible` to false once `onPress` has come.
 */
import { ScrollView, StyleSheet, Text } from 'react-native';
import { QM_GREEN } from '../core/colors';
import { useSelect } from '../store/hooks';
import { ModalWindow } from './ModalWindow';
import { PushButton } from './PushButton';
import { font, textBaseSize } from './styles';

/**
 * The texts in `buttons` also serve as React keys, so no two may be the same.
 */
type Properties = { visible?: boolean; message?: string; buttons: string[]; onPress: (button: string) => void };

/** A message with one button for each text. It can only be answered, not left. */
export const PromptButtons = ({ visible = false, message, buttons, onPress }: Properties) => {
  const theme = useSelect((state) => state.theme);
  return (
    <ModalWindow visible={visible} accessibilityLabel={message}>
      <ScrollView contentContainerStyle={styles.content}>
        <Text style={styles.message}>{message}</Text>
        {buttons.map((text) => (
          <PushButton key={text} theme={theme} text={text} onPress={() => onPress(text)} />
        ))}
      </ScrollView>
    </ModalWindow>
  );
};

/**
 * `flexGrow` centres a short question in the window, while a long one can still scroll.
 */
const styles = StyleSheet.create({
  content: { flexGrow: 1, justifyContent: 'center', gap: 10, padding: 10 },
  message: { marginBottom: 14, color: QM_GREEN, ...font.REGULAR, fontSize: textBaseSize, textAlign: 'center' },
});
