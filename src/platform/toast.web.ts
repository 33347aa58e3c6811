import { toasts } from './overlays';

/** A short notice in the middle of the screen. Several are shown one after another. */
export const showToast = (text: string) => toasts.add(text);
