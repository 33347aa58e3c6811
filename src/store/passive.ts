import type { Middleware } from 'redux';
import type { AppAction, Dispatch, State } from './access';

/** Told about every plain action once the store has applied it; acts only on the types of its own set. */
export type SideEffectModule = {
  ACTIONS: Pick<ReadonlySet<AppAction['type']>, 'has'>;
  process: (action: any, previous: State, next: State, dispatch: Dispatch) => void;
};

const modules = new Set<SideEffectModule>();

export const Passive = {
  add: (module: SideEffectModule) => void modules.add(module),
  getMiddleware: (): Middleware => (store) => (next) => (action) => {
    const previous = store.getState();
    const result = next(action);
    const { type } = action as AppAction;
    for (const module of modules) {
      if (module.ACTIONS.has(type)) module.process(action, previous, store.getState(), store.dispatch as Dispatch);
    }
    return result;
  },
};
