/*
 * Serves map tiles as PNG to requests with a session, drawing a tile on the first request for its
 * path and answering later ones from memory.
 */
import { requireSession, type Feature } from '../routing';
import { drawTile, TILE_LAYERS } from '../tiles';

const LAST_LEVEL = 19;

/**
 * Holds promises, not finished images, so two requests that arrive together share one drawing.
 */
const drawn = new Map<string, Promise<Buffer>>();

/** The sample town as a map, drawn when somebody looks at it. */
export const tiles: Feature = {
  mount: (app, world) => {
    app.get('/tiles/:layer/:z/:x/:y.png', requireSession(world), async (request, response, next) => {
      const layer = String(request.params.layer);
      const [z, x, y] = [request.params.z, request.params.x, request.params.y].map(Number);
      // Level z is 2 ** z tiles wide and high: at z = 2, x and y run from 0 to 3.
      const isTile = [z, x, y].every((number) => Number.isInteger(number) && number >= 0) && z <= LAST_LEVEL && Math.max(x, y) < 2 ** z;
      if (!TILE_LAYERS.includes(layer) || !isTile) return next();
      const tile = drawn.get(request.path) ?? drawTile(layer, z, x, y);
      drawn.set(request.path, tile);
      response
        .type('png')
        .set('Cache-Control', 'private, max-age=86400')
        .send(await tile);
    });
  },
};
