import { runAt } from '../core/runAt';
import type { OIDCState } from '../data/storedSettings';
import { OpenIdClient, type OpenIdConfig } from '../platform/openid';
import { getTimeUntilExpiration } from './jwt';
import { OIDCError } from './loginErrors';

/** Tokens are renewed this long before they end. */
const MARGIN = 60_000;

/** What a provider says when only its own page can help, by its code. */
const SIGN_IN_AGAIN = {
  invalid_grant: 'Reauthentication failed, session expired, please sign in again.',
  interaction_required: 'Reauthentication failed, user interaction required, please sign in again.',
};

const refreshes = new Map<string, Promise<OIDCState>>();

/** Signs in at an OpenID Connect provider and renews its tokens. */
export const OIDCAuthService = {
  signIn: async ({ config, providerId }: { config: OpenIdConfig; providerId: string }): Promise<OIDCState> => ({
    type: 'oidc',
    providerId,
    config,
    tokenResponse: await OpenIdClient.authorize(config),
  }),

  /** A provider may take a refresh token only once, so whoever asks meanwhile gets the same answer. */
  refreshTokens: (state: OIDCState): Promise<OIDCState> => {
    const { config, tokenResponse } = state;
    const token = tokenResponse.refreshToken ?? '';
    const running = refreshes.get(token);
    if (running) return running;
    const refresh = OpenIdClient.refresh(config, token)
      .then((reply) => ({ ...state, tokenResponse: { ...tokenResponse, ...reply } }))
      .finally(() => refreshes.delete(token));
    refreshes.set(token, refresh);
    return refresh;
  },

  reauthenticate: async (state: OIDCState): Promise<OIDCState> => {
    try {
      return await OIDCAuthService.refreshTokens(state);
    } catch (error) {
      const code = (error as { code?: string }).code;
      if (code === 'invalid_grant' || code === 'interaction_required') throw new OIDCError(code, SIGN_IN_AGAIN[code]);
      throw error;
    }
  },

  /**
   * Runs `refresh` shortly before the first of the tokens ends, and gives what cancels it.
   * Those that are about to end, or do not tell when, are renewed once the server refuses them.
   */
  scheduleTokenRefresh: ({ tokenResponse }: OIDCState, refresh: () => void) => {
    const accessTokenLeft = Date.parse(tokenResponse.accessTokenExpirationDate ?? '') - Date.now();
    const delay = Math.min(getTimeUntilExpiration(tokenResponse.idToken), accessTokenLeft) - MARGIN;
    return delay > 0 ? runAt(Date.now() + delay, refresh) : () => {};
  },
};
