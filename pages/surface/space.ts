import { fromLonLat, toLonLat, getPointResolution } from 'ol/proj';
import type { Position } from '../../src/data/drawings/pageContract';

/** How the records' positions lie on the surface, and how long a metre is there. */
export type Space = {
  place(position: Position): Position;
  locate(point: Position): Position;
  metresPerPixel(resolution: number, center: Position): number;
};

/** Records hold degrees, the map its own metres, which grow towards the poles. */
export const earth: Space = {
  place: (position) => fromLonLat(position) as Position,
  locate: (point) => toLonLat(point) as Position,
  metresPerPixel: (resolution, center) => getPointResolution('EPSG:3857', resolution, center),
};

/** On an image both are the image's own units. */
export const image: Space = { place: (position) => position, locate: (point) => point, metresPerPixel: (resolution) => resolution };
