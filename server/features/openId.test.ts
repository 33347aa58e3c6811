/*
 * Walks through the whole single sign-on against a running server: a code is fetched with a PKCE
 * challenge, exchanged for tokens, renewed and used to log in. Each step needs what the one before
 * returned, so their order is fixed. One server serves the file, started before the tests and
 * stopped after them.
 */
import { createHash, randomBytes } from 'node:crypto';
import { browser } from '../../scripts/testing/provider';
import { startServer, type TestServer } from '../../scripts/testing/server';

let server: TestServer;
beforeAll(async () => void (server = await startServer()));
afterAll(() => server?.stop());

const json = async (response: Response) => response.json();
const post = (url: string, fields: Record<string, string>) =>
  fetch(url, { method: 'POST', body: new URLSearchParams(fields), redirect: 'manual' });

/**
 * Takes issuer and client from the server's own pre-login answer, as an app would, and lets the
 * simulated browser sign in as the given person. What it returns is, apart from the endpoint, the
 * body of the token request.
 */
const authorize = async (challenge: string, name: string) => {
  const [{ openid_issuer, clients }] = (await json(await fetch(`${server.url}/user/pre_login`))).openid_integrations;
  const provider = await json(await fetch(`${openid_issuer}/.well-known/openid-configuration`));
  const [{ id, redirectUri, scopes }] = clients;
  const query = {
    client_id: id,
    redirect_uri: redirectUri,
    scope: scopes,
    response_type: 'code',
    code_challenge: challenge,
    code_challenge_method: 'S256',
  };
  browser.person = name;
  const { url } = await browser.openAuthSessionAsync(`${provider.authorization_endpoint}?${new URLSearchParams(query)}`, redirectUri);
  expect(url).toContain(redirectUri);
  return { endpoint: provider.token_endpoint, client_id: id, redirect_uri: redirectUri, code: new URL(url!).searchParams.get('code')! };
};

test('the single sign-on leads into the account, and its tokens can be renewed', async () => {
  const code_verifier = randomBytes(32).toString('base64url');
  const { endpoint, ...grant } = await authorize(createHash('sha256').update(code_verifier).digest('base64url'), 'grace');

  // The code is tried with a foreign verifier first. The exchange below then uses the same code,
  // so it also shows that the failed try has not used it up.
  const refused = await post(endpoint, {
    grant_type: 'authorization_code',
    ...grant,
    code_verifier: randomBytes(32).toString('base64url'),
  });
  expect(await json(refused)).toMatchObject({ error: 'invalid_grant' });
  const tokens = await json(await post(endpoint, { grant_type: 'authorization_code', ...grant, code_verifier }));
  const renewed = await json(
    await post(endpoint, { grant_type: 'refresh_token', client_id: grant.client_id, refresh_token: tokens.refresh_token }),
  );

  const logIn = async (idToken: string, accessToken: string) => json(await post(`${server.url}/user/login`, { idToken, accessToken }));
  expect(await logIn(renewed.id_token, renewed.access_token)).toMatchObject({ success: true, username: 'grace' });
  // The added letter spoils the signature. The next case has a good ID token, so it gets as far as
  // the access token.
  expect(await logIn(`${tokens.id_token}x`, tokens.access_token)).toEqual({ success: false, reason: 'ID token validation error' });
  expect(await logIn(tokens.id_token, 'stale')).toEqual({ success: false, reason: 'Userinfo request failed: 401' });
});
