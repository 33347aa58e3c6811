/*
 * Keeps what people draw on maps and images, and tells those who are looking. Drawings live in
 * world.drawings, one map per board jid, from the drawing's id to its serialized XML and origin.
 * The routes first ask objectFor for the board, which takes the user and the action wanted.
 * Changes are stored and then pushed to the viewers' sessions, in the same item form that the GET
 * route lists.
 */
import { randomUUID } from 'node:crypto';
import { item, publish, retract, sessionsOf } from '../push';
import type { Feature as LayerFeature } from '../layerFiles';
import { featuresOf, layerOf, partsOf } from '../layers';
import { refuse, text, type Call, type Feature } from '../routing';
import { wake } from '../sets';
import { objectFor, viewersOf } from '../tree';
import { element, firstIn, parse, serialize, type Xml } from '../xml';
import { now, type Drawing, type ObjectRecord, type World } from '../world';

const boardFor = ({ world, user, fields }: Call, action: string) => objectFor(world, user, text(fields, 'jid'), action);

/**
 * A board can hang in several places under one owner; the set makes sure that draw wakes each
 * owner once.
 */
const ownersOf = ({ nodes }: ObjectRecord) => [...new Set(nodes.map(({ owner }) => owner))];

const publishDrawing = (world: World, board: ObjectRecord, ...news: Xml[]) => {
  publish(sessionsOf(world, viewersOf(world, board)), `object:${board.jid}`, ...news);
};

/**
 * The feature is stored as XML text and goes in as it is. Whatever else a Drawing holds becomes an
 * attribute of the item, so a new field there also reaches the clients.
 */
const drawingItem = (id: string, { feature, ...origin }: Drawing) => element('item', { id, ...origin }, { xml: feature });

/** Phones show no larger pictures. */
const PHONE_SIDE = 1080;

const scaled = ({ width, height }: { width: number; height: number }) => {
  // The longer side decides, and 1 as the upper bound keeps small pictures from growing: 2160 by
  // 1440 gives a scale of 0.5 and so 1080 by 720.
  const scale = Math.min(1, PHONE_SIDE / Math.max(width, height));
  return { width: Math.round(width * scale), height: Math.round(height * scale) };
};

/** An image has its own plane to draw on, a map has the world. */
const metaItem = ({ uri, width, height }: ObjectRecord) => {
  // A missing or zero side leaves no plane to describe, so such a board is treated like a map.
  if (!uri || !width || !height) return null;
  const size = { width: Number(width), height: Number(height) };
  // The file itself stands in for the smaller copy, as it does for its thumbnail.
  const sizes = size.width > PHONE_SIDE || size.height > PHONE_SIDE ? [scaled(size), size] : [size];
  // The corners go round the picture from its origin: for 640 by 480 they are 0,0, then 640,0,
  // then 640,480 and 0,480.
  const extent = element('extent', { x1: 0, y1: 0, x2: size.width, y2: 0, x3: size.width, y3: size.height, x4: 0, y4: size.height });
  return item('wb#meta', element('wb', { xmlns: 'ostrevan:wb' }, extent, ...sizes.map((one) => element('uri', one, uri))));
};

/** Keeps a drawing under its id. The server alone says who drew it, and when. */
const draw = (call: Call, action: string) => {
  const { world, user, session, fields } = call;
  const board = boardFor(call, action);
  const received = parse(text(fields, 'item'));
  const id = received?.getAttribute('id');
  const feature = received && firstIn(received, 'feature');
  // Both parts are checked before the board's drawings are touched, so a bad item changes nothing
  // and nobody hears of it.
  if (!id || !feature) return refuse('This is no drawing');
  const drawings = world.drawings.get(board.jid) ?? new Map<string, Drawing>();
  // A drawing that exists keeps its first author and time. When grace changes what alice drew,
  // creator stays alice, while publisher and timestamp become those of grace.
  const { creator = user, created_timestamp = now() } = drawings.get(id) ?? {};
  const drawing = {
    feature: serialize(feature).xml,
    publisher: `${user}/${session.resource}`,
    timestamp: now(),
    created_timestamp,
    creator,
  };
  // The inner set returns the map itself, so this also registers the map of a board that had no
  // drawings yet.
  world.drawings.set(board.jid, drawings.set(id, drawing));
  publishDrawing(world, board, drawingItem(id, drawing));
  ownersOf(board).forEach((owner) => wake(world, owner, user, 'map_annotation'));
};

