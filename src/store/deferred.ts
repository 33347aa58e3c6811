import type { Middleware } from '@reduxjs/toolkit';
import { sameLogin } from '../core/loginNumber';
import type { Dispatch, Thunk } from './access';

/** Ends work whose log-in is over. It is no failure, so nobody is told. */
class LoginOver extends Error {}

const ended = (error: unknown) => {
  if (!(error instanceof LoginOver)) throw error;
};

/**
 * Runs deferred actions. Each belongs to the log-in under which it began: after that has ended, its next look at the store or
 * its next word to it ends the action itself, and whoever waits for it gets nothing. So an answer that comes late changes nothing.
 */
export const deferred: Middleware = (store) => (next) => (action) => {
  if (typeof action !== 'function') return next(action);
  const current = sameLogin();
  const whileCurrent =
    <A extends unknown[], R>(call: (...args: A) => R) =>
    (...args: A) => {
      if (!current()) throw new LoginOver();
      return call(...args);
    };
  const result = (action as Thunk<unknown>)(whileCurrent(store.dispatch) as Dispatch, whileCurrent(store.getState));
  return result instanceof Promise ? result.catch(ended) : result;
};
