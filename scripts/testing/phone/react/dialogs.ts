/*
 * Turns the app's alerts into questions that the activity asks, and its toasts into texts kept on
 * the device.
 */
import type { App } from '../app';
import type { Methods } from '../reactBridge';

interface Request {
  title: string;
  message: string;
  buttonPositive?: string;
  buttonNegative?: string;
  buttonNeutral?: string;
  cancelable: boolean;
}
type Answered = (action: string, button?: number) => void;

/**
 * The app gets these numbers twice, as constants and as the answer to a press, so both are taken
 * from here. The positive button answers 'buttonClicked' with -1.
 */
const BUTTONS = { buttonNeutral: -3, buttonNegative: -2, buttonPositive: -1 };

export const dialogs = ({ activity, device }: App): Record<string, Methods> => {
  const names = Object.keys(BUTTONS) as (keyof typeof BUTTONS)[];
  return {
    DialogManagerAndroid: {
      getConstants: () => ({ ...BUTTONS, buttonClicked: 'buttonClicked', dismissed: 'dismissed' }),
      showAlert: (request: Request, failed: (reason: string) => void, answered: Answered) => {
        // Without an activity only the first callback is called, and nothing is asked.
        if (!activity.exists()) return failed('Tried to show an alert while not attached to an Activity');
        activity.ask({
          title: request.title,
          text: request.message,
          buttons: names.flatMap((name) => {
            // A button whose text is missing or empty is left out; the others keep the order
            // neutral, negative, positive.
            const text = request[name];
            return text ? { text, press: () => answered('buttonClicked', BUTTONS[name]) } : [];
          }),
          leave: request.cancelable ? () => answered('dismissed') : undefined,
        });
      },
    },
    ToastAndroid: {
      getConstants: () => ({ SHORT: 0, LONG: 1, TOP: 49, BOTTOM: 81, CENTER: 17 }),
      showWithGravity: (text: string) => void device.toasts.push(text),
    },
  };
};
