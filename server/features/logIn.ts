/*
 * Opens, renews and ends sessions. A log-in finds its account by password or by a provider's ID
 * token, then stores a session that holds the refresh token; the access token is a signed JWT that
 * the session does not keep. Renewal looks for the session by its refresh token, so a log-out,
 * which deletes the session, ends renewal too. Access tokens are signed and checked with one
 * secret for the whole module.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import { jwtVerify, SignJWT } from 'jose';
import { userOfTokens } from './openId';
import { refuse, text, type Feature } from '../routing';
import { setPresence } from '../presence';
import { withVideoToken } from './video';
import type { Session, World } from '../world';

/**
 * Replacing the secret makes the signatures of all earlier access tokens fail, while refresh
 * tokens, which are looked up in the sessions, go on working.
 */
let secret = randomBytes(32);
/** As if their hour were over. */
export const endAccessTokens = () => void (secret = randomBytes(32));

const accessToken = (user: string) => new SignJWT({ sub: user }).setProtectedHeader({ alg: 'HS256' }).setExpirationTime('1h').sign(secret);

/** Whose access token a request shows ("Bearer …"); nobody's when it is not valid. */
export const userOfToken = (authorization: string) =>
  jwtVerify(authorization.replace(/^Bearer /, ''), secret).then(
    ({ payload }) => payload.sub,
    () => undefined,
  );

const check = (world: World, fields: URLSearchParams) => {
  const username = fields.get('username') ?? '';
  // An unknown name gives undefined and a missing password field gives null, so the strict
  // comparison refuses even when both are absent. The code relies on refuse not returning:
  // otherwise the name would come back unchecked.
  if (world.accounts.get(username)?.password !== fields.get('password')) refuse('Incorrect username or password');
  return username;
};

export const logIn: Feature = {
  open: {
    'GET /user/pre_login': ({ world }) => world.preLogin,

    'POST /user/login': async ({ world, fields, response }) => {
      const username = fields.has('idToken')
        ? await userOfTokens(world, text(fields, 'idToken'), fields.get('accessToken') ?? '')
        : check(world, fields);
      // A provider can vouch for a name that has no account here, so the lookup is needed after
      // either way in.
      const account = world.accounts.get(username) ?? refuse('Incorrect username or password');
      if (account.refusal) refuse(account.refusal);
      const session: Session = {
        id: randomUUID(),
        user: `${username}@${world.domain}`,
        resource: fields.get('resource') || `hh.${randomUUID()}`,
        xmppToken: randomUUID(),
        refreshToken: randomUUID(),
        videoToken: randomUUID(),
        subscriptions: {},
        subscribedUntil: 0,
      };
      const token = await accessToken(username);
      // Read before the next line clears the flag, or no log-in would ever be reported as the
      // first.
      const isFirst = !!account.firstLogIn;
      account.firstLogIn = false;
      world.sessions.set(session.id, session);
      response.cookie('session', session.id, { httpOnly: true, secure: true, sameSite: 'lax' });
      return {
        username,
        is_first_login: isFirst,
        access_token: token,
        refresh_token: session.refreshToken,
        'xmpp-token': session.xmppToken,
        settings: {
          domain: world.domain,
          allow_password_memory: true,
          upload_proxy_entrypoint: world.uploadProxy,
          capabilities: { ...world.capabilities, ...account.capabilities },
        },
      };
    },

    'POST /user/refresh_access_token': async ({ world, fields }) => {
      const token = text(fields, 'refresh_token');
      const session =
        [...world.sessions.values()].find(({ refreshToken }) => refreshToken === token) ?? refuse('This refresh token is not valid');
      // The session keeps name@domain, but the token's subject is the bare name, as at log-in. The
      // refresh token itself stays the same.
      return { access_token: await accessToken(session.user.split('@')[0]) };
    },

    // The answer is the same for a name that nobody has: it must not tell which accounts exist.
    'POST /user/password_reset': ({ fields }) => void text(fields, 'username_or_email'),

    'GET /sysadmin/password_reset_is_allowed': ({ world }) => ({ password_reset_is_allowed: world.preLogin.allow_password_reset }),
    'GET /sysadmin/password_memory_is_allowed': () => ({ password_memory_is_allowed: true }),
  },

  routes: {
    'POST /user/logout': ({ world, session }) => {
      world.sessions.delete(session.id);
      session.socket?.close();
      return 'Goodbye.\n';
    },

    'GET /settings': ({ world, session }) => ({
      ...world.settings,
      external_integrations: withVideoToken(world.settings.external_integrations, session),
      domain: world.domain,
      capabilities: world.capabilities,
    }),

    'POST /api/session/presence': ({ world, session, user, fields }) => {
      const presence = text(fields, 'presence');
      if (!['online', 'unavailable', 'offline'].includes(presence)) refuse('There is no such presence');
      setPresence(world, `${user}/${fields.get('resource') || session.resource}`, presence);
    },
  },
};
