import { md5 } from 'js-md5';
import type { AuthState } from '../data/storedSettings';
import { LocalDatabase } from '../net/database';
import { CrashReporter } from '../platform/crash';
import { tellPages } from '../platform/pages';
import { createSerial } from '../platform/serial';
import type { LoginPayload } from './sessionApi';

export const createLoginPayload = (state: AuthState): LoginPayload => {
  if (state.type !== 'oidc') return { username: state.username, password: state.password };
  const { idToken, accessToken } = state.tokenResponse;
  return { idToken, accessToken, providerId: state.providerId };
};

const settings = LocalDatabase.getTable('settings');
const serial = createSerial();

/** Opens the account's database, and lets no other one be opened before the work is done. */
const withAccount = <T>(username: string, serverAddress: string, work: () => Promise<T>) =>
  serial(async () => {
    await LocalDatabase.initialize(md5(`${username}/${serverAddress}`));
    return work();
  });

export const openAccount = (username: string, serverAddress: string) => withAccount(username, serverAddress, async () => {});

/** What there was no room for. A lost session has to come back with it all the same. */
let unkept: AuthState | undefined;

/** Failures are reported: the user signs in all the same, and types the password again next time. */
export const saveAuth = async (username: string, serverAddress: string, state: AuthState) => {
  unkept = state;
  try {
    await withAccount(username, serverAddress, () => settings.set('auth', state));
    if (unkept === state) unkept = undefined;
  } catch (error) {
    CrashReporter.report(error);
  }
};

/** What the present session has signed in with. */
export const currentAuth = async () => unkept ?? settings.get('auth');

/** Null for an account that never signed in on this device. */
export const getStoredAuth = async (username: string, serverAddress: string): Promise<AuthState | null> => {
  const read = async () => {
    const saved = await settings.get('auth');
    if (saved) return saved;
    // Earlier versions kept the password alone.
    const password = await settings.get('password');
    return password ? { username, password } : null;
  };
  return withAccount(username, serverAddress, read).catch((error) => {
    CrashReporter.report(error);
    return null;
  });
};

/** Forgets the credentials of the account whose database is open, and where it was last. */
export const clearStoredAuth = async () => {
  unkept = undefined;
  const clear = async () => {
    await settings.delete('auth');
    await settings.delete('password');
    await settings.delete('location');
  };
  await serial(clear).catch(CrashReporter.report);
  tellPages('forgotten');
};
