import { fork } from 'node:child_process';
import { join } from 'node:path';
import { WebSocket } from 'ws';
import { CERTIFICATE_FILE } from '../../server/certificate';

const ROOT = join(__dirname, '../..');
const FORM = 'application/x-www-form-urlencoded';

/**
 * Starts the development server on a free port, with a fresh sample world and with its controls:
 * `control('spoil', { path: '/settings', status: 500 })`, `control('write', { user: 'bob', set: 'g1@group.localhost', text: 'Hello' })`.
 * server/features/controls.ts lists them all.
 */
export const startServer = async (...options: string[]) => {
  // Node reads the variable only when it starts.
  if (process.env.NODE_EXTRA_CA_CERTS !== CERTIFICATE_FILE)
    throw new Error('Run the tests with "npm test", or after "export NODE_EXTRA_CA_CERTS=$(npx tsx server/certificate.ts)"');
  const child = fork(join(ROOT, 'server/start.ts'), ['--port', '0', '--controls', ...options], {
    cwd: ROOT,
    execArgv: ['--import', 'tsx'],
    stdio: ['ignore', 'ignore', 'inherit', 'ipc'],
  });
  const url = await new Promise<string>((resolve, reject) => {
    child.once('message', (message) => resolve(String(message)));
    child.once('exit', (code) => reject(new Error(`The server ended with code ${code}`)));
  });

  return {
    url,
    /** As the app wants it: host and port. */
    address: new URL(url).host,
    control: async (action: string, wish: object = {}) => {
      const response = await fetch(`${url}/dev/${action}`, { method: 'POST', credentials: 'omit', body: JSON.stringify(wish) });
      const reply = await response.json();
      if (!response.ok) throw new Error(`${action}: ${reply.reason}`);
      return reply;
    },
    signIn: (username: string, password = 'password', resource = `hh.test-${username}`) => signIn(url, username, password, resource),
    stop: () =>
      new Promise<void>((resolve) => {
        if (child.exitCode !== null || child.signalCode !== null) return resolve();
        child.once('exit', () => resolve());
        child.kill();
      }),
  };
};

export type TestServer = Awaited<ReturnType<typeof startServer>>;
export type Colleague = Awaited<ReturnType<typeof signIn>>;

/** Another person on another device, who speaks the server's own language and shares no code with the app. */
const signIn = async (url: string, username: string, password: string, resource: string) => {
  let cookie = '';
  let socket: WebSocket | undefined;
  const frames: string[] = [];
  let noticed = () => {};

  const request = async (path: string, init: RequestInit = {}) => {
    const response = await fetch(url + path, { ...init, credentials: 'omit', headers: { 'Content-Type': FORM, cookie } });
    cookie = response.headers.getSetCookie()[0]?.split(';')[0] ?? cookie;
    const text = await response.text();
    const isJson = response.headers.get('content-type')?.includes('json');
    return { status: response.status, reply: isJson ? JSON.parse(text) : text };
  };
  /** Records go as a form, texts as they are. */
  const post = (path: string, fields: Record<string, string> | string = '') =>
    request(path, { method: 'POST', body: typeof fields === 'string' ? fields : new URLSearchParams(fields).toString() });

  const { status, reply } = await post('/user/login', { username, password, resource });
  if (status !== 200) throw new Error(reply.reason);

  /** The oldest frame not yet taken that holds all these texts; waits for one. */
  const frame = async (...texts: string[]): Promise<string> => {
    for (;;) {
      const index = frames.findIndex((one) => texts.every((text) => one.includes(text)));
      if (index >= 0) return frames.splice(index, 1)[0];
      await new Promise<void>((resolve) => (noticed = resolve));
    }
  };
  const send = (text: string) => socket!.send(text);

  return {
    jid: `${username}@${reply.settings.domain}`,
    resource,
    logIn: reply,
    get: (path: string) => request(path),
    cookie: () => cookie,
    post,
    frame,
    send,
    /** Comes online, so that pushes arrive. */
    connect: async () => {
      socket = new WebSocket(`${url.replace('https', 'wss')}/xmpp-websocket`);
      socket.on('message', (data) => {
        frames.push(String(data));
        noticed();
      });
      await new Promise((resolve, reject) => socket!.once('open', resolve).once('error', reject));
      const open = '<open xmlns="urn:ietf:params:xml:ns:xmpp-framing" to="localhost" version="1.0" />';
      send(open);
      await frame('PLAIN');
      const credentials = Buffer.from(`\0${username}\0${reply['xmpp-token']}`).toString('base64');
      send(`<auth xmlns="urn:ietf:params:xml:ns:xmpp-sasl" mechanism="PLAIN">${credentials}</auth>`);
      await frame('<success');
      send(open);
      await frame('<bind');
      send(`<iq type="set" id="1"><bind xmlns="urn:ietf:params:xml:ns:xmpp-bind"><resource>${resource}</resource></bind></iq>`);
      await frame('id="1"');
      send('<iq to="localhost" type="set" id="2"><session xmlns="urn:ietf:params:xml:ns:xmpp-session"/></iq>');
      await frame('id="2"');
      send('<presence/>');
    },
    disconnect: () => socket?.close(),
  };
};
