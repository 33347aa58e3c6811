import { runAt } from '../core/runAt';
import { createListeners } from '../platform/subscription';
import { getExpiration } from './jwt';
import { AuthApi } from './sessionApi';

export const TokenState = { Valid: 0, Expired: 1, Refreshing: 2, Error: 3 } as const;

const expirationOf = (token: string) => {
  const expiration = getExpiration(token);
  if (expiration === undefined) throw new Error('This token does not tell when it ends');
  return expiration;
};

/** Asks the server for a new access token `timeGuard` ms before the present one ends. A failure ends it. */
export class TokenRefresher {
  state: (typeof TokenState)[keyof typeof TokenState];
  private readonly renewals = createListeners<{ type: 'renewed'; token: string }>();
  private cancel = () => {};
  private ended = false;

  constructor(
    token: string,
    private readonly refreshToken: string,
    private readonly timeGuard: number,
  ) {
    const moment = expirationOf(token) - timeGuard;
    this.state = moment > Date.now() ? TokenState.Valid : TokenState.Expired;
    if (this.state === TokenState.Expired) void this.refresh();
    else this.schedule(moment);
  }

  addListener(_kind: 'renewed', callback: (event: { type: 'renewed'; token: string }) => void) {
    return this.renewals.add(callback);
  }

  /** A refresh that is under way then changes nothing any more. */
  terminate() {
    this.ended = true;
    this.cancel();
  }

  private schedule(moment: number) {
    this.cancel = runAt(moment, () => void this.refresh());
  }

  private async refresh() {
    this.state = TokenState.Refreshing;
    try {
      const token = await AuthApi.refreshToken(this.refreshToken);
      if (this.ended) return;
      // On a phone whose clock is ahead every new token seems to have ended.
      const moment = Math.max(expirationOf(token) - this.timeGuard, Date.now() + this.timeGuard);
      this.state = TokenState.Valid;
      this.schedule(moment);
      this.renewals.emit({ type: 'renewed', token });
    } catch {
      // The request has left its trace; the owner sees the state.
      this.state = TokenState.Error;
    }
  }
}
