import { leaveUnasked } from './browserPage';
import { subscription, type Subscription } from './subscription';

/**
 * The address that started the app, "" without one. It counts once: left in the address bar, each reload would follow the link
 * again, and a password in it would stay in the history. So the page itself takes it away first of all (public/index.html).
 */
export const getLaunchUrl = async (): Promise<string> => {
  const page = globalThis as { launchUrl?: string };
  const { launchUrl } = page;
  delete page.launchUrl;
  if (launchUrl !== undefined) return launchUrl;
  const url = globalThis.location?.href ?? '';
  if (url) history.replaceState(history.state, '', '/');
  return url;
};

/** Addresses that are opened while the app runs. A browser opens them in a page of their own. */
export const onIncomingUrl = (listener: (url: string) => void): Subscription => subscription(() => {});

export const canOpenUrl = async (url: string): Promise<boolean> => URL.canParse(url);

/** Hands an address to the system; fails when nothing opened it. */
export const openUrl = async (url: string): Promise<void> => {
  const { protocol } = new URL(url);
  if (protocol !== 'https:' && protocol !== 'http:') {
    // Another program opens it, and the page stays.
    leaveUnasked(() => location.assign(url));
    return;
  }
  const page = window.open(url, '_blank');
  if (!page) throw new Error('The browser did not open the page');
  page.opener = null;
};
