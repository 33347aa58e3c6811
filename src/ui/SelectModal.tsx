import { MODAL_BACKGROUND } from '../core/colors';
import type { Theme } from '../core/themes';
import { useIsLow } from './Logo';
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

/** The talk button lies over this window; in a low one it would cover the answers. */
const ROOM_FOR_TALK = 200;

/** A question with confirm and cancel. Its owner hides it. */
export const SelectModal = ({ visible = true, prompt, confirm, busy, onSubmit, onRequestClose, theme }: Properties) => {
  const isLow = useIsLow();
  return (
    <ModalWindow
      visible={visible}
      onRequestClose={onRequestClose}
      backdrop={MODAL_BACKGROUND}
      style={{ padding: 10, paddingBottom: isLow ? ROOM_FOR_TALK : 10 }}
      accessibilityLabel={prompt}
    >
      <Question text={prompt} theme={theme} confirm={confirm} busy={busy} onConfirm={onSubmit} onCancel={onRequestClose} />
    </ModalWindow>
  );
};
