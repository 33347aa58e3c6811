export const loggedOut = () => ({ type: 'LOGGED_OUT' });
export const connecting = () => ({ type: 'CONNECTING' });
export const connectingAuthComplete = () => ({ type: 'CONNECTING_AUTH_COMPLETE' });
export const loginComplete = () => ({ type: 'LOGIN_COMPLETE' });
export const initialLoginComplete = () => ({ type: 'INITIAL_LOGIN_COMPLETE' });
export const loginFailure = (error: unknown) => ({ type: 'LOGIN_FAILURE', error });
export const setInitialLogin = (initialLogin: boolean) => ({ type: 'SET_INITIAL_LOGIN', initialLogin });
/** What outlives a log-out stays with its account. */
export const forgetLastAccount = () => ({ type: 'FORGET_LAST_ACCOUNT' });
export const disconnected = () => ({ type: 'DISCONNECTED' });
export const reconnecting = () => ({ type: 'RECONNECTING' });
export const reconnectComplete = () => ({ type: 'RECONNECT_COMPLETE' });
export const passwordMemoryAllowed = (value: { site: boolean } | { depts: Record<string, boolean> }) => ({
  type: 'PASSWORD_MEMORY_ALLOWED',
  value,
});

export const FirstLogin = { set: (payload: boolean) => ({ type: 'SET_FIRST_LOGIN', payload }) };
