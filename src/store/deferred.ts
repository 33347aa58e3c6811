import type { Middleware, UnknownAction } from 'redux';
import { sameLogin } from '../core/loginNumber';
import type { Dispatch, Thunk } from './access';

/** Ends work whose log-in is over. It is no failure, so nobody is told. */
class LoginOver extends Error {}

/**
 * Runs deferred actions. Each belongs to the log-in under which it began: after that has ended, its next look at the store or
 * its next word to it ends the action itself, and whoever waits for it gets nothing. So an answer that comes late changes nothing.
 */
export const deferred: Middleware = (store) => (next) => (action) => {
  if (typeof action !== 'function') return next(action);
  const current = sameLogin();
  let isWaiting = false;
  /** What an action leaves behind, a timer or the button of a question, has nothing to end: there an error would reach the user. */
  const endIfOver = () => {
    if (isWaiting && !current()) throw new LoginOver();
  };
  const dispatch = (given: UnknownAction) => {
    endIfOver();
    return current() ? store.dispatch(given) : undefined;
  };
  const getState = () => {
    endIfOver();
    return store.getState();
  };

  const result = (action as Thunk<unknown>)(dispatch as Dispatch, getState);
  if (!(result instanceof Promise)) return result;
  isWaiting = true;
  // From here on, since the log-out is an action too: its own failures count.
  const stillCurrent = sameLogin();
  return result
    .finally(() => (isWaiting = false))
    .catch((error) => {
      // An action that got nothing from another one may also fail in its own way.
      if (stillCurrent() && !(error instanceof LoginOver)) throw error;
    });
};
