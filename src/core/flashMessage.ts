import { showToast } from '../platform/toast';

export const flashMessage = (text: string) => showToast(text);

/** Says what the server has refused, and why if it told. */
export const flashRefusal = (text: string, reason = '') => showToast(reason ? `${text}\n${reason}` : text, true);
