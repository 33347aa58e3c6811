/*
 * Builds the map page on top of createSurface: it adds a base layer of tiles, reports the view to
 * the app through post, and hands start to offer. The base layer, the tracked id and the view live
 * in the closure of start, so what one operation changes, the later reports and the following
 * read. Places from the app pass through earth.place on their way in, and those told to it through
 * earth.locate on their way out.
 */
import type { AnimationOptions } from 'ol/View';
import { wrapX } from 'ol/coordinate';
import { get as projectionOf, transformExtent } from 'ol/proj';
import { Layer } from '../src/data/drawings/layers';
import type { Extent, MapLayer, MapOperations, Position, Surface } from '../src/data/drawings/pageContract';
import { given, offer, post } from './surface/app';
import { createView, STREETS } from './surface/firstView';
import { extentOf } from './surface/items';
import { createOfflineViews } from './surface/offline';
import { createOverlays } from './surface/overlays';
import { earth } from './surface/space';
import { createSurface } from './surface/surface';
import { tileLayer, type Tiles } from './surface/tiles';

const GLIDE = 300;

const start = () => {
  const view = createView();
  let base: { layer: MapLayer; tiles: Tiles } | undefined;
  const baseOf = (layer: MapLayer) => ({ layer, tiles: tileLayer(layer) });
  if (given.layer) base = baseOf(JSON.parse(given.layer));

  const { map, scene, look, changeLook, talking, picture, listeners, operations, whenLifted } = createSurface(
    earth,
    view,
    base ? [base.tiles] : [],
  );
  const overlays = createOverlays(map, earth, scene);
  // Id of the item to follow, or null for none; created and updated items are compared with it.
  let tracked: string | null = null;

  const center = () => earth.locate((view.getCenter() ?? [0, 0]) as Position);
  const tellView = () => {
    post({ type: 'view', props: { center: center(), zoom: view.getZoom() ?? STREETS, layer: base?.layer.id } });
    post({ type: 'metersPerPixel', metersPerPixel: earth.metresPerPixel(view.getResolution() ?? 1, view.getCenter() as Position) });
  };
  map.on('moveend', () => {
    // The ground repeats itself around the world, but people, drawings and files lie on it only once.
    const [x, y] = view.getCenter()!;
    // wrapX writes into the array it is given, so it gets a fresh one and not the view's own
    // centre. The world is about 40,075,017 units wide: x = 30,000,000 becomes -10,075,017.
    // Setting that centre leads to another moveend, which finds x unchanged and tells the app.
    const home = wrapX([x, y], projectionOf('EPSG:3857')!);
    if (home[0] === x) tellView();
    else view.setCenter(home);
  });
  listeners.longPress = (place, resolution) => {
    post({ type: 'feedback' });
    post({ type: 'longPress', coords: earth.locate(place), resolution });
  };

  const glide = (to: AnimationOptions) => whenLifted(() => view.animate({ ...to, duration: GLIDE }));

  /** Keeps the one who is followed in the middle, unless a finger is on the map. */
  const follow = () => {
    const place = scene.items.get(tracked ?? '')?.parts[0][0];
    if (place && !view.getInteracting()) glide({ center: place });
  };
  const drawn = (id: string) => {
    if (id === tracked) follow();
  };

  const mark = (id: string, place: Position, label = '', address?: string) => {
    // One part with one position, which follow reads as parts[0][0].
    const parts = [[earth.place(place)]];
    const properties = { type: 'marker', label, address, selectable: id !== 'selectionMarker' };
    scene.put({
      id,
      type: 'marker',
      layer: { id: 'markers', type: Layer.Marker, remote: false },
      parts,
      extent: extentOf(parts),
      properties,
    });
  };
  const whiteboard: Surface = {
    view: { getZoom: () => view.getZoom() },
    items: scene.items,
    renderLookup: (place, label, address) => mark('lookupMarker', place, label, address),
    renderSelectionMarker: (place, label) => mark('selectionMarker', place, label),
    renderHome: (place, label) => mark('home', place, label),
  };

  const mapOperations: Omit<MapOperations, keyof typeof operations> = {
    ...overlays,
    ...createOfflineViews(map, () => base),
    setLayer: (layer) => {
      const old = base?.tiles;
      base = baseOf(layer);
      // First in the list, the new tiles lie beneath the layers after them. The old ones go only
      // then, and base is already replaced when tellView reads its id.
      map.getLayers().insertAt(0, base.tiles);
      if (old) map.removeLayer(old);
      tellView();
    },
    setPresentation: (presentation) => changeLook({ presentation }),
    setBroadcasterId: (jid) => {
      talking.broadcaster = jid;
      picture.changed();
    },
    addIconData: (icons) => changeLook({ icons: { ...look.icons, ...icons } }),
    setIntegrationIcons: (feedIcons) => changeLook({ feedIcons }),
    removeMarker: scene.remove,
    panToCoordinates: (place, zoom, resolution) => {
      // A resolution wins over a zoom. Zoom 0 counts as given, resolution 0 does not; with
      // neither, only the centre moves.
      glide({ center: earth.place(place), ...(resolution ? { resolution } : zoom !== undefined && { zoom }) });
    },
    trackResource: (id) => {
      tracked = id;
      follow();
    },
    getResolution: () => post({ type: 'handleResolution', resolution: view.getResolution() ?? 1 }),
    getSearchBounds: () => {
      const extent = view.calculateExtent(map.getSize()) as Extent;
      const metres = earth.metresPerPixel(1, view.getCenter() as Position);
      // Half the diagonal, so the circle reaches the corners of the view. With 3000 by 4000 units
      // and 0.5 metres to a unit: 5000 / 2 * 0.5 = 1250 metres.
      const radius = (Math.hypot(extent[2] - extent[0], extent[3] - extent[1]) / 2) * metres;
      post({ type: 'setSearchBounds', info: { radius, bbox: transformExtent(extent, 'EPSG:3857', 'EPSG:4326') as Extent } });
    },
  };

  // The order counts: createFeature and updateFeature come after the spread operations and replace
  // them there. Each calls the original first, because follow looks the place up in scene.items.
  return {
    ...operations,
    ...mapOperations,
    whiteboard,
    createFeature: (item: [string, ...unknown[]]) => {
      operations.createFeature(item);
      drawn(item[0]);
    },
    updateFeature: (change: [string, unknown[]]) => {
      operations.updateFeature(change);
      drawn(change[0]);
    },
  };
};

offer(start);
