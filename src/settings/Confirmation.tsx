import { useSelect } from '../store/hooks';
import { ClearOfTalk } from '../ui/ClearOfTalk';
import { ModalWindow } from '../ui/ModalWindow';
import { Question } from '../ui/Question';

type Properties = {
  message?: string;
  visible: boolean;
  /** Called with the answer, so that one function can serve as both. */
  handleCancel: (answer: false) => void;
  handleConfirm: (answer: true) => void;
};

/** One yes-or-no question over the whole screen. Its owner hides it. */
export const Confirmation = ({ message, visible, handleCancel, handleConfirm }: Properties) => {
  const theme = useSelect((state) => state.theme);
  const cancel = () => handleCancel(false);
  return (
    <ModalWindow visible={visible} onRequestClose={cancel} style={{ padding: 10 }} accessibilityLabel={message}>
      <ClearOfTalk>
        <Question text={message} theme={theme} onConfirm={() => handleConfirm(true)} onCancel={cancel} />
      </ClearOfTalk>
    </ModalWindow>
  );
};
