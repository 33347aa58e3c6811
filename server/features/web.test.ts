import express from 'express';
import { createServer, get, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { World } from '../world';
import { scripts } from './web';

/**
 * Port 0 lets the system pick a free one.
 */
const listen = (server: Server) =>
  new Promise<number>((resolve) => server.listen(0, 'localhost', () => resolve((server.address() as AddressInfo).port)));

test('the bundler hears of every origin but the own one, so that it can refuse the pages of others', async () => {
  const bundler = createServer(({ headers }, response) => response.end(headers.origin));
  const app = express();
  scripts(await listen(bundler)).mount!(app, {} as World);
  const server = createServer(app);
  const host = `localhost:${await listen(server)}`;
  // An empty body brings no 'data' event, so 'end' resolves with ''. Otherwise 'data' resolves
  // first and the later call has no effect.
  const heard = (origin: string) =>
    new Promise((resolve) =>
      get(`http://${host}/save`, { headers: { origin } }, (answer) =>
        answer
          .setEncoding('utf8')
          .on('end', () => resolve(''))
          .on('data', resolve),
      ),
    );
  expect(await heard(`https://${host}`)).toBe('');
  expect(await heard('https://elsewhere.example')).toBe('https://elsewhere.example');
  [bundler, server].forEach((one) => one.close());
});
