import { useEffect } from 'react';
import { Subscriptions } from '../../data/positions/subscriptions';
import { dispatch } from '../../store/access';
import { useConnections } from '../useConnections';

/** Keeps the presence of the members of these sets up to date, for as long as a screen shows them. One subscription per name. */
export const usePresence = (name: string, ...sets: (string | false | undefined)[]) => {
  const wanted = [...new Set(sets)].filter(Boolean).join(' ');
  // Who comes or goes while a session is being brought back is not pushed.
  const connections = useConnections();
  useEffect(() => {
    if (!wanted) return;
    return dispatch(Subscriptions.subscribe({ presence: wanted.split(' ') }, true, name)).unsubscribe;
  }, [name, wanted, connections]);
};
