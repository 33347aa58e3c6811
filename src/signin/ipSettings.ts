/*
 * Puts the device's local address and the current server's address into the IP settings of the
 * store.
 */
import { setIPSettings } from '../data/account/actions';
import { currentServer } from '../data/account/currentServer';
import { getLocalAddress } from '../platform/network';
import { UtilsModule } from '../platform/utils';
import { dispatch, state } from '../store/access';

const getServerIP = (host: string) =>
  UtilsModule.getServerAddress(host, (ip) => {
    // A lookup without a result leaves the stored address as it was.
    if (ip) dispatch(setIPSettings('serverIP', ip));
  });

/** Finds out the addresses of this device and of the current server. */
export const getIPSettings = async () => {
  dispatch(setIPSettings('localIP', await getLocalAddress()));
  // Read after the wait, so a server chosen in the meantime counts.
  const address = currentServer(state())?.address;
  if (address) getServerIP(address);
};
