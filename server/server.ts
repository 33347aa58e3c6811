import compression from 'compression';
import express, { type NextFunction, type Request, type Response } from 'express';
import { createServer } from 'node:https';
import type { AddressInfo } from 'node:net';
import { WebSocketServer } from 'ws';
import { certificate } from './certificate';
import { playBob } from './colleague';
import { chat } from './features/chat';
import { controls } from './features/controls';
import { departments } from './features/departments';
import { exports } from './features/exports';
import { geocoder } from './features/geocoder';
import { gms } from './features/gms';
import { groups } from './features/groups';
import { integrations } from './features/integrations';
import { items } from './features/items';
import { lifecycle } from './features/lifecycle';
import { links } from './features/links';
import { logIn } from './features/logIn';
import { objects } from './features/objects';
import { openId } from './features/openId';
import { profiles } from './features/profiles';
import { reports } from './features/reports';
import { rosters } from './features/rosters';
import { subscriptions } from './features/subscriptions';
import { tasks } from './features/tasks';
import { teamLists } from './features/teamLists';
import { tiles } from './features/tiles';
import { uploads } from './features/uploads';
import { SIGNALLING_PATH, video } from './features/video';
import { vigilance } from './features/vigilance';
import { forwardSocket, pages, scripts } from './features/web';
import { whiteboards } from './features/whiteboards';
import { xmpp } from './features/xmpp';
import { enlarge } from './large';
import { register, type Feature } from './routing';
import { createSampleWorld } from './sample';
import { playTalk } from './talk';
import { inThePast } from './world';

/** Each feature's routes live in a file of their own and are named here. */
const FEATURES: Feature[] = [
  ...[logIn, openId, links, xmpp, subscriptions, items, chat, profiles, departments],
  ...[groups, rosters, teamLists, lifecycle, tasks, vigilance, integrations, whiteboards, tiles, geocoder],
  ...[video, objects, uploads, exports, reports, gms],
];

interface ServerOptions {
  /** 0 takes a free one. */
  port?: number;
  /** Opens the controls with which tests cut connections, spoil answers and play colleagues. */
  withControls?: boolean;
  /** Adds an organisation of 2,000 people with 300 groups. */
  isLarge?: boolean;
  /** The port of a bundler on this machine that gives the app instead of the last build. */
  bundler?: number;
}

export const startServer = async ({ port = 0, withControls = false, isLarge = false, bundler }: ServerOptions = {}) => {
  const server = createServer(await certificate());
  // A request that meets a connection just being closed for idleness fails, and a client does not repeat what it has sent.
  server.keepAliveTimeout = 10 * 60_000;
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    // Only this machine: the sample accounts are no secret.
    server.listen(port, '127.0.0.1', resolve);
  });
  const address = `localhost:${(server.address() as AddressInfo).port}`;
  const world = inThePast(() => createSampleWorld(address));
  if (isLarge) enlarge(world);
  // Where a test moves the colleagues, nobody else does.
  if (!withControls) [playBob, playTalk].forEach((play) => play(world));
  const features = [...(withControls ? [controls] : []), pages(bundler), ...FEATURES, scripts(bundler)];

  const app = express();
  app.disable('x-powered-by');
  // The app's script alone keeps a weak mobile connection busy for a quarter of a minute otherwise.
  app.use(compression());
  features.forEach((feature) => register(app, world, feature));
  app.use((request, response) => {
    response.status(404).json({ success: false, reason: `Unknown path ${request.path}` });
  });
  // Express knows an error handler by its four parameters. What comes here is a body that cannot be read.
  app.use((error: Error & { status?: number }, _request: Request, response: Response, _next: NextFunction) => {
    response.status(error.status ?? 500).json({ success: false, reason: error.message });
  });
  server.on('request', app);
  const attached = features.flatMap(({ attach }) => attach?.(server, world) ?? []);

  const accepting = new WebSocketServer({ noServer: true, handleProtocols: () => false });
  const sockets = Object.assign({}, ...features.map((feature) => feature.sockets)) as NonNullable<Feature['sockets']>;
  server.on('upgrade', (request, socket, head) => {
    const path = request.url?.split('?')[0] ?? '';
    const converse = sockets[path];
    if (path === SIGNALLING_PATH) return;
    if (world.isUnreachable) socket.destroy();
    else if (converse) accepting.handleUpgrade(request, socket, head, (opened) => converse(world, opened));
    else if (bundler) forwardSocket(request, socket, bundler);
    else socket.end('HTTP/1.1 404 Not Found\r\n\r\n');
  });

  return {
    address,
    url: `https://${address}`,
    accounts: [...world.accounts.keys()],
    stop: () =>
      new Promise<void>((resolve) => {
        server.close(() => resolve());
        accepting.clients.forEach((client) => client.terminate());
        attached.forEach((end) => end());
        server.closeAllConnections();
      }),
  };
};
