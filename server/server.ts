import express, { type NextFunction, type Request, type Response } from 'express';
import { createServer } from 'node:https';
import type { AddressInfo } from 'node:net';
import { WebSocketServer } from 'ws';
import { certificate } from './certificate';
import { chat } from './features/chat';
import { controls } from './features/controls';
import { items } from './features/items';
import { logIn } from './features/logIn';
import { openId } from './features/openId';
import { subscriptions } from './features/subscriptions';
import { xmpp } from './features/xmpp';
import { register, type Feature } from './routing';
import { createSampleWorld } from './sample';
import { web } from './features/web';

/** Each feature's routes live in a file of their own and are named here. */
const FEATURES: Feature[] = [logIn, openId, xmpp, items, subscriptions, chat, web];

export interface ServerOptions {
  /** 0 takes a free one. */
  port?: number;
  /** Opens the controls with which tests cut connections, spoil answers and play colleagues. */
  withControls?: boolean;
}

export const startServer = async ({ port = 0, withControls = false }: ServerOptions = {}) => {
  const server = createServer(await certificate());
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    // Only this machine: the sample accounts are no secret.
    server.listen(port, '127.0.0.1', resolve);
  });
  const address = `localhost:${(server.address() as AddressInfo).port}`;
  const world = createSampleWorld(address);
  const features = withControls ? [controls, ...FEATURES] : FEATURES;

  const app = express();
  app.disable('x-powered-by');
  features.forEach((feature) => register(app, world, feature));
  app.use((request, response) => {
    response.status(404).json({ success: false, reason: `Unknown path ${request.path}` });
  });
  // Express knows an error handler by its four parameters. What comes here is a body that cannot be read.
  app.use((error: Error & { status?: number }, _request: Request, response: Response, _next: NextFunction) => {
    response.status(error.status ?? 500).json({ success: false, reason: error.message });
  });
  server.on('request', app);

  const accepting = new WebSocketServer({ noServer: true, handleProtocols: () => false });
  const sockets = Object.assign({}, ...features.map((feature) => feature.sockets)) as NonNullable<Feature['sockets']>;
  server.on('upgrade', (request, socket, head) => {
    const converse = sockets[request.url?.split('?')[0] ?? ''];
    if (converse && !world.isUnreachable) accepting.handleUpgrade(request, socket, head, (opened) => converse(world, opened));
    else socket.destroy();
  });

  return {
    address,
    url: `https://${address}`,
    stop: () =>
      new Promise<void>((resolve) => {
        server.close(() => resolve());
        accepting.clients.forEach((client) => client.terminate());
        server.closeAllConnections();
      }),
  };
};
