export interface AlertButton {
  text: string;
  style?: 'default' | 'cancel' | 'destructive';
  onPress?: () => void;
}

export interface AlertOptions {
  /** False: only a button answers. Otherwise the back key, or a tap beside the dialog, stands for the cancelling button. */
  cancelable?: boolean;
  onDismiss?: () => void;
}

export interface AlertRequest {
  title: string;
  text: string;
  buttons: AlertButton[];
  /** What leaving the dialog without a button does; absent when it cannot be left so. Somebody may wait for the answer. */
  leave?: () => void;
}

export const alertRequest = (title: string, text = '', buttons: AlertButton[] = [], options: AlertOptions = {}): AlertRequest => {
  const shown = buttons.length ? buttons : [{ text: 'OK' }];
  const way =
    shown.find(({ style }) => style === 'cancel') ??
    (options.onDismiss ? { onPress: options.onDismiss } : shown.length === 1 ? shown[0] : undefined);
  const leave = way && options.cancelable !== false ? () => way.onPress?.() : undefined;
  return { title, text, buttons: shown, leave };
};
