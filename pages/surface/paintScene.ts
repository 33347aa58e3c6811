/*
 * Paints the whole surface in a fixed order: drawings and trails, then markers type by type with
 * their clusters, then names. It is a generator, so that the caller can stop between steps and go
 * on in a later frame; its return value tells which clusters were drawn and whose names were
 * shown. The caller hands those names back with the next picture, which gives them a slight lead
 * in the contest for room. Names come last because they have to know which markers stand alone.
 */
import { QM_GREEN } from '../../src/core/colors';
import { WRITINGS } from '../../src/data/drawings/kinds';
import { isLabelHidden } from '../../src/data/drawings/labels';
import type { PresentationSection } from '../../src/data/drawings/mapPresentation';
import { mapStyleHelpers } from '../../src/data/drawings/mapStyle';
import type { LabelSettings, Position } from '../../src/data/drawings/pageContract';
import { given } from './app';
import { isPin, MARKERS, PIN_SIZE, type Item } from './items';
import { artOf, clusterArt, isTurned, simpleColour, type Look } from './markerArt';
import { paintDrawing, trace, turned, writeText, type Brush } from './paintDrawing';
import { createRoom } from './room';

const CLUSTER_CELL = 64;
const CLUSTER_SIZE = 40;
const EMERGENCY = '#ff0000';
/** So many are painted between two looks at the clock. */
const BATCH = 40;

/** Several markers that are shown as one. */
export type Cluster = { place: Position; items: Item[] };
export type Painted = { clusters: Cluster[]; labelled: Set<string> };

export type World = {
  items: Iterable<Item>;
  look: Look;
  showLabels: boolean;
  labelSettings: LabelSettings;
  /** Bare JID of who is talking. */
  broadcaster: string | null;
  /** Whose labels were shown last: they keep their places before others get one. */
  labelled: Set<string>;
};

const SECTIONS = { resource: 'user', externalLocation: 'external', file: 'file' } as const;

const sectionOf = ({ presentation }: Look, type: string): PresentationSection =>
  presentation[SECTIONS[type as keyof typeof SECTIONS] ?? 'annotation'];

/** Each look has the scale beyond which it begins; the classic one is the same at every scale. */
const isBeyond = ({ classic }: PresentationSection, threshold: number | undefined, metresPerPixel: number) =>
  !classic && threshold !== undefined && metresPerPixel > threshold;

const isMine = ({ id }: Item) => id === `${given.meJid}/${given.meResource}`;
/**
 * These get a cell of their own in gather, full opacity, and their picture instead of the
 * simplified dot, and they are painted after the other single markers of their type.
 */
const isAlone = (item: Item) => item.properties.isEmergency || isMine(item) || item.type === 'marker';

/** Those that lie close together at this scale; the same ones wherever the view is. */
const gather = (items: Item[], resolution: number): Cluster[] => {
  const cells = new Map<string, Item[]>();
  const size = CLUSTER_CELL * resolution;
  for (const item of items) {
    const [x, y] = item.parts[0][0];
    // The cells belong to the surface and not to the view, so that moving the map doesn't regroup
    // anybody. At a resolution of 2 a cell is 128 units wide, and the point [300, -10] gets the
    // key "2 -1".
    const key = isAlone(item) ? item.id : `${Math.floor(x / size)} ${Math.floor(y / size)}`;
    const cell = cells.get(key);
    if (cell) cell.push(item);
    else cells.set(key, [item]);
  }
  return [...cells.values()].map((members) => {
    const sum = members.reduce(([a, b], { parts: [[[x, y]]] }) => [a + x, b + y], [0, 0]);
    return { place: [sum[0] / members.length, sum[1] / members.length], items: members };
  });
};

const ring = ({ context }: Brush, [x, y]: Position, radius: number, colour: string, width: number) => {
  context.beginPath();
  context.arc(x, y, radius, 0, 2 * Math.PI);
  context.strokeStyle = colour;
  context.lineWidth = width;
  context.stroke();
};

const paintPicture = ({ context, ratio, sprites }: Brush, address: string | undefined, place: Position, size: number, angle = 0) => {
  if (address) sprites.paint(context, ratio, address, place, size, angle);
};

const markerSize = (look: Look, { type }: Item) => (type === 'marker' ? PIN_SIZE : sectionOf(look, type).iconSize);

