import { useEffect } from 'react';
import { useCurrentServer } from '../data/account/currentServer';
import { preLoginCheck } from '../session/preLogin';
import { dispatch } from '../store/access';

const PAUSE_MS = 5000;

/**
 * Learns how the current server wants to be signed in to, each time a log-in page opens or another server is chosen.
 * A page that has opened without a connection asks on: its single sign-ons would be missing for as long as it is open.
 */
export const usePreLoginCheck = () => {
  const address = useCurrentServer()?.address;
  useEffect(() => {
    let isOpen = true;
    let pause: ReturnType<typeof setTimeout> | undefined;
    const check = async () => {
      const answered = await dispatch(preLoginCheck());
      if (!answered && isOpen) pause = setTimeout(check, PAUSE_MS);
    };
    void check();
    return () => {
      isOpen = false;
      clearTimeout(pause);
    };
  }, [address]);
};
