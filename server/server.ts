import express from 'express';
import { createServer } from 'node:https';
import type { AddressInfo } from 'node:net';
import { certificate } from './certificate';
import { webRoutes } from './web';

/** Each feature's routes live in a file of their own and are named here. */
const features = [webRoutes];

export interface ServerOptions {
  /** 0 takes a free one. */
  port?: number;
}

export const startServer = async ({ port = 0 }: ServerOptions = {}) => {
  const app = express();
  app.disable('x-powered-by');
  features.forEach((routes) => routes(app));
  app.use((request, response) => {
    response.status(404).json({ success: false, reason: `Unknown path ${request.path}` });
  });

  const server = createServer(await certificate(), app);
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject);
    // Only this machine: the sample accounts are no secret.
    server.listen(port, '127.0.0.1', resolve);
  });
  const address = `localhost:${(server.address() as AddressInfo).port}`;

  return {
    address,
    url: `https://${address}`,
    stop: () =>
      new Promise<void>((resolve) => {
        server.close(() => resolve());
        server.closeAllConnections();
      }),
  };
};
