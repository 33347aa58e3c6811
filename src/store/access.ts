import type { AppAction, State } from '../data/reducers';

export type { AppAction, State };

/**
 * A deferred action: run at once with the store's dispatch and a reader of the current state. After a wait both end it when its
 * log-in is over, so it uses no others, and shows a notice through `dispatch` (`data/view/notice.ts`).
 */
export type Thunk<R = void> = (dispatch: Dispatch, getState: () => State) => R;
export type Dispatch = {
  <R>(action: Thunk<R>): R;
  (action: AppAction): AppAction;
};

type Store = { getState: () => State; dispatch: Dispatch };

let store: Store;

/** Code outside components reaches the store through here, which keeps it free of import cycles. */
export const bindStore = (created: Store) => {
  store = created;
};
export const state = () => store.getState();
export const dispatch = ((action: AppAction) => store.dispatch(action)) as Dispatch;
