import { dialogs, type AlertButton } from './overlays';

export interface AlertOptions {
  /** False: only a button answers. Otherwise the back key, or a tap beside the dialog, stands for the cancelling button. */
  cancelable?: boolean;
  onDismiss?: () => void;
}

/** A question or a notice that waits for an answer. They stand one after the other, also when the app's screen has gone meanwhile. */
export const Alert = {
  alert(title: string, text = '', buttons: AlertButton[] = [], options: AlertOptions = {}) {
    const shown = buttons.length ? buttons : [{ text: 'OK' }];
    const way =
      shown.find(({ style }) => style === 'cancel') ??
      (options.onDismiss ? { onPress: options.onDismiss } : shown.length === 1 ? shown[0] : undefined);
    const leave = way && options.cancelable !== false ? () => way.onPress?.() : undefined;
    dialogs.add({ title, text, buttons: shown, leave });
  },
  /** Takes away what has been said under this title: it holds no more. */
  withdraw: (title: string) => {
    for (const { id, value } of dialogs.entries()) if (value.title === title) dialogs.remove(id);
  },
};
