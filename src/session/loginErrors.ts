const CASES: [reason: RegExp, code: string, message?: string][] = [
  [/id token validation error/i, 'ID_TOKEN_VALIDATION_ERROR'],
  [/userinfo request failed: 401/i, 'AUTHENTICATION_EXPIRED', 'Authentication has expired. Please sign in again.'],
  [/incorrect.*password|password.*incorrect/is, 'INCORRECT_CREDENTIALS', 'Incorrect username or password.'],
  [/locked|account/i, 'ACCOUNT_LOCKED'],
  [/attempts|too many/i, 'TOO_MANY_ATTEMPTS'],
  [/network|connection/i, 'NETWORK_ERROR'],
  [/server|internal/i, 'SERVER_ERROR'],
  [/^/, 'UNKNOWN_ERROR'],
];

/** Why a log-in failed. Screens tell the cases apart by `code` and show `message` where they have no text of their own. */
export class LoginException extends Error {
  name = 'LoginException';

  constructor(
    readonly code: string,
    message: string,
    stack?: string,
  ) {
    super(message);
    // People unfold and copy it, so it holds only what its creator wants to tell.
    this.stack = stack;
  }

  /** From the server's refusal; the first case that fits its reason decides. */
  static fromHttpResponse(refusal: { reason?: string }) {
    const reason = refusal.reason || 'Unknown error occurred';
    const [, code, message = reason] = CASES.find(([pattern]) => pattern.test(reason))!;
    return new LoginException(code, message);
  }
}

/** The server no longer takes the provider's tokens; renewed ones may do. */
export const needsFreshTokens = (error: unknown) =>
  error instanceof LoginException && (error.code === 'ID_TOKEN_VALIDATION_ERROR' || error.code === 'AUTHENTICATION_EXPIRED');

/** The server no longer lets this user in with what is saved. */
export const isRefusedLogin = (error: unknown): error is LoginException =>
  error instanceof LoginException && ['INCORRECT_CREDENTIALS', 'ACCOUNT_LOCKED', 'TOO_MANY_ATTEMPTS'].includes(error.code);

/** The provider's session is over: signing in has to begin anew. */
export class OIDCError extends Error {
  name = 'OIDCError';

  constructor(
    readonly errorType: 'invalid_grant' | 'interaction_required',
    message: string,
  ) {
    super(message);
  }
}

/** Ends a log-in at a server that is too old. It has been shown already, so it is no error that a screen would show again. */
export class OutdatedServerFailure {
  readonly reason = 'oldBackend';

  constructor(
    readonly title: string,
    readonly resolution: string,
  ) {}
}
