import { notify } from './overlays';

/** A short notice. A newer one takes its place at once. */
export const showToast = notify;
