/*
 * Builds SVG markup for positions and clusters on the map, and picks the colours for positions.
 * Shapes are kept as ready markup at module level; the functions choose one, colour it and wrap it
 * with a view box. Device markers are drawn on 48 units with their middle at 24, the round icons
 * on 21.5 with their middle at 10.75, so a shape cannot move from one family to the other
 * unchanged. What the page sets on its window is read at call time, so later values count.
 */
import type { ResourceRecord } from '../data/positions/slices';
import { solidPin } from './shapes';
import { box, DATA_URI, encode, fill, form, move, paint, path, size, svg } from './svg';

// Also part of the map page, which sets these on its window.
type Surroundings = { devicePixelRatio?: number; meJid?: string; meResource?: string; foregroundFill?: string };
const surroundings = globalThis as Surroundings;

/** A device's position, and what the markers read of its owner. */
export type MarkedLocation = Partial<ResourceRecord> & {
  user?: { color?: string; dept?: { color?: string }; status?: { color?: string } | string | null };
};

export const DEFAULT_FILL = '#fa9f1b';
export const DEFAULT_SIZE = 30;
const TRANSPARENT = 'rgba(0,0,0,0)';
const CLUSTER_FILL = 'rgba(250,159,27,0.8)';
const BLACK = '#000000';

const uri = form(DATA_URI, '');
const discBox = box(21.5, 21.5);
const pixels = (width: number, height = width) => size(`${width}px`, `${height}px`);
const circle = (x: number, y: number, radius: number) => `<circle cx="${x}" cy="${y}" r="${radius}"/>`;
const escaped = (colour: string) => encode(true, colour);

const DIAMOND = path('M24 2.12L45.88 24 24 45.88 2.12 24z');
const HEADING = path('M14 40l10-6 10 6L24 8z');
const UPRIGHT_CROSS = path('M24 15v18M15 24h18');
const DIAGONAL_CROSS = path('M34.84 13.161L13.161 34.84M12.861 12.861l22.278 22.278');

const arrowGlyph = path('M10.95 4.8L14.5 15.2c.2.6-.4 1.1-.9.8l-3.24-3.3-3.2 3.4c-.5.3-1.1-.2-.9-.8L9.95 4.8c.2-.5.8-.5 1 0z');
const dotGlyph = circle(10.75, 10.75, 4.75);
const pinGlyph = path(`${solidPin(10.85, 3.35, 0.98)}M8.64 8.27a2.21 2.21 0 1 0 4.42 0a2.21 2.21 0 1 0-4.42 0z`);

/**
 * Missing values become NaN and fail the comparisons, so such a device is at rest. A bearing of 0
 * counts as no bearing, whatever the speed.
 */
const isMoving = ({ speed, bearing }: MarkedLocation) => Number(bearing) > 0 && Number(speed) > 0.3;

/**
 * The shape points straight up and SVG turns clockwise for positive degrees, as a compass does, so
 * a bearing of 90 points right without conversion.
 */
const heading = ({ bearing }: MarkedLocation) => move(`rotate(${Number(bearing)} 24 24)`, HEADING);

/** A device's position: a disc, or an arrow on the move; my own device is a diamond that shows how it is tracked. */
export const resourceMarkerIcon = (location: MarkedLocation, own = false, noHeading = false, pixelRatio = 1, flag = false) => {
  // The window's ratio wins over the argument. As 48 units are shown on 24 pixels, a ratio of 2
  // gives a line one pixel wide.
  const width = surroundings.devicePixelRatio || pixelRatio;
  const edge = encode(flag, '#21409A');
  const inside = encode(flag, location.presence === 'unavailable' ? '#BEBEBE' : '#FF9F00');
  const draw = (shape: string) => paint(inside, edge, width, shape);
  const lines = (shape: string) => paint('none', edge, width, shape);

  const { meJid, meResource } = surroundings;
  const moving = !noHeading && isMoving(location);
  const located = !!location.lat && !!location.lon && Number(location.accuracy) >= 0;

  const picture = () => {
    // Even when own is false, a device counts as mine if its full_jid is the window's meJid and
    // meResource joined by a slash.
    if (!own && location.full_jid !== `${meJid}/${meResource}`) return draw(moving ? heading(location) : circle(24, 24, 13.5));
    if (location.mode !== 'manual') {
      if (!located) return draw(DIAMOND) + lines(DIAGONAL_CROSS);
      return moving ? draw(heading(location)) + lines(circle(24, 24, 22)) : draw(DIAMOND) + lines(UPRIGHT_CROSS);
    }
    // For a hand-set position the source is asked before the coordinates, so one taken from gps
    // gets its dot even without them.
    if (location.source === 'gps') return draw(DIAMOND) + fill(edge, circle(24, 24.5, 3));
    return located ? draw(DIAMOND) : '';
  };
  return svg(uri, `${pixels(24)} ${box(48, 48)}`, picture());
};

