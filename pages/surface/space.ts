import { fromLonLat, toLonLat, getPointResolution } from 'ol/proj';
import type { Position } from '../../src/data/drawings/pageContract';

/** How the records' positions lie on the surface, and how long a metre is there. */
export type Space = {
  place(position: Position): Position;
  locate(point: Position): Position;
  metresPerPixel(resolution: number, center: Position): number;
};

/** A map can be turned round the world a few times. */
const FURTHEST = 3600;
const within = (degrees: number, most: number) => Math.max(-most, Math.min(most, degrees));

/**
 * Records hold degrees, the map its own metres, which grow towards the poles. Links and people can name any number: at a place far
 * beyond the earth the map would look for its tiles for ever, and the app would stand still with it.
 */
export const earth: Space = {
  place: ([lon, lat]) => fromLonLat([within(lon, FURTHEST), within(lat, 90)]) as Position,
  locate: (point) => toLonLat(point) as Position,
  metresPerPixel: (resolution, center) => getPointResolution('EPSG:3857', resolution, center),
};

/** On an image both are the image's own units. */
export const image: Space = { place: (position) => position, locate: (point) => point, metresPerPixel: (resolution) => resolution };
