/*
 * Shows a window with a single text box and buttons to confirm or cancel. The text stays inside
 * the box and is read through its ref on submit, so typing does not render the form again. Both
 * buttons end in `close`, but only confirming passes the text on first.
 */
import { useEffect, useRef } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import type { Theme } from '../core/themes';
import { setWriting } from '../data/view/writing';
import { ClearOfTalk } from '../ui/ClearOfTalk';
import { ConfirmCancelButtons } from '../ui/ConfirmCancelButtons';
import { LegacyTextBox, type TextBoxHandle } from '../ui/LegacyTextBox';
import { ModalWindow } from '../ui/ModalWindow';

type FieldProps = {
  label: string;
  defaultValue?: string;
  theme: Theme;
  maxLength?: number;
  minHeight?: number;
  multiline?: boolean;
  onSubmit?: (text: string) => void;
  onRequestClose: () => void;
};

const Field = ({ theme, onSubmit, onRequestClose, ...field }: FieldProps) => {
  const box = useRef<TextBoxHandle>(null);
  useEffect(() => {
    // The empty object serves as the identity of this form. The cleanup has to pass the very same
    // object, so that the mark set on mount is the one taken back.
    const form = {};
    setWriting(form, true);
    box.current?.focus();
    return () => setWriting(form, false);
  }, []);

  const close = () => {
    onRequestClose();
    Keyboard.dismiss();
  };
  const submit = () => {
    // Has to come before `close`, as the box may be gone once the window closes.
    onSubmit?.(box.current?.value ?? '');
    close();
  };
  return (
    <ClearOfTalk style={styles.window}>
      <View style={styles.free} onStartShouldSetResponder={() => true} onResponderRelease={() => Keyboard.dismiss()} />
      <ConfirmCancelButtons theme={theme} handleAction={submit} handleRequestClose={close} />
      <LegacyTextBox ref={box} {...field} clearable blurOnSubmit ignoreKeyboardLayout style={styles.box} />
    </ClearOfTalk>
  );
};

/** Asks for one text. */
export const TextInputModal = ({ visible, ...field }: FieldProps & { visible: boolean }) => (
  <ModalWindow visible={visible} backdrop={field.theme.modalColor} onRequestClose={field.onRequestClose} accessibilityLabel={field.label}>
    <Field {...field} />
  </ModalWindow>
);

const styles = StyleSheet.create({
  window: { padding: 10 },
  free: { flex: 1 },
  box: { flexShrink: 1 },
});
