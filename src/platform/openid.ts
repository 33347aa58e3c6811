import { CrashReporter } from './crash';
import { settle } from './settle';

export interface OpenIdConfig {
  issuer: string;
  clientId: string;
  clientSecret?: string;
  redirectUrl: string;
  scopes: string[];
  usePKCE: boolean;
}

/** What the provider did not send is left out, so that a refresh does not wipe what was there. */
export interface OpenIdTokens {
  idToken?: string;
  accessToken?: string;
  accessTokenExpirationDate?: string;
  refreshToken?: string;
}

const patienceMs = 30_000;

const library = () => import('expo-auth-session');

/** In a browser the provider leads back to this page in a window of its own; that window hands its address over and closes. */
const handOver = async () => {
  const address = location.href;
  const { maybeCompleteAuthSession } = await import('expo-web-browser');
  // The app has taken it away meanwhile.
  history.replaceState(history.state, '', address);
  maybeCompleteAuthSession();
  history.replaceState(history.state, '', '/');
};
if (/[?&]state=/.test(globalThis.location?.search ?? '')) handOver().catch(CrashReporter.report);

const failure = (code: string, message: string) => Object.assign(new Error(message), { code });

const discover = async (issuer: string) => {
  const { fetchDiscoveryAsync } = await library();
  const provider = await settle(fetchDiscoveryAsync(issuer.replace(/\/$/, '')), patienceMs);
  if (!provider.authorizationEndpoint || !provider.tokenEndpoint) throw failure('no_provider', `${issuer} does not sign anybody in`);
  return provider;
};

const PAGE = 'sign-on';

/** A browser opens windows only for a moment after a press, and on a slow network the provider answers later than that. */
const openPage = (): Window | null | undefined => globalThis.window?.open?.('', PAGE, 'popup,width=500,height=650');
let page: ReturnType<typeof openPage>;

const tokensOf = (reply: import('expo-auth-session').TokenResponse): OpenIdTokens => {
  const tokens: OpenIdTokens = {
    idToken: reply.idToken,
    accessToken: reply.accessToken,
    accessTokenExpirationDate: reply.expiresIn ? new Date((reply.issuedAt + Number(reply.expiresIn)) * 1000).toISOString() : undefined,
    refreshToken: reply.refreshToken,
  };
  return Object.fromEntries(Object.entries(tokens).filter(([, value]) => value !== undefined));
};

/** Signs in through a provider's own page. Failures carry the provider's `code`, such as "invalid_grant". */
export const OpenIdClient = {
  /** Fetches what the rest of this needs. */
  prepare: library,

  /** The provider may still know who has signed in last. With `asksAnew` it asks who it is all the same. */
  async authorize(config: OpenIdConfig, asksAnew = false): Promise<OpenIdTokens> {
    const { issuer, clientId, clientSecret, redirectUrl: redirectUri, scopes, usePKCE } = config;
    page = openPage();
    const provider = await discover(issuer).catch((error) => {
      page?.close();
      throw error;
    });
    const { AuthRequest, exchangeCodeAsync, Prompt } = await library();
    // The secret belongs into the exchange alone, never into an address.
    const request = new AuthRequest({ clientId, redirectUri, scopes, usePKCE, prompt: asksAnew ? Prompt.Login : undefined });
    // Who has closed the window meanwhile does not want it back.
    const answer = page?.closed ? undefined : await request.promptAsync(provider, { windowName: PAGE });
    if (answer?.type === 'error') throw answer.error ?? failure('error', 'The provider refused the sign-in');
    if (answer?.type !== 'success') throw failure('cancelled', 'The sign-in was cancelled');
    const extraParams = request.codeVerifier ? { code_verifier: request.codeVerifier } : undefined;
    const exchange = exchangeCodeAsync({ clientId, clientSecret, redirectUri, code: answer.params.code, extraParams }, provider);
    return tokensOf(await settle(exchange, patienceMs));
  },

  /** Brings the provider's page to the front, which may lie behind the app. Asked for by its name, it is not loaded anew. */
  showPage() {
    if (page && !page.closed) openPage()?.focus();
  },

  async refresh({ issuer, clientId, clientSecret }: OpenIdConfig, refreshToken: string): Promise<OpenIdTokens> {
    // Not every provider gives one; then only its page can help.
    if (!refreshToken) throw failure('invalid_grant', 'There is no refresh token');
    const provider = await discover(issuer);
    const { refreshAsync } = await library();
    const tokens = tokensOf(await settle(refreshAsync({ clientId, clientSecret, refreshToken }, provider), patienceMs));
    // One that is out of order may say so in a form that reads like an answer.
    if (!tokens.idToken && !tokens.accessToken) throw failure('no_tokens', 'The provider has renewed nothing');
    return tokens;
  },
};
