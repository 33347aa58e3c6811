import { addNetworkStateListener, getIpAddressAsync, getNetworkStateAsync } from 'expo-network';
import { createListeners, type Subscription } from './subscription';

export interface NetworkFacts {
  connected: boolean;
  type: string;
  internetReachable: boolean;
  ipAddress: string;
  subnet: string;
}

/** The phone's IPv4 address in its own network. */
export const getLocalAddress = (): Promise<string> => getIpAddressAsync().catch(() => '0.0.0.0');

export const getNetworkFacts = async (): Promise<NetworkFacts> => {
  const { isConnected, isInternetReachable, type } = await getNetworkStateAsync();
  return {
    connected: Boolean(isConnected),
    type: (type ?? 'unknown').toLowerCase(),
    internetReachable: Boolean(isInternetReachable),
    ipAddress: await getLocalAddress(),
    subnet: '0.0.0.0',
  };
};

/** The app's own client sends each request once, see `modules/background`. */
export const repeatsRequests: boolean = false;

const found = createListeners<void>();
let last = '';

// The system also tells of each change in the strength of the signal, every few seconds for somebody who moves.
addNetworkStateListener(({ isConnected, isInternetReachable, type }) => {
  const now = isConnected ? `${type} ${isInternetReachable}` : '';
  const isNew = now !== last;
  last = now;
  if (now && isNew) found.emit();
});

/** The phone has found a network, or another one than before. */
export const onNetwork = (listener: () => void): Subscription => found.add(listener);
