import * as Linking from 'expo-linking';
import { subscription, type Subscription } from './subscription';

/** The address that started the app, "" without one. It counts once, also when the interface starts anew. */
export const getLaunchUrl = async (): Promise<string> => {
  const url = Linking.getLinkingURL() ?? '';
  Linking.clearInitialURL();
  return url;
};

/** Addresses that are opened while the app runs. */
export const onIncomingUrl = (listener: (url: string) => void): Subscription => {
  const handle = Linking.addEventListener('url', ({ url }) => {
    // Otherwise it would count as the one that started the app when its screen is opened the next time.
    Linking.clearInitialURL();
    listener(url);
  });
  return subscription(() => handle.remove());
};

export const canOpenUrl = (url: string): Promise<boolean> => Linking.canOpenURL(url);

/** Hands an address to the system; fails when nothing opened it. */
export const openUrl = async (url: string): Promise<void> => {
  await Linking.openURL(url);
};
