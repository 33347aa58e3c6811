import { runAt } from '../core/runAt';
import type { AuthState, OIDCState } from '../data/storedSettings';
import { i18n } from '../i18n';
import { OpenIdClient, type OpenIdConfig } from '../platform/openid';
import { getTimeUntilExpiration } from './jwt';
import { LoginException, needsFreshTokens, OIDCError } from './loginErrors';

/** Tokens are renewed this long before they end. */
const MARGIN = 60_000;

/** Signs in at an OpenID Connect provider and renews its tokens. */
export const OIDCAuthService = {
  signIn: async ({ config, providerId }: { config: OpenIdConfig; providerId: string }, asksAnew: boolean): Promise<OIDCState> => ({
    type: 'oidc',
    providerId,
    config,
    tokenResponse: await OpenIdClient.authorize(config, asksAnew),
  }),

  /** A provider takes a refresh token only once: nobody else may use it at the same time. */
  reauthenticate: async (state: OIDCState): Promise<OIDCState> => {
    const { config, tokenResponse } = state;
    try {
      return { ...state, tokenResponse: { ...tokenResponse, ...(await OpenIdClient.refresh(config, tokenResponse.refreshToken ?? '')) } };
    } catch (error) {
      const code = (error as { code?: string }).code;
      // Only the provider's own page can help.
      if (code === 'invalid_grant' || code === 'interaction_required') throw new OIDCError(code, i18n.t(`login:error:${code}`));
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

/** The provider no longer takes this app itself, so waiting does not help. */
const APP_REFUSED = ['invalid_client', 'unauthorized_client'];

/** Renews tokens that the server has refused. Where the provider refuses too, that is the end of the log-in; any other failure passes. */
export const renewRefused = async (saved: AuthState, refusal: unknown, renew: (saved: AuthState) => Promise<AuthState>) => {
  if (saved.type !== 'oidc' || !needsFreshTokens(refusal)) throw refusal;
  return renew(saved).catch((error) => {
    const isOver = error instanceof OIDCError || APP_REFUSED.includes(error.code);
    throw isOver ? refusal : new LoginException('NETWORK_ERROR', error.message);
  });
};
