/*
 * Shows a dark confirmation dialog with a title, an explanation and two buttons. It holds no
 * state: the caller decides through isVisible whether it is shown, and the answer goes back
 * through onSubmit or onClose.
 */
import { StyleSheet, Text, View } from 'react-native';
import { themes } from '../core/themes';
import { ConfirmCancelButtons } from '../ui/ConfirmCancelButtons';
import { ModalWindow } from '../ui/ModalWindow';
import { absMiddle, font, fontColor, textBaseSize } from '../ui/styles';
import { TitleBar } from '../ui/TitleBar';

/**
 * The title bar, the cancel button and the window's own close request all end in onClose. Nothing
 * here hides the dialog after onSubmit, so that is left to the caller.
 */
type Properties = { label: string; title: string; subTitle: string; isVisible: boolean; onClose: () => void; onSubmit: () => void };

/** Asks whether a file is really to get another ending. */
export const ExtensionConfirmModal = ({ label, title, subTitle, isVisible, onClose, onSubmit }: Properties) => (
  <ModalWindow visible={isVisible} onRequestClose={onClose} backdrop="rgba(0,0,0,0.75)" style={styles.window} accessibilityLabel={label}>
    <View style={styles.box}>
      <TitleBar title={label} color={fontColor.PRIMARY} onClose={onClose} />
      <Text style={[styles.text, styles.title]}>{title}</Text>
      <Text style={styles.text}>{subTitle}</Text>
      <ConfirmCancelButtons theme={themes.dark} handleAction={onSubmit} handleRequestClose={onClose} style={styles.buttons} />
    </View>
  </ModalWindow>
);

/**
 * The box fills the width inside the padding up to 480, so 360 points leave it 328.
 */
const styles = StyleSheet.create({
  window: { ...absMiddle, padding: 16 },
  box: { width: '100%', maxWidth: 480, gap: 14, paddingBottom: 6, borderRadius: 6, backgroundColor: themes.dark.modalColor },
  text: { paddingHorizontal: 16, color: fontColor.SECONDARY, ...font.REGULAR, fontSize: textBaseSize, lineHeight: 22 },
  title: { color: fontColor.PRIMARY, ...font.BOLD },
  buttons: { flexDirection: 'row', paddingHorizontal: 10 },
});
