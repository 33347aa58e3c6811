import { ToastAndroid } from 'react-native';

/** A short notice in the middle of the screen. Several are shown one after another. */
export const showToast = (text: string) => ToastAndroid.showWithGravity(text, ToastAndroid.LONG, ToastAndroid.CENTER);
