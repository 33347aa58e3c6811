import { MODAL_BACKGROUND } from '../app/colors';
import type { Theme } from '../app/themes';
import { ModalWindow } from './ModalWindow';
import { Question } from './Question';

type Properties = {
  visible?: boolean;
  prompt?: string;
  /** One button alone, which only acknowledges. */
  confirm?: boolean;
  /** It has been confirmed, and stays until its owner knows the outcome. */
  busy?: boolean;
  onSubmit?: () => void;
  onRequestClose?: () => void;
  theme: Theme;
};

/** A question with confirm and cancel. Its owner hides it. */
export const SelectModal = ({ visible = true, prompt, confirm, busy, onSubmit, onRequestClose, theme }: Properties) => (
  <ModalWindow
    visible={visible}
    onRequestClose={onRequestClose}
    backdrop={MODAL_BACKGROUND}
    style={{ padding: 10 }}
    accessibilityLabel={prompt}
  >
    <Question text={prompt} theme={theme} confirm={confirm} busy={busy} onConfirm={onSubmit} onCancel={onRequestClose} />
  </ModalWindow>
);
