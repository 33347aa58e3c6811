export type Action = { type: string };
type Clear = { type: 'CLEAR_STATE' };
type Cases<S, A extends Action> = { [T in (A | Clear)['type']]?: (state: S, action: Extract<A, { type: T }>) => S };

/** A reducer that also tells the compiler which actions there are: what can be dispatched is what some slice knows. */
export type Slice<S, A extends Action> = { (state: S | undefined, action: Action): S; actions?: A };

/** A reducer from a table of cases; a log-out ("CLEAR_STATE") changes only the slices that have a case for it. */
export const slice =
  <S, A extends Action = Clear>(start: S, cases: Cases<S, A>): Slice<S, A | Clear> =>
  (state = start, action) => {
    const change = (cases as Record<string, ((state: S, action: Action) => S) | undefined>)[action.type];
    return change ? change(state, action) : state;
  };
