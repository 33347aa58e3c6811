import { createAuth } from '../../../src/session/authState';

export const auth = createAuth();

/** People change from one to the other, here or on another phone. */
export const PASSWORDS = ['password', 'passw0rd again'];

/** Whoever does not know which one holds tries both. */
export const signIn = async (username: string) => {
  for (const password of PASSWORDS) {
    await auth.get().signIn({ type: 'native', username, password });
    if (!(auth.get().authenticationState instanceof Error)) return;
  }
};
