import type { NetworkFacts } from './network';
import { subscription, type Subscription } from './subscription';

/** A page never learns its own address, and asking an outside host for it would tell that host who is here. */
export const getLocalAddress = async (): Promise<string> => '0.0.0.0';

export const getNetworkFacts = async (): Promise<NetworkFacts> => {
  const connected = globalThis.navigator?.onLine !== false;
  const { type = 'unknown' } = (globalThis.navigator as { connection?: { type?: string } } | undefined)?.connection ?? {};
  return {
    connected,
    type: connected ? type : 'none',
    internetReachable: connected,
    ipAddress: await getLocalAddress(),
    subnet: '0.0.0.0',
  };
};

/** A browser sends a request again by itself when a connection breaks that was kept open, though the server may have taken it. */
export const repeatsRequests: boolean = true;

/** The phone has found a network, or another one than before. */
export const onNetwork = (listener: () => void): Subscription => {
  const page = globalThis.window;
  const { connection } = (page?.navigator ?? {}) as { connection?: EventTarget };
  const changed = () => void (page.navigator.onLine && listener());
  page?.addEventListener?.('online', listener);
  connection?.addEventListener('change', changed);
  return subscription(() => {
    page?.removeEventListener?.('online', listener);
    connection?.removeEventListener('change', changed);
  });
};
