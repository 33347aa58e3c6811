import { generateKeyPairSync, randomUUID } from 'node:crypto';
import { join } from 'node:path';
import { jwtVerify } from 'jose';
import { Provider } from 'oidc-provider';
// @ts-expect-error The package has no types for it.
import MemoryAdapter from 'oidc-provider/lib/adapters/memory_adapter.js';
import { readText, refuse, type Feature } from '../routing';
import type { World } from '../world';

interface Client {
  id: string;
  redirectUri: string;
}
const DAY = 24 * 60 * 60;

const keys = generateKeyPairSync('ec', { namedCurve: 'P-256' });
const providers = new WeakMap<World, Provider>();

const integrationsOf = (world: World) => world.preLogin.openid_integrations as { openid_issuer: string; clients: Client[] }[];

const createProvider = (world: World) => {
  const [{ openid_issuer, clients }] = integrationsOf(world);
  return new Provider(openid_issuer, {
    // The provider's default store: unless it is named here, each start prints a warning.
    adapter: (model: string) => new MemoryAdapter(model),
    clients: clients.map(({ id, redirectUri }) => ({
      client_id: id,
      redirect_uris: [redirectUri],
      grant_types: ['authorization_code', 'refresh_token'],
      response_types: ['code'],
      token_endpoint_auth_method: 'none',
      id_token_signed_response_alg: 'ES256',
    })),
    jwks: { keys: [{ ...keys.privateKey.export({ format: 'jwk' }), alg: 'ES256', use: 'sig' }] },
    cookies: { keys: [randomUUID()] },
    // Browsers name the origin of each exchange, also when it is the provider's own.
    clientBasedCORS: (_context, origin, { redirectUris = [] }) => redirectUris.some((uri) => new URL(uri).origin === origin),
    features: { devInteractions: { enabled: false } },
    ttl: {
      AccessToken: () => world.tokenTimes.AccessToken,
      AuthorizationCode: 60,
      Grant: DAY,
      IdToken: () => world.tokenTimes.IdToken,
      Interaction: DAY,
      RefreshToken: () => world.tokenTimes.RefreshToken,
      // Who has signed in in a browser is known there, until somebody asks for another log-in.
      Session: DAY,
    },
    expiresWithSession: async () => false,
    findAccount: (_context, accountId) => ({ accountId, claims: () => ({ sub: accountId, name: accountId }) }),
    // The app never asks for a consent page, without which a provider gives no refresh token by itself.
    issueRefreshToken: async () => true,
    loadExistingGrant: async ({ oidc }) => {
      const grant = new oidc.provider.Grant({ clientId: oidc.client!.clientId, accountId: oidc.session!.accountId });
      grant.addOIDCScope('openid profile offline_access');
      await grant.save();
      return grant;
    },
    interactions: { url: (_context, { uid }) => `/oidc/people/${uid}` },
  });
};

const page = (names: string[]) => `<!doctype html>
<html lang="en">
  <meta charset="utf-8" />
  <meta name="viewport" content="width=device-width, initial-scale=1" />
  <title>Demo ID</title>
  <style>body { font: 18px sans-serif; max-width: 20em; margin: 3em auto } button { font: inherit; display: block; width: 100%; margin: 0.5em 0; padding: 0.7em }</style>
  <h1>Demo ID</h1>
  <p>Who are you?</p>
  <form method="post">${names.map((name) => `<button name="name" value="${name}">${name}</button>`).join('')}</form>
</html>`;

/** A real provider for the single sign-on, at which one click says who one is. */
export const openId: Feature = {
  mount: (app, world) => {
    const provider = createProvider(world);
    providers.set(world, provider);
    app.get('/oidc/logo.svg', (_request, response) => response.sendFile(join(__dirname, '..', 'files', 'demo-id.svg')));
    app.get('/oidc/people/:uid', (_request, response) => void response.send(page([...world.accounts.keys()])));
    app.post('/oidc/people/:uid', readText, (request, response) => {
      const accountId = new URLSearchParams(String(request.body)).get('name') ?? '';
      return provider.interactionFinished(request, response, { login: { accountId } });
    });
    app.use('/oidc', provider.callback());
  },
};

/** The name of the account to which a provider's tokens belong. The two refusals make a client renew its tokens. */
export const userOfTokens = async (world: World, idToken: string, accessToken: string) => {
  const [{ openid_issuer: issuer, clients }] = integrationsOf(world);
  const { payload } = await jwtVerify(idToken, keys.publicKey, { issuer, audience: clients.map(({ id }) => id) }).catch(() =>
    refuse('ID token validation error'),
  );
  const access = await providers.get(world)!.AccessToken.find(accessToken);
  return access?.accountId === payload.sub ? payload.sub! : refuse('Userinfo request failed: 401');
};
