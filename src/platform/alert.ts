import { Alert as Native } from 'react-native';
import { alertRequest, type AlertButton, type AlertOptions, type AlertRequest } from './alertTypes';
import { AppState } from './appState';

export type { AlertButton, AlertOptions };

const waiting: AlertRequest[] = [];
let open = false;

// The system drops a dialog that is opened in the background, and a second one closes the first.
// Somebody waits for each answer, so they are shown one by one, while the app can be seen.
const showNext = () => {
  if (open || AppState.current() !== 'active') return;
  const request = waiting.shift();
  if (!request) return;
  open = true;
  const answer = (done?: () => void) => () => {
    open = false;
    showNext();
    done?.();
  };
  Native.alert(
    request.title,
    request.text,
    request.buttons.map((button) => ({ ...button, onPress: answer(button.onPress) })),
    { cancelable: Boolean(request.leave), onDismiss: answer(request.leave) },
  );
};
AppState.add(showNext);

export const Alert = {
  alert(title: string, text?: string, buttons?: AlertButton[], options?: AlertOptions) {
    waiting.push(alertRequest(title, text, buttons, options));
    showNext();
  },
};
