import express from 'express';
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import type { Feature } from '../routing';

const BUNDLE = join(__dirname, '..', '..', 'dist', 'web');

/** Pages that a link may name: the app reads the address itself once it has started. */
const PAGES = ['/', '/app', '/app/*rest', '/json/*rest', '/query/*rest'];

/** The web bundle, from the same origin as everything else: one certificate, first-party cookies, no cross-origin rules. */
export const web: Feature = {
  mount: (app) => {
    app.get('/version.txt', (_request, response) => {
      response.type('text/plain').send('quelm 1.0.0\n');
    });

    app.get(PAGES, (request, response, next) => {
      if (!request.accepts().includes('text/html')) return next();
      const page = join(BUNDLE, 'index.html');
      // Each build gives the scripts new names, so the page that names them must not be kept.
      if (existsSync(page)) response.set('Cache-Control', 'no-cache').sendFile(page);
      else response.status(503).type('text/plain').send('The app has not been built yet: run "npm run build".\n');
    });

    app.use(express.static(BUNDLE, { index: false }));
  },
};
