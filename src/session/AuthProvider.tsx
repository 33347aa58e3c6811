/*
 * Shares one sign-in state with everything below it through a context. The state is created when
 * the module loads, so it does not depend on the provider being mounted.
 */
import { createContext, useContext, useEffect, useSyncExternalStore, type ReactNode } from 'react';
import { deepLinks } from '../data/links/service';
import { useSelect } from '../store/hooks';
import { createAuth, type AuthContext } from './authState';
import { session } from './session';

const auth = createAuth();
const Context = createContext<AuthContext>(auth.get());

export const useAuth = () => useContext(Context);

/** Holds what the user signs in with, for as long as the app is open. */
export const AuthProvider = ({ children }: { children: ReactNode }) => {
  const value = useSyncExternalStore(auth.subscribe, auth.get);
  const address = useSelect(({ servers, server }) => (server ? servers[server]?.address : undefined));

  // Runs again when another server is chosen or its address changes. Without a server the address
  // is undefined.
  useEffect(() => void auth.restore(address), [address]);
  useEffect(() => {
    session.isShown = true;
    return () => {
      // Set before goOnUnseen is called, so that it already finds the view gone.
      session.isShown = false;
      void session.goOnUnseen?.();
    };
  }, []);
  useEffect(() => deepLinks.observable.subscribe(auth.followLink).unsubscribe, []);

  return <Context.Provider value={value}>{children}</Context.Provider>;
};
