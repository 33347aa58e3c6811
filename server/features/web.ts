import express, { type Request, type Response } from 'express';
import { existsSync } from 'node:fs';
import { request as ask, type IncomingMessage } from 'node:http';
import { join } from 'node:path';
import type { Duplex } from 'node:stream';
import type { Feature } from '../routing';

const BUNDLE = join(__dirname, '..', '..', 'dist', 'web');

/** Pages that a link may name: the app reads the address itself once it has started. */
const PAGES = ['/', '/app', '/app/*rest', '/json/*rest', '/query/*rest'];

// The bundler answers only its own origin, which is this server's for a browser. It has to hear of every other one, to refuse it.
const toBundler = ({ method, headers: { origin, ...headers } }: IncomingMessage, port: number, path?: string) => {
  const foreign = origin !== undefined && origin !== `https://${headers.host}` && { origin };
  return ask({ port, host: 'localhost', method, path, headers: { ...headers, ...foreign, host: `localhost:${port}` } });
};

const forward = (request: Request, response: Response, port: number, path = request.originalUrl) => {
  const upstream = toBundler(request, port, path);
  upstream.on('response', (answer) => {
    response.writeHead(answer.statusCode!, answer.headers);
    answer.pipe(response);
  });
  upstream.on('error', () => {
    if (response.headersSent) response.destroy();
    else response.status(502).type('text/plain').send(`The bundler on port ${port} does not answer.\n`);
  });
  request.pipe(upstream);
};

/** The sockets over which the bundler tells a page of changes. */
export const forwardSocket = (request: IncomingMessage, socket: Duplex, port: number) => {
  const upstream = toBundler(request, port, request.url);
  const end = () => socket.destroy();
  upstream.on('upgrade', (answer, bundler, head) => {
    const lines = Object.entries(answer.headers).map(([name, value]) => `${name}: ${value}\r\n`);
    socket.write(`HTTP/1.1 101 Switching Protocols\r\n${lines.join('')}\r\n`);
    socket.write(head);
    bundler.on('error', end).on('close', end).pipe(socket);
    socket
      .on('error', () => bundler.destroy())
      .on('close', () => bundler.destroy())
      .pipe(bundler);
  });
  upstream.on('response', end).on('error', end);
  upstream.end();
};

const sendPage = (response: Response) => {
  const page = join(BUNDLE, 'index.html');
  // Each build gives the scripts new names, so the page that names them must not be kept.
  if (existsSync(page)) response.set('Cache-Control', 'no-cache').sendFile(page);
  else response.status(503).type('text/plain').send('The app has not been built yet: run "npm run build".\n');
};

/**
 * The app, from the same origin as everything else: one certificate, first-party cookies, no cross-origin rules.
 * It comes from the last build, or from a bundler at work.
 */
export const pages = (bundler?: number): Feature => ({
  mount: (app) => {
    app.get('/version.txt', (_request, response) => {
      response.type('text/plain').send('quelm 1.0.0\n');
    });
    app.get('/about', (_request, response) => {
      response.send('<!doctype html><html lang="en"><title>Quelmira</title><h1>Quelmira</h1><p>The development server.</p></html>');
    });
    // Under names that stay, so a browser asks each time whether there is a newer one. No bundler knows them.
    app.use('/pages', express.static(join(BUNDLE, 'pages'), { index: false }));
    app.get(PAGES, (request, response, next) => {
      if (!request.accepts().includes('text/html')) next();
      else if (bundler) forward(request, response, bundler, '/');
      else sendPage(response);
    });
  },
});

/** Has to stand last, because a bundler knows best which paths are its own. */
export const scripts = (bundler?: number): Feature => ({
  mount: (app) => {
    if (bundler) {
      app.use((request, response) => forward(request, response, bundler));
      return;
    }
    // Their names change with their content, so a page needs no second look at them, not even on a bad connection.
    for (const folder of ['_expo', 'assets']) {
      app.use(`/${folder}`, express.static(join(BUNDLE, folder), { index: false, immutable: true, maxAge: '1y' }));
    }
    app.use(express.static(BUNDLE, { index: false }));
  },
});
