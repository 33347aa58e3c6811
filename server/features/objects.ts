import express from 'express';
import { join } from 'node:path';
import { mayTouch } from '../roles';
import { requireSession, type Feature } from '../routing';

const FILES = join(__dirname, '..', 'files');

export const objects: Feature = {
  mount: (app, world) => {
    app.use('/api/objects/dl', requireSession(world), express.static(FILES, { index: false }));
    // The harbour camera stands outside, for everybody to look through.
    app.get('/camera', (_request, response) => response.sendFile(join(FILES, 'f', 'quay.png')));
  },
  routes: {
    'GET /api/objects/get_info': ({ world, user, fields }) => ({
      result: fields.getAll('object_jid').flatMap((jid) => {
        const object = world.objects.get(jid);
        return object && mayTouch(world, user, object, 'view_object') ? [object] : [];
      }),
    }),
  },
};
