/*
 * Feeds refusal reasons through `LoginException.fromHttpResponse` and checks the code and message
 * that come out.
 */
import { LoginException } from './loginErrors';

// Two rows hold the order of the cases: "Locked after too many attempts" also fits
// TOO_MANY_ATTEMPTS, and "No connection to the directory server" also fits SERVER_ERROR, but the
// earlier case wins.
test.each([
  ['ID token validation error', 'ID_TOKEN_VALIDATION_ERROR', 'ID token validation error'],
  ['Userinfo request failed: 401', 'AUTHENTICATION_EXPIRED', 'Authentication has expired. Please sign in again.'],
  ['Incorrect username or PASSWORD', 'INCORRECT_CREDENTIALS', 'Incorrect username or password.'],
  ['Password has ended', 'UNKNOWN_ERROR', 'Password has ended'],
  ['Locked after too many attempts', 'ACCOUNT_LOCKED', 'Locked after too many attempts'],
  ['Too many log-ins', 'TOO_MANY_ATTEMPTS', 'Too many log-ins'],
  ['No connection to the directory server', 'NETWORK_ERROR', 'No connection to the directory server'],
  ['Internal fault', 'SERVER_ERROR', 'Internal fault'],
  [undefined, 'UNKNOWN_ERROR', 'Unknown error occurred'],
])('a log-in refused with "%s"', (reason, code, message) => {
  // `stack` is undefined because `fromHttpResponse` passes none and the constructor overwrites the
  // engine's own.
  expect(LoginException.fromHttpResponse({ reason })).toMatchObject({ code, message, stack: undefined });
});
