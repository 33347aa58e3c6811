import { useEffect } from 'react';
import { useCurrentServer } from '../data/account/currentServer';
import { preLoginCheck } from '../session/preLogin';

/** Learns how the current server wants to be signed in to, each time a log-in page opens or another server is chosen. */
export const usePreLoginCheck = () => {
  const address = useCurrentServer()?.address;
  useEffect(() => {
    let isOpen = true;
    void preLoginCheck(() => isOpen);
    return () => {
      isOpen = false;
    };
  }, [address]);
};
