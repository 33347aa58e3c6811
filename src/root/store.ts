/*
 * Builds the app's Redux store from the root reducer and its middleware, and exports it with the
 * app's own Dispatch type in place of the one Redux infers.
 */
import { applyMiddleware, legacy_createStore as createStore, type Middleware } from 'redux';
import { AppConfig } from '../core/config';
import { rootReducer } from '../data/reducers';
import type { Dispatch } from '../store/access';
import { deferred } from '../store/deferred';
import { Passive } from '../store/passive';

const logger: Middleware = (store) => (next) => (action) => {
  const before = store.getState();
  const result = next(action);
  console.info((action as { type: string }).type, { action, before, after: store.getState() });
  return result;
};

/**
 * The logger comes last, so it sees only what the two before it pass on, and its `after` is read
 * when the reducer has already run.
 */
const middleware = [deferred, Passive.getMiddleware(), ...(AppConfig.logging.storeActions ? [logger] : [])];
const store = createStore(rootReducer, applyMiddleware(...middleware));

export const AppStore = store as Omit<typeof store, 'dispatch'> & { dispatch: Dispatch };
