import TileLayer from 'ol/layer/Tile';
import { get as projectionOf } from 'ol/proj';
import { register } from 'ol/proj/proj4';
import XYZ from 'ol/source/XYZ';
import proj4 from 'proj4';
import type { MapLayer } from '../../src/data/drawings/pageContract';
import { given } from './app';

const learnProjections = ({ supported_projections: definitions = {} }: MapLayer) => {
  for (const [code, definition] of Object.entries(definitions)) if (!projectionOf(code)) proj4.defs(code, definition);
  register(proj4);
};

/** Tiles of a layer, in whatever projection they come. */
export const tileLayer = (layer: MapLayer) => {
  learnProjections(layer);
  const { url = '', maxExtent, minZoom, maxZoom } = (layer.isProxy ? layer.options.proxy : layer.options.direct) ?? {};
  return new TileLayer({
    // What lies around the view is there before the finger has moved the map.
    preload: 2,
    source: new XYZ({
      url: new URL(url, given.proxyOrigin).href.replaceAll('%7B', '{').replaceAll('%7D', '}'),
      projection: projectionOf(layer.projection) ?? undefined,
      minZoom,
      maxZoom,
      tilePixelRatio: layer.hd ? 2 : 1,
      // Without it the browser would not hand out a picture of the map. Only our own server knows who asks.
      crossOrigin: layer.isProxy ? 'use-credentials' : 'anonymous',
    }),
    extent: maxExtent,
  });
};