const properties = (values: Record<string, string>) =>
  element('properties', {}, ...Object.entries(values).map(([name, value]) => element(name, { data_type: 'str' }, value)));

/** The shapes of a layer as people would have drawn them. */
const drawingsFrom = ({ geometry, properties: facts }: LayerFeature) => {
  const label = element('label', {}, String(facts?.name ?? ''));
  // A height as third number is dropped: [4.9, 52.3, 7] becomes "4.9,52.3". Places are parted by
  // spaces.
  const written = (places: number[][]) => element('coordinates', {}, places.map(([lon, lat]) => `${lon},${lat}`).join(' '));
  const line = (places: number[][], type: string) =>
    element('linestring', {}, written(places), label, properties({ type, color: '0000FF', fill: '0000FF30', lineWidth: '4' }));
  const shapes: Record<string, ((coordinates: any) => Xml) | undefined> = {
    Point: (place) => element('icon', { uri: 'blue.png' }, written([place]), label, properties({ type: 'icon', color: '0000FF' })),
    LineString: (places) => line(places, 'linestring'),
    // The first ring is the outer edge; the rings after it, which are holes, are not drawn.
    Polygon: ([edge]) => line(edge, 'polygon'),
  };
  // Shapes of several parts are split first, so the table above needs the single types alone. A
  // type without an entry yields an empty list, which flatMap drops.
  return partsOf(geometry).flatMap(({ type, coordinates }) => {
    const shape = shapes[type]?.(coordinates);
    return shape ? element('feature', { xmlns: 'ostrevan:wb' }, shape).xml : [];
  });
};

/** Draws all of a layer on a map. */
const importLayer = (call: Call) => {
  const { world, user, session, fields } = call;
  // Two permissions are needed: to change the map that receives the shapes, and to view the layer
  // they come from.
  const board = objectFor(world, user, text(fields, 'target_jid'), 'change_object');
  const layer = objectFor(world, user, text(fields, 'object_jid'), 'view_object');
  const shapes = featuresOf(world, layer).flatMap(drawingsFrom);
  if (!shapes.length) refuse('There is nothing to import', { key: 'annotationImport:error:noAnnotations' });
  const drawings = world.drawings.get(board.jid) ?? new Map<string, Drawing>();
  // Registered before the loop, which writes straight into this map.
  world.drawings.set(board.jid, drawings);
  for (const feature of shapes) {
    // Imported shapes get new ids, so importing a layer twice adds its shapes twice rather than
    // replacing them.
    const id = randomUUID().slice(0, 8);
    const origin = { publisher: `${user}/${session.resource}`, timestamp: now(), created_timestamp: now(), creator: user };
    drawings.set(id, { feature, ...origin });
    publishDrawing(world, board, drawingItem(id, drawings.get(id)!));
  }
};

export const whiteboards: Feature = {
  routes: {
    'GET /api/objects/whiteboard': (call) => {
      const board = boardFor(call, 'view_object');
      // A board nobody has drawn on gives an empty list, not an error.
      const drawings = [...(call.world.drawings.get(board.jid) ?? [])].map(([id, drawing]) => drawingItem(id, drawing));
      return element('items', { node: `object:${board.jid}` }, metaItem(board), ...drawings).xml;
    },
    'POST /api/objects/whiteboard/update': (call) => draw(call, 'change_object'),
    'POST /api/objects/whiteboard/lock_annotation': (call) => draw(call, 'lock_annotation'),
    'POST /api/objects/whiteboard/annotation/remove': (call) => {
      const board = boardFor(call, 'change_object');
      // Here the field holds the bare id, while the update route expects a whole item as XML in
      // it.
      const id = text(call.fields, 'item');
      // A deletion whose answer was lost comes again.
      if (call.world.drawings.get(board.jid)?.delete(id)) publishDrawing(call.world, board, retract(id));
    },
    'POST /api/objects/whiteboard/import_annotations': importLayer,
    'POST /api/objects/features_layer': (call) => layerOf(call.world, boardFor(call, 'view_object')),
  },
};