const paintMarker = (brush: Brush, item: Item, broadcaster: string | null) => {
  const { frame, look, context } = brush;
  const place = frame.toPixel(item.parts[0][0]);
  const size = markerSize(look, item);
  const section = sectionOf(look, item.type);
  // The rings go first, so that the picture lies over them.
  if (item.properties.isEmergency) {
    ring(brush, place, size / 2 + 7, EMERGENCY, 5);
    ring(brush, place, size / 2 + 11, '#ffffff', 2);
  }
  // The slash ends the bare JID, so that a longer one with the same beginning doesn't match. Each
  // resource of the speaker gets the ring.
  if (item.type === 'resource' && broadcaster && item.id.startsWith(`${broadcaster}/`)) ring(brush, place, size / 2 + 4, QM_GREEN, 4);
  if (isMine(item)) {
    ring(brush, place, size / 2 + 4, '#1e6fff', 3.5);
    ring(brush, place, size / 2 + 1, '#ffffff', 2.5);
  }

  if (!isAlone(item) && isBeyond(section, section.simplifiedThreshold, frame.metresPerPixel)) {
    context.beginPath();
    context.arc(...place, size / 5, 0, 2 * Math.PI);
    context.fillStyle = simpleColour(item, look);
    context.fill();
    context.strokeStyle = '#111111';
    context.lineWidth = 1;
    context.stroke();
    return;
  }
  const heading = mapStyleHelpers.toRadians(Number(item.properties.rotation) || 0) + frame.rotation;
  // A pin stands on its lower edge: it is raised by half its size so that this edge meets the
  // position.
  const pinned: Position = isPin(item) ? [place[0], place[1] - size / 2] : place;
  paintPicture(brush, artOf(item, look), pinned, size, isTurned(item) ? heading : 0);
  if (item.presentation === 2 && !isBeyond(section, section.orientationThreshold, frame.metresPerPixel)) {
    const reach = size / 2 + (section.orientationSize ?? 16) / 2;
    // Heading 0 points to the top of the screen, where y is smaller. With a reach of 28 a quarter
    // turn to the right moves the tip from [0, -28] to [28, 0], seen from the marker.
    const tip: Position = [place[0] + reach * Math.sin(heading), place[1] - reach * Math.cos(heading)];
    turned(brush, tip, heading, () => paintArrow(brush, section.orientationSize ?? 16));
  }
};

const paintArrow = ({ context }: Brush, size: number) => {
  context.beginPath();
  context.moveTo(0, -size / 2);
  context.lineTo(size / 2, size / 2);
  context.lineTo(0, size / 4);
  context.lineTo(-size / 2, size / 2);
  context.closePath();
  context.fillStyle = '#111111';
  context.fill();
  context.strokeStyle = '#ffffff';
  context.lineWidth = 1;
  context.stroke();
};

const paintCluster = (brush: Brush, { place, items }: Cluster) => {
  const pixel = brush.frame.toPixel(place);
  // gather runs for one type at a time, so the first item stands for the type of the whole
  // cluster.
  paintPicture(brush, clusterArt(items[0].type), pixel, CLUSTER_SIZE);
  writeText(brush, String(items.length), pixel, 14);
};

type Label = { id: string; text: string; place: Position; size: number; weight: number };

/** Who comes first when there is no room for all names. */
const WEIGHTS: Record<string, number | undefined> = { resource: 3, externalLocation: 2, file: 1 };
/** Is written even where there is no room. */
const FORCED = 9;

/** Where the name of a drawing stands: at its end, or at the upper left corner of what it encloses. */
const labelPlace = ({ type, parts, radius }: Item): Position => {
  const geometry =
    radius !== undefined
      ? { type: 'Circle', coordinates: parts[0][0], radius }
      : { type: parts[0].length > 1 ? 'LineString' : 'Point', coordinates: parts[0].length > 1 ? parts[0] : parts[0][0] };
  return mapStyleHelpers.getPointGeometry(type, geometry).coordinates;
};

/** So far beside the picture a name cannot be seen in it. */
const NAME_REACH = 500;

const labelOf = ({ frame, look }: Brush, world: World, item: Item): Label | undefined => {
  const { properties, type, id } = item;
  const text = String(properties.label ?? '');
  const section = sectionOf(look, type);
  const isForced = !!properties.isEmergency || type === 'marker';
  if (!text || WRITINGS.has(type) || isLabelHidden(world.labelSettings, id, type)) return undefined;
  if (!isForced && isBeyond(section, section.labelThreshold, frame.metresPerPixel)) return undefined;
  const [x, y] = frame.toPixel(labelPlace(item));
  // A pin ends at its position, so 4 pixels are enough; other pictures are centred there and reach
  // half their size below.
  const below = MARKERS.has(type) || type === 'icon' ? (isPin(item) ? 4 : markerSize(look, item) / 2) : 0;
  // Somebody can draw far beyond the edge of the world.
  if (!frame.isNear([x, y], NAME_REACH)) return undefined;
  const isAlways = !section.classic && frame.metresPerPixel < section.labelDeclutterThreshold;
  // A text of 40 characters becomes 31 and an ellipsis. The half point for a name shown before
  // decides only between items of equal rank: a file with 1.5 still comes after an external
  // location with 2.
  return {
    id,
    text: text.length > 32 ? `${text.slice(0, 31)}…` : text,
    place: [x, y + below + section.labelSize * 0.65],
    size: section.labelSize,
    // Those that are there keep their places: names that come and go would flicker.
    weight: isForced || isAlways ? FORCED : (WEIGHTS[type] ?? 0) + (world.labelled.has(id) ? 0.5 : 0),
  };
};

/**
 * Kept from one picture to the next, so that names that return aren't measured again. The size is
 * part of the key because the width depends on it.
 */
