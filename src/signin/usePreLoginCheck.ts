import { useEffect } from 'react';
import { dispatch } from '../app/store/access';
import { preLoginCheck } from '../net/session/preLogin';
import { useCurrentServer } from './currentServer';

/** Learns how the current server wants to be signed in to, each time a log-in page opens or another server is chosen. */
export const usePreLoginCheck = () => {
  const address = useCurrentServer()?.address;
  useEffect(() => void dispatch(preLoginCheck()), [address]);
};
