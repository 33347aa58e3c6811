import { subscription, type Subscription } from './subscription';

export interface NetworkFacts {
  connected: boolean;
  type: string;
  internetReachable: boolean;
  ipAddress: string;
  subnet: string;
}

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

/** Tells whenever there is a network again. */
export const onNetworkBack = (listener: () => void): Subscription => {
  globalThis.addEventListener?.('online', listener);
  return subscription(() => globalThis.removeEventListener?.('online', listener));
};
