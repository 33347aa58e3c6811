/*
 * Puts layers over the map along two paths: tile layers become pictures in the map itself, while
 * GeoJSON is turned into items for the scene. GeoJSON is either given directly or fetched, with
 * further attempts when the connection fails. Each change to an id first goes through `remove`,
 * which clears what was shown and raises the id's count in `asked`; answers that belong to a lower
 * count are dropped.
 */
import type OlMap from 'ol/Map';
import type BaseLayer from 'ol/layer/Base';
import { pauseAfter } from '../../src/core/numbers';
import type { FeatureProperties } from '../../src/data/drawings/feature';
import { Layer } from '../../src/data/drawings/layers';
import type { GeoOverlay, MapLayer } from '../../src/data/drawings/pageContract';
import { accessOf } from '../../src/data/drawings/projections';
import { given, tellUnloaded } from './app';
import { limitOf, within } from './askForTile';
import { extentOf, readParts, type Item, type ItemLayer } from './items';
import type { Scene } from './scene';
import type { Space } from './space';
import { tileLayer } from './tiles';
import { inTurn } from './turns';

type Geometry = { type?: string; coordinates?: unknown; geometries?: unknown };
type GeoFeature = {
  id?: string | number;
  geometry?: Geometry | null;
  properties?: FeatureProperties | null;
};

const KINDS: Record<string, string | undefined> = {
  Point: 'place',
  MultiPoint: 'place',
  LineString: 'linestring',
  MultiLineString: 'linestring',
  Polygon: 'polygon',
  MultiPolygon: 'polygon',
};

/**
 * Gives a hexadecimal colour without its '#': '#1A2b3c' becomes '1A2b3c'. A name such as 'red'
 * gives the fallback.
 */
const digits = (colour: unknown, fallback: string) =>
  typeof colour === 'string' && /^#?[\da-f]{3,8}$/i.test(colour) ? colour.replace('#', '') : fallback;

/** Features of a layer bring their own look, under the names that such files use, or take the layer's. */
const lookOf = (attributes: FeatureProperties, style: unknown): FeatureProperties => {
  // The feature's own attributes come last and so win over the layer's style.
  const given = { ...(style as FeatureProperties), ...attributes };
  // The first of the three that is present decides. If it cannot be read, the default is taken and
  // not the next name.
  const color = digits(given.stroke ?? given['marker-color'] ?? given.color, '188edd');
  // Without a fill of its own a shape takes its line's colour, cut to six digits, with '30' added:
  // '188edd' gives '188edd30'. A width of zero or one that is no number becomes 3.
  return { color, fill: digits(given.fill, `${color.slice(0, 6)}30`), lineWidth: Number(given['stroke-width']) || 3 };
};

/** A collection is drawn as what it holds. */
const shapesOf = (geometry?: Geometry | null): Geometry[] => {
  if (!geometry) return [];
  // Collections can hold collections, so this goes down until only plain shapes are left.
  return Array.isArray(geometry.geometries) ? geometry.geometries.flatMap(shapesOf) : [geometry];
};

/**
 * Undefined means that this was no collection at all, which `load` takes as a failed answer. An
 * empty list is a valid answer.
 */
const featuresOf = (geojson: unknown) => {
  const features = (geojson as { features?: GeoFeature[] } | undefined)?.features;
  return Array.isArray(features) ? features.filter(Boolean) : undefined;
};

