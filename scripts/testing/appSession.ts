/*
 * Drives the app's own store, database and XMPP client without its screens. Signing in fills the
 * store step by step and returns functions that open and close the connection; `until` then waits
 * for what arrives in that same store.
 */
import { setResource } from '../../src/data/positions/slices';
import { setServer, setServers, setSettings } from '../../src/data/account/actions';
import { storeOrganisation } from '../../src/data/sets/organisation';
import { setMe } from '../../src/data/sets/workspace';
import type { State } from '../../src/store/access';
import { AppStore } from '../../src/root/store';
import { LocalDatabase } from '../../src/net/database';
import { updateMyResource } from '../../src/data/positions/resources';
import { loginRequestItems } from '../../src/data/sets/itemQuery';
import { AuthApi } from '../../src/session/sessionApi';
import { configureListeners } from '../../src/data/listeners';
import { xmppClose, XmppClient, xmppConnect } from '../../src/net/xmpp/client';
import type { TestServer } from './server';
import { until as untilAnswered } from './until';

/**
 * There is one store for the whole process, so a second sign-in writes over the account of the
 * first.
 */
const { dispatch, getState } = AppStore;
/**
 * Gives each sign-in a database name of its own, even for the same user: `anna 1`, then `anna 2`.
 */
let accounts = 0;

/**
 * Signs the app's own network code in, without screens and without the session manager, and loads the organisation.
 * `connect` opens the XMPP session, as often as wanted.
 */
export const signInApp = async ({ address }: TestServer, username: string) => {
  dispatch(setServers({ test: { name: 'Test', address } }));
  // The server is chosen before the login, which is given no address itself.
  dispatch(setServer('test'));
  const resource = `hh.app-${username}`;
  const { tokens, xmppDomain } = await AuthApi.login({ username, password: 'password' }, { resource, appVersion: '1', osVersion: '1' });
  await LocalDatabase.initialize(`${username} ${++accounts}`);
  const me = `${username}@${xmppDomain}`;
  dispatch(setMe(me));
  dispatch(setResource(resource));
  dispatch(setSettings({ domain: xmppDomain, panicButtonEnabled: true }));
  dispatch(storeOrganisation(await loginRequestItems()));
  configureListeners();
  const id = `${me}/${resource}`;
  return {
    me,
    id,
    connect: async () => {
      await xmppConnect(username, tokens.xmpp, xmppDomain, resource);
      // Read anew on each connect, so that a department changed since the sign-in counts.
      const { defaultDept } = getState();
      dispatch(updateMyResource({ id, resource: { full_jid: id, presence: 'online', dept: defaultDept } }));
    },
    disconnect: () =>
      new Promise<void>((resolve) => {
        // Listens before closing, so that the event cannot be missed. When `xmppClose` reports
        // nothing to close, the promise resolves at once.
        XmppClient.listen({ disconnected: () => resolve() });
        if (!xmppClose()) resolve();
      }),
  };
};

/** Waits for something in the store, or elsewhere, and gives it. */
export const until = <T>(find: (state: State) => T | Promise<T>) => untilAnswered(() => find(getState()));
