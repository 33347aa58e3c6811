/**
 * Builds the plain actions that tell the store how a log-in and its connection stand. Each type is
 * a literal through as const, so a union of these actions can be narrowed by it.
 */
export const loggedOut = () => ({ type: 'LOGGED_OUT' as const });
export const connecting = () => ({ type: 'CONNECTING' as const });
export const connectingAuthComplete = () => ({ type: 'CONNECTING_AUTH_COMPLETE' as const });
export const loginComplete = () => ({ type: 'LOGIN_COMPLETE' as const });
export const initialLoginComplete = () => ({ type: 'INITIAL_LOGIN_COMPLETE' as const });
export const loginFailure = (error: unknown) => ({ type: 'LOGIN_FAILURE' as const, error });
export const setInitialLogin = (initialLogin: boolean) => ({ type: 'SET_INITIAL_LOGIN' as const, initialLogin });
/** What outlives a log-out stays with its account. */
export const forgetLastAccount = () => ({ type: 'FORGET_LAST_ACCOUNT' as const });
export const disconnected = () => ({ type: 'DISCONNECTED' as const });
/** Another page of this browser has the session. */
export const openElsewhere = () => ({ type: 'OPEN_ELSEWHERE' as const });
export const reconnecting = () => ({ type: 'RECONNECTING' as const });
export const reconnectComplete = () => ({ type: 'RECONNECT_COMPLETE' as const });
/**
 * The value has one of two shapes, a single flag for the site or one flag per key of depts, so a
 * reader has to check which key is there.
 */
export const passwordMemoryAllowed = (value: { site: boolean } | { depts: Record<string, boolean> }) => ({
  type: 'PASSWORD_MEMORY_ALLOWED' as const,
  value,
});

export const FirstLogin = { set: (payload: boolean) => ({ type: 'SET_FIRST_LOGIN' as const, payload }) };
