import { ToastAndroid } from 'react-native';
import { AppState } from './appState';
import { notify } from './overlays';

/**
 * A short notice. A newer one takes its place at once. The system shows two lines of its own at most, and the reason of a failure would be
 * lost: so it has only what comes while the app is out of sight.
 */
export const showToast = (text: string, isFailure?: boolean) =>
  AppState.current() === 'active' ? notify(text, isFailure) : ToastAndroid.showWithGravity(text, ToastAndroid.LONG, ToastAndroid.CENTER);
