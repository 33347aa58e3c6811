import { configureStore, type Middleware } from '@reduxjs/toolkit';
import { AppConfig } from '../core/config';
import { rootReducer } from '../data/reducers';
import { bindStore, type Dispatch } from '../store/access';
import { deferred } from '../store/deferred';
import { Passive } from '../store/passive';

const logger: Middleware = (store) => (next) => (action) => {
  const before = store.getState();
  const result = next(action);
  console.info((action as { type: string }).type, { action, before, after: store.getState() });
  return result;
};

// The state holds functions, and a large organisation would pay seconds for the toolkit's checks.
const options = { thunk: false, serializableCheck: false, immutableCheck: false, actionCreatorCheck: false } as const;

const store = configureStore({
  reducer: rootReducer,
  middleware: (defaults) => {
    const middleware = defaults(options).concat(deferred, Passive.getMiddleware());
    return AppConfig.logging.storeActions ? middleware.concat(logger) : middleware;
  },
  devTools: false,
});

export const AppStore = store as Omit<typeof store, 'dispatch'> & { dispatch: Dispatch };

bindStore(AppStore);
