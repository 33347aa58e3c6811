import { useEffect, useState } from 'react';
import { Events } from '../platform/events';

/** Counts the connections since the view has opened: each may bring what could not be had, or was not pushed, without one. */
export const useConnections = () => {
  const [connections, setConnections] = useState(0);
  useEffect(() => {
    const id = Events.addListener('connected', (connected) => connected && setConnections((count) => count + 1));
    return () => Events.removeListener(id);
  }, []);
  return connections;
};
