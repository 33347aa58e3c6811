import { ToastAndroid } from 'react-native';
import { AppState } from './appState';
import { toasts } from './overlays';

/**
 * A short notice. A newer one takes its place at once. The system shows two lines of its own at most, and the reason of a failure would be
 * lost: so it has only what comes while the app is out of sight.
 */
export const showToast = (text: string) =>
  AppState.current() === 'active' ? toasts.only(text) : ToastAndroid.showWithGravity(text, ToastAndroid.LONG, ToastAndroid.CENTER);
