import { pauseAfter } from '../../src/core/numbers';
import type { MapLayer } from '../../src/data/drawings/pageContract';
import { inTurn, type Asker } from './turns';

/** There is no such tile. Asking again and again, for all the gaps of a sparse layer, would fill a weak line. */
const GAP = new Set([204, 404, 410]);
/** On a dead line a request may hang for ever, and the whole download with it. */
const TILE_LIMIT = 20_000;

/** The same for a try of several: what a dead line swallows at first may only be slow. */
export const limitOf = (tries: number) => (TILE_LIMIT * pauseAfter(tries)) / pauseAfter(1);

/** Ends with the other signal, or after so long. Web views of phones that have not been updated for long cannot join signals. */
export const within = (ms: number, signal?: AbortSignal) => {
  const joined = new AbortController();
  const end = () => {
    clearTimeout(timer);
    signal?.removeEventListener('abort', end);
    joined.abort();
  };
  const timer = setTimeout(end, ms);
  signal?.addEventListener('abort', end);
  if (signal?.aborted) end();
  return { signal: joined.signal, end };
};

type Asking = { signal?: AbortSignal; cache?: RequestCache };

/** An empty one where the layer has a gap; nothing when the server refuses, or sends a page in its place. Fails without an answer. */
export const askForTile = ({ isProxy }: MapLayer, address: string, asker: Asker, { signal, cache }: Asking = {}) => {
  const ask = async () => {
    const limit = within(TILE_LIMIT, signal);
    try {
      // Messages go first.
      const response = await fetch(address, {
        credentials: isProxy ? 'include' : 'omit',
        priority: 'low',
        cache,
        signal: limit.signal,
      });
      if (GAP.has(response.status)) return new Blob();
      if (response.status >= 500) throw new Error(`${response.status}`);
      const tile = await response.blob();
      return response.ok && tile.type.startsWith('image/') ? tile : undefined;
    } finally {
      limit.end();
    }
  };
  return inTurn(address, asker, ask, signal);
};
