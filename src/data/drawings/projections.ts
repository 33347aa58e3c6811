import { get } from 'ol/proj';
import { register } from 'ol/proj/proj4';
import proj4 from 'proj4';
import type { MapLayer } from './pageContract';

/** The projection in which a layer comes, with the definitions that it brings along. */
export const projectionOf = ({ projection, supported_projections: definitions = {} }: MapLayer) => {
  for (const [code, definition] of Object.entries(definitions)) if (!get(code)) proj4.defs(code, definition);
  register(proj4);
  return get(projection) ?? undefined;
};

/** How the tiles of a layer are reached. */
export const accessOf = ({ isProxy, options }: MapLayer) => (isProxy ? options.proxy : options.direct) ?? {};
