import { lookup } from 'node:dns/promises';
import { refuse, text, type Feature } from '../routing';

/** Tells the app where a short link leads, and a browser the address of a host, which no page can look up. */
export const links: Feature = {
  open: {
    'GET /query/:id': ({ world, request }) => {
      const id = String(request.params.id);
      const { kind, jid } = Object.hasOwn(world.links, id) ? world.links[id] : refuse('This link leads nowhere');
      return { type: 'entity', payload: { host: world.address, kind, jid } };
    },

    'GET /dev/resolve': async ({ fields }) => {
      try {
        return await lookup(text(fields, 'host'));
      } catch (error) {
        if ((error as NodeJS.ErrnoException).code === 'ENOTFOUND') return { address: '' };
        throw error;
      }
    },
  },
};
