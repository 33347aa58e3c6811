/*
 * Turns the arguments of an alert into a request and adds that to the shared dialogs.
 */
import { alertRequest, type AlertButton, type AlertOptions } from './alertTypes';
import { dialogs } from './overlays';

export type { AlertButton, AlertOptions };

export const Alert = {
  alert(title: string, text?: string, buttons?: AlertButton[], options?: AlertOptions) {
    dialogs.add(alertRequest(title, text, buttons, options));
  },
};