/** The arrow that stands for all positions of people. */
export const originalBearingIcon = (colour = '#ff9f02') =>
  svg(
    form('', ''),
    // As wide as the arrow is once it is turned
    'viewBox="-4.5 1.5 27.6 27.6"',
    move(
      'rotate(45 15 15)',
      fill('#ff9f02', path('M11.18 0L0 27.12l11.18-5.07 11.18 5.07z')),
      fill(colour, path('M11.18 19.8l-7.45 3.37L11.18 5.15l7.45 18.02z')),
    ),
  );

/** The colour that a way of colouring people gives a position; any other `mode` is a colour itself. */
export const getLocationColor = (location: MarkedLocation, mode: string | undefined, fallback: string) => {
  const { user } = location;
  switch (mode) {
    case 'NETWORK':
      return location.presence === undefined || location.presence === 'online' ? '#fa9f1b' : '#cccccc';
    case 'DEPT':
      // Colours of users and departments are stored without the hash, so '112233' becomes
      // '#112233'. A user without a department colour gets white; the fallback is for a missing
      // user.
      return user ? `#${user.dept?.color || 'ffffff'}` : fallback;
    case 'USER':
      return user?.color ? `#${user.color}` : fallback;
    case 'STATUS':
      // A status colour already carries its hash. A status that is plain text is passed over, and
      // the check after typeof is still needed because typeof null is 'object' too.
      return (typeof user?.status === 'object' && user.status?.color) || fallback;
    case 'NONE':
      return TRANSPARENT;
    default:
      // An undefined mode comes back as undefined, not as the fallback; handed on to a function
      // such as pin, it lets that function's default colour apply.
      return mode;
  }
};

export const getForegroundColor = (location: MarkedLocation) => getLocationColor(location, surroundings.foregroundFill, DEFAULT_FILL);

/**
 * Radius 10 plus half the line of 1.5 makes 10.75, half of the 21.5 box, so the edge touches the
 * border without being cut.
 */
export const circleBackground = (colour = DEFAULT_FILL, edge = BLACK) =>
  `<circle cx="10.75" cy="10.75" r="10" fill="${escaped(colour)}" stroke="${escaped(edge)}" stroke-width="1.5"/>`;

export const trackingCluster = (width: number, height: number, colour = CLUSTER_FILL, edge = BLACK) =>
  svg(uri, `${pixels(width, height)} ${discBox}`, circleBackground(colour, edge));
export const externalCluster = (width = DEFAULT_SIZE, height = DEFAULT_SIZE, colour = CLUSTER_FILL, edge = BLACK) =>
  svg(uri, `${pixels(width, height)} ${discBox}`, paint(colour, edge, 2, path('M0 0h21.5v21.5H0z')));
export const clusterIcon = (colour = DEFAULT_FILL, edge = BLACK) => svg(uri, discBox, paint(colour, edge, 1, circle(10.75, 10.75, 7.75)));

/**
 * Puts the colours in as they come, so the callers encode them first.
 */
const glyph = (shape: string, edgeLength: number, colour: string, edge: string) =>
  svg(uri, `${pixels(edgeLength)} ${discBox}`, paint(colour, edge, 1, shape));
export const pin = (edgeLength: number, colour = DEFAULT_FILL, edge = BLACK) => glyph(pinGlyph, edgeLength, escaped(colour), escaped(edge));
export const innerCircle = (edgeLength: number, colour = DEFAULT_FILL, edge = BLACK) =>
  glyph(dotGlyph, edgeLength, escaped(colour), escaped(edge));
export const arrow = (edgeLength: number, colour = DEFAULT_FILL, edge = BLACK, flag = true) =>
  glyph(move('rotate(0 10.75 10.75)', arrowGlyph), edgeLength, encode(flag, colour), encode(flag, edge));
export const iconPreview = (colour = DEFAULT_FILL, edge = BLACK) => svg(uri, 'viewBox="4 5 12 11"', paint(colour, edge, 1, arrowGlyph));

type Disc = { source?: string; isMoving?: boolean; size: number; fgFill?: string; bgFill?: string; stroke?: string; bgStroke?: string };

/** A position on a round ground: an arrow on the move, a dot at rest, a pin when somebody set it by hand. */
export const locationDiscIcon = (disc: Disc) => {
  const { fgFill = DEFAULT_FILL, bgFill = '#ffff00', stroke = '#111', bgStroke = '#111' } = disc;
  // Matches the exact text that getLocationColor returns for 'NONE'; another spelling of a
  // transparent colour would still get the circle's edge.
  const ground = bgFill === TRANSPARENT || bgFill === 'NONE' ? '' : circleBackground(bgFill, bgStroke);
  const measured = disc.isMoving ? arrowGlyph : dotGlyph;
  // Movement matters only when the source is gps; with another source, or none, the pin appears
  // even if isMoving is set.
  const shape = disc.source === 'gps' ? measured : pinGlyph;
  return svg(uri, `${pixels(disc.size)} ${discBox}`, ground + paint(escaped(fgFill), escaped(stroke), 1, shape));
};

/** A small arrowhead that points up. */
export const orientationIndicator = (edgeLength: number, colour = '#000') =>
  svg(
    uri,
    `${size(edgeLength, edgeLength)} viewBox="415.976 248.065 4.66 3.87"`,
    fill(escaped(colour), path('M418.226 248.065l2.41 3.87q-2.33-.67-4.66 0z')),
  );
