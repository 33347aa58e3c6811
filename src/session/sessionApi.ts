/*
 * Asks the server what it offers before a log-in, signs in and out, renews a token and handles
 * password requests. Formatting functions turn the replies about signing in into the app's own
 * shapes, while the password calls hand theirs on as they came. A refused or failed log-in request
 * becomes a `LoginException`; a log-out swallows the failure of its request, because signing out
 * must not depend on it.
 */
import { AppConfig } from '../core/config';
import { CAPABILITIES } from '../data/account/capabilities';
import { deepMerge } from '../data/account/capabilitiesService';
import { ApiEndpoints } from '../net/endpoints';
import { fetchAccepted, fetchApi, fetchWrapper, get, post } from '../net/request';
import { buildEndpoint } from '../net/servers';
import { bundleId, deviceModel } from '../platform/device';
import { LoginException } from './loginErrors';

export type OpenIDClient = {
  name: string;
  /** The client id at the provider. */
  id: string;
  /** A pattern that decides on which app and server this client is offered. */
  display: string;
  secret?: string;
  scopes: string[];
  redirectUrl: string;
  usePKCE: boolean;
};
export type OpenIDProvider = { id: string; name: string; issuer: string; icon_url: string; clients: OpenIDClient[] };

/** How the current server wants to be signed in to. */
export type PreLoginInfo = {
  allowResetPassword: boolean;
  oidProviders: OpenIDProvider[];
  minVersion?: string;
  maxVersion?: string;
  futureVersion?: string;
  effectiveDate?: string;
  clientDownload?: Record<string, { external_link?: string; internal_link?: string } | undefined>;
  /**
   * Undefined when the server names no app, never an empty list, so a check for presence is
   * enough.
   */
  supportedAppIds?: string[];
};

/** Either a name and a password, or a provider's tokens. */
export type LoginPayload = { username?: string; password?: string; idToken?: string; accessToken?: string; providerId?: string };
/** The device as the server lists it. */
type DeviceFacts = { resource: string; appVersion: string; osVersion: string };

const LOGIN_TIMEOUT = 10_000;
/**
 * Goes out as a JSON string in the log-in form. What the reply holds under `capabilities` is
 * something else: `formatLoginResult` merges that with `CAPABILITIES`.
 */
const LOGIN_CAPABILITIES = { SiteResources: true, 'Incidents2.0': true };
export const NO_USABLE_REPLY = 'Network error occurred during login';

/**
 * Null, undefined and blank text give an empty list, since flatMap drops the empty array that
 * stands in for an empty piece. Split at commas, 'a,, b' gives 'a' and 'b'.
 */
const pieces = (text: string | null | undefined, separator: string) => (text ?? '').split(separator).flatMap((piece) => piece.trim() || []);

/**
 * A provider without clients gets an empty list, and an empty secret counts as none. PKCE is on
 * for a real `true` alone: the text 'true' would leave it off.
 */
const formatOpenIDProvider = ({ id, display_name: name, openid_issuer: issuer, icon_url, clients }: any): OpenIDProvider => ({
  id,
  name,
  issuer,
  icon_url,
  clients: (clients ?? []).map((client: any) => ({
    name: client.name,
    id: client.id,
    display: client.display,
    secret: client.secret || undefined,
    scopes: pieces(client.scopes, ' '),
    redirectUrl: client.redirectUri,
    usePKCE: client.pkce === true,
  })),
});

/**
 * Needs `settings` to be there, which `login` checks first. They are taken out of the reply, so
 * each field below comes from one or the other. A null upload address becomes undefined, as does
 * an empty user name.
 */
const formatLoginResult = ({ settings, ...reply }: any) => ({
  isFirstLogin: !!reply.is_first_login,
  capabilities: deepMerge(CAPABILITIES, settings.capabilities),
  tokens: { auth: reply.access_token as string, refresh: reply.refresh_token as string, xmpp: reply['xmpp-token'] as string },
  rememberPassword: !!settings.allow_password_memory,
  /** None for uploads to the server itself. */
  uploadEndpoint: (settings.upload_proxy_entrypoint ?? undefined) as string | undefined,
  xmppDomain: settings.domain as string,
  /** The account's name as the server spells it. */
  username: (reply.username || undefined) as string | undefined,
});