const widths = new Map<string, number>();
const widthOf = ({ context }: Brush, { text, size }: Label) => {
  const key = `${size} ${text}`;
  let width = widths.get(key);
  if (width === undefined) {
    context.font = `bold ${size}px Lato,sans-serif`;
    widths.set(key, (width = context.measureText(text).width));
  }
  return width;
};

/** Paints everything. Between two steps others may go on with their work. */
export function* paintScene(brush: Brush, world: World): Generator<void, Painted> {
  const { context, frame, look } = brush;
  // writeText relies on this alignment: it places the text around its point without setting it.
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  context.lineCap = context.lineJoin = 'round';

  // The view can be turned, so its four corners are brought to the surface and the smallest
  // upright box around them is used.
  const corners = [[0, 0], [frame.width, 0], [frame.width, frame.height], [0, frame.height]].map((corner) => frame.toPoint(corner as Position)); // prettier-ignore
  const [xs, ys] = [corners.map(([x]) => x), corners.map(([, y]) => y)];
  const margin = 60 * frame.resolution;
  const [left, right, bottom, top] = [
    Math.min(...xs) - margin,
    Math.max(...xs) + margin,
    Math.min(...ys) - margin,
    Math.max(...ys) + margin,
  ];
  const drawings: Item[] = [];
  // The order of the keys is the order of painting: colleagues lie over files, and the type marker
  // comes last, on top of the others.
  const markers = new Map<string, Item[]>([['file', []], ['externalLocation', []], ['resource', []], ['marker', []]]); // prettier-ignore
  for (const item of world.items) {
    const { extent, trail, type } = item;
    // Comes before the test of the extent: a trail can cross the view while its owner is outside.
    // A marker in view is entered in its own list as well.
    if (trail) drawings.push(item);
    if (extent[0] > right || extent[2] < left || extent[1] > top || extent[3] < bottom) continue;
    (markers.get(type) ?? drawings).push(item);
  }

  let count = 0;
  const isTime = () => ++count % BATCH === 0;
  // Opacity runs to 255: 204 gives 0.8, and more than 255 is cut to 1.
  const dimmed = (section: PresentationSection) =>
    isBeyond(section, section.opacityThreshold, frame.metresPerPixel) ? Math.min(1, section.opacity / 255) : 1;

  for (const item of drawings) {
    context.globalAlpha = dimmed(look.presentation.annotation);
    if (item.trail) paintTrail(brush, item);
    else paintDrawing(brush, item);
    if (isTime()) yield;
  }

  const clusters: Cluster[] = [];
  const single: Item[] = [];
  for (const [type, items] of markers) {
    const section = sectionOf(look, type);
    const groups = isBeyond(section, section.clusterThreshold, frame.metresPerPixel) ? gather(items, frame.resolution) : undefined;
    yield;
    // Who is in distress lies on top of all others.
    const alone = groups ? groups.flatMap((group) => (group.items.length === 1 ? group.items : [])) : items;
    for (const item of alone.sort((a, b) => Number(isAlone(a)) - Number(isAlone(b)))) {
      single.push(item);
      context.globalAlpha = isAlone(item) ? 1 : dimmed(section);
      paintMarker(brush, item, world.broadcaster);
      if (isTime()) yield;
    }
    for (const group of groups ?? []) {
      if (group.items.length === 1) continue;
      clusters.push(group);
      context.globalAlpha = 1;
      paintCluster(brush, group);
      if (isTime()) yield;
    }
  }
  context.globalAlpha = 1;

  const labelled = new Set<string>();
  if (!world.showLabels) return { clusters, labelled };
  const isFree = createRoom();
  // Markers with a trail can be in both lists and are left out of the second, so that no name is
  // entered twice. Members of a cluster get no name.
  const labels = [...single, ...drawings.filter(({ type }) => !markers.has(type))].flatMap((item) => labelOf(brush, world, item) ?? []);
  yield;
  // No name hides a colleague.
  for (const item of single) {
    const [x, y] = frame.toPixel(item.parts[0][0]);
    const half = markerSize(look, item) / 2 - 2;
    // The result is ignored: the call is made to take the room before the names ask for it.
    if (item.type === 'resource') isFree(x - half, y - half, x + half, y + half);
  }
  // Highest weight first, since a name that has got its room keeps it. Forced names are written in
  // any case, and by coming first they take room from the weaker ones.
  for (const label of labels.sort((a, b) => b.weight - a.weight)) {
    const [x, y] = label.place;
    const half = widthOf(brush, label) / 2 + 3;
    if (isTime()) yield;
    if (!isFree(x - half, y - label.size / 2, x + half, y + label.size / 2, label.weight === FORCED)) continue;
    labelled.add(label.id);
    writeText(brush, label.text, label.place, label.size);
  }
  return { clusters, labelled };
}

/**
 * Both strokes follow the path built once by trace; the dark one is 1.25 pixels wider on either
 * side and stays visible as a border.
 */
const paintTrail = (brush: Brush, item: Item) => {
  const { context, look } = brush;
  trace(brush, item.trail!);
  for (const [colour, width] of [
    ['#111111', 6],
    [simpleColour(item, look), 3.5],
  ] as const) {
    context.strokeStyle = colour;
    context.lineWidth = width;
    context.stroke();
  }
};