const readFeatures = (space: Space, layer: ItemLayer, geojson: unknown, style: unknown): Item[] =>
  (featuresOf(geojson) ?? []).flatMap(({ id, geometry, properties }, index) => {
    const attributes = properties ?? {};
    const label = String(attributes.name ?? attributes.title ?? attributes.label ?? '');
    const foreign = { id: id === undefined ? undefined : String(id), attributes };
    // A collection gives several items, told apart by their number, as in 'hydrants 1 0'. Only the
    // first carries the label, so that it is not written several times.
    return shapesOf(geometry).flatMap((shape, number) => {
      const type = KINDS[shape.type ?? ''];
      const places = type && readParts(shape.coordinates);
      // An unknown kind of shape, or one without readable places, is left out and the rest of the
      // feature stays.
      if (!places) return [];
      const parts = places.map((part) => part.map(space.place));
      return {
        id: `${layer.id} ${id ?? index} ${number}`,
        foreign,
        type,
        layer,
        parts,
        extent: extentOf(parts),
        properties: { type, label: number ? '' : label, selectable: true, ...lookOf(attributes, style) },
      };
    });
  });

/** Layers that lie over the map: pictures of others, or features that can be selected. */
export const createOverlays = (map: OlMap, space: Space, scene: Scene) => {
  const pictures = new Map<string, BaseLayer>();
  /** Counts what has been asked for under an id: a late answer to an earlier question is none. */
  const asked = new Map<string, number>();

  const remove = (id: string) => {
    // Counts up even when nothing is shown under the id, as a request for it may still be on its
    // way.
    asked.set(id, (asked.get(id) ?? 0) + 1);
    const picture = pictures.get(id);
    if (picture) map.removeLayer(picture);
    pictures.delete(id);
    scene.removeLayer(id);
  };

  const show = (id: string, remote: boolean, geojson: unknown, style: unknown) =>
    scene.putAll(readFeatures(space, { id, type: Layer.GeoJSON, remote }, geojson, style));

  // Needs the count that `remove` has set, and keeps it over all attempts, so that removing or
  // replacing the layer ends them.
  const load = (layer: MapLayer, tries = 1) => {
    const { id, isProxy } = layer;
    const number = asked.get(id);
    const isWanted = () => asked.get(id) === number;
    const { url = '' } = accessOf(layer);
    // A relative address is completed with the proxy's origin, and a full one stays as it is.
    const address = new URL(url, given.proxyOrigin).href;
    const ask = async () => {
      // The layer may have been removed while this waited for its turn.
      if (!isWanted()) return;
      const limit = within(limitOf(tries));
      const credentials = isProxy ? 'include' : 'omit';
      const response = await fetch(address, { credentials, signal: limit.signal }).catch(() => undefined);
      // Read before the limit ends, so that a body which stops halfway is broken off too. No
      // answer and unreadable text both give undefined.
      const geojson: unknown = await response?.json().catch(() => undefined);
      limit.end();
      if (!isWanted()) return;
      if (featuresOf(geojson)) return show(id, true, geojson, undefined);
      // Only the first attempt tells the user, and later ones fail silently.
      if (tries === 1) tellUnloaded(layer);
      // What the server refuses stays empty. What a tunnel has swallowed comes when the connection is back.
      const isRefused = response && response.status >= 400 && response.status < 500;
      // Server errors and answers without features are tried again as well, for as long as the
      // layer is wanted.
      if (!isRefused) setTimeout(() => isWanted() && load(layer, tries + 1), pauseAfter(tries));
    };
    // One that has been silent keeps no other from coming.
    void inTurn(address, { line: tries > 1 ? 'retry' : 'features' }, ask);
  };

  return {
    removeOverlayLayer: remove,
    updateFeatureLayerObject: ({ id, data, style }: { id: string; data?: unknown; style?: unknown }) => {
      remove(id);
      show(id, false, data, style);
    },
    addOverlayLayer: (layer: MapLayer | GeoOverlay) => {
      // Adding an id that is already there thus replaces it, whichever kind it was.
      remove(layer.id);
      if ('geojson' in layer || !('options' in layer)) return show(layer.id, false, layer.geojson, layer.style);
      if (layer.protocol === 'geojson') return load(layer);
      const picture = tileLayer(layer, 'above');
      pictures.set(layer.id, picture);
      // Over the map, and under everything that people have put there.
      map.getLayers().insertAt(map.getLayers().getLength() - 2, picture);
    },
  };
};