export type LoginResult = ReturnType<typeof formatLoginResult>;

export const AuthApi = {
  preLogin: async (): Promise<PreLoginInfo> => {
    const { body } = await fetchWrapper(buildEndpoint(ApiEndpoints.PRE_LOGIN), get({ credentials: 'omit' }));
    const supportedAppIds = pieces(body.appID, ',');
    return {
      allowResetPassword: body.allow_password_reset,
      oidProviders: (body.openid_integrations ?? []).map(formatOpenIDProvider),
      minVersion: body.minimum_required_mobile_version,
      maxVersion: body.maximum_required_mobile_version,
      futureVersion: body.future_required_mobile_version,
      effectiveDate: body.future_required_mobile_version_date,
      clientDownload: body.supported_clients,
      supportedAppIds: supportedAppIds.length ? supportedAppIds : undefined,
    };
  },

  /** Fails with a `LoginException` alone. `reconnection` tells the server that the app has been signed in already. */
  login: async (
    { username, password, idToken, accessToken, providerId }: LoginPayload,
    { resource, appVersion, osVersion }: DeviceFacts,
    reconnection = false,
    signal?: AbortSignal,
  ): Promise<LoginResult> => {
    const { client } = AppConfig;
    const form = {
      username,
      password,
      idToken,
      accessToken,
      integration_id: providerId,
      output: 'json',
      clienttype: client.type,
      clientname: client.name.android,
      clientapi: client.api,
      clientver: appVersion,
      clientvernum: client.versionNumber,
      resource,
      os: 'android',
      osver: osVersion,
      platform: deviceModel,
      capabilities: JSON.stringify(LOGIN_CAPABILITIES),
      appID: bundleId,
      version: client.version,
      reconnection,
    };
    // Whatever makes the request reject reaches the caller under one code, with the message of the
    // original error.
    const reply = await fetchApi(buildEndpoint(ApiEndpoints.LOG_IN), post(form, { signal }), 'json', LOGIN_TIMEOUT).catch((error) => {
      throw new LoginException('NETWORK_ERROR', error.message);
    });
    // A reply that is no success may carry the server's reason, so it is dealt with first. An
    // empty reply passes this line and is caught by the next, as is a success without settings,
    // which `formatLoginResult` could not read.
    if (reply && reply.success !== true) throw LoginException.fromHttpResponse(reply);
    if (!reply?.settings) throw new LoginException('NETWORK_ERROR', NO_USABLE_REPLY);
    return formatLoginResult(reply);
  },

  /** Signing out goes on whether the server hears of it or not. The next log-in waits for this, hence the short time. */
  logout: async (url = buildEndpoint(ApiEndpoints.LOG_OUT)) => {
    // Resolves even when the request fails, so whoever waits for it can go on. Without an address
    // from the caller, one is built at the moment of the call.
    await fetchApi(url, post(), 'text', LOGIN_TIMEOUT).catch(() => undefined);
  },

  /** Gives a new access token. */
  refreshToken: async (token: string): Promise<string> => {
    // A failure is passed on: `TokenRefresher` catches it, goes into its error state and plans no
    // further attempt.
    const options = post({ refresh_token: token }, { credentials: 'omit' });
    return (await fetchWrapper(buildEndpoint(ApiEndpoints.REFRESH_TOKEN), options)).body.access_token;
  },

  resetPasswordRequest: (nameOrEmail: string) =>
    fetchWrapper(buildEndpoint(ApiEndpoints.USER_RESET_PASSWORD), post({ username_or_email: nameOrEmail }, { credentials: 'omit' })),

  getResetPasswordStatus: () =>
    fetchAccepted<{ password_reset_is_allowed?: boolean }>(buildEndpoint(ApiEndpoints.GET_RESET_PASSWORD_STATUS), get()),

  getPasswordMemoryStatus: () => fetchWrapper(buildEndpoint(ApiEndpoints.GET_PASSWORD_MEMORY_STATUS), get({ credentials: 'omit' })),
};
