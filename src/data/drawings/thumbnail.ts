/*
 * Turns the drawings of a whiteboard into an SVG picture, given as a data address.
 * `whiteboardToSvg` derives a `place` function from the extent, and `draw` hands it to the maker
 * that fits each drawing: a line, a box of triangles or a single shape at a point. Coordinates
 * have to go through `place` before they enter an element.
 */
import { XMLSerializer, type Element } from '../../core/xml';
import { element } from './element';
import { boxSides } from './boxSides';
import type { AnnotationFeature, FeatureProperties } from './feature';
import type { DrawingsWith } from './kinds';
import { mapStyleHelpers } from './mapStyle';
import type { WhiteboardRecord } from './slices';

type Point = [x: number, y: number];
/** To the picture, whose y grows downwards. */
type Place = (point: Point) => Point;

const ICON_SIZE = 70;
/**
 * The last entry keeps strokes equally wide on the screen, however far the picture is scaled down.
 */
const LINE = { 'stroke-linecap': 'round', 'stroke-linejoin': 'round', 'vector-effect': 'non-scaling-stroke' };

const fillOf = ({ fill }: FeatureProperties) => (fill ? `#${fill}` : 'transparent');

/**
 * Turns a shape about its own point, which must already be in picture coordinates. SVG expects
 * degrees here.
 */
const turned = ({ rotation = 0 }: FeatureProperties, [x, y]: Point) => `rotate(${mapStyleHelpers.toDegrees(rotation)}, ${x}, ${y})`;

type Picture = (properties: FeatureProperties, point: Point) => Element;
const POINTS: Record<string, Picture | undefined> = {
  circle: (properties, [cx, cy]) =>
    element('circle', {
      'stroke-width': '3px',
      ...LINE,
      stroke: `#${properties.color}`,
      fill: fillOf(properties),
      cx,
      cy,
      r: properties.radius,
    }),
  // The icon is centred on its point: at [100, 80] the image begins at [65, 45].
  icon: (properties, point) =>
    element('image', {
      href: properties.uri,
      width: `${ICON_SIZE}px`,
      height: `${ICON_SIZE}px`,
      x: point[0] - ICON_SIZE / 2,
      y: point[1] - ICON_SIZE / 2,
      transform: turned(properties, point),
    }),
  text: (properties, point) =>
    element(
      'text',
      {
        x: point[0],
        y: point[1],
        'text-anchor': 'start',
        'font-size': 48,
        'font-weight': 'bold',
        stroke: '#FFFFFF',
        'stroke-width': 0.5,
        fill: `#${properties.color}`,
        transform: turned(properties, point),
      },
      properties.label,
    ),
} satisfies Record<DrawingsWith<'shape', 'point' | 'circle'>, Picture>;

const line = (positions: Point[], properties: FeatureProperties, place: Place) => {
  // With a top of 20, the points [0, 0] and [10, 5] become "M0 20 L10 15 ".
  const d = positions.map((position, index) => `${index ? 'L' : 'M'}${place(position).join(' ')} `).join('');
  return element('path', { 'stroke-width': '3px', ...LINE, stroke: `#${properties.color}`, fill: fillOf(properties), d });
};

const box = (coordinates: Point[] | [Point[]], place: Place): Element[] =>
  boxSides(coordinates).flatMap(({ triangle, color, edge }) => {
    const [a, b, c] = triangle.map((point) => place(point).join(' '));
    const path = (stroke: string, width: string) =>
      element('path', { stroke, 'stroke-width': width, ...LINE, fill: 'transparent', d: `M${a} L${b} L${c} Z` });
    // SVG paints in document order, so the wider edge comes first and shows 1px on either side of
    // the coloured line.
    return [path(edge, '5px'), path(color, '3px')];
  });

const draw = ({ geometry, properties }: AnnotationFeature, place: Place): (Element | undefined)[] => {
  // A type that has no entry in `POINTS` yields `undefined` instead of an element.
  if (geometry.type !== 'LineString') return [POINTS[properties.type ?? '']?.(properties, place(geometry.coordinates))];
  return properties.type === 'qvbx' ? box(geometry.coordinates, place) : [line(geometry.coordinates, properties, place)];
};

const rounded = (value: number) => Math.round(value * 10_000) / 10_000;

/** The drawings on a picture, as a picture that lies over it. */
export const whiteboardToSvg = ({ extent = [0, 0, 0, 0], features = {} }: WhiteboardRecord) => {
  // With a top of 600, a y of 150 becomes 450.
  const place: Place = ([x, y]) => [rounded(x), rounded(extent[3] - y)];
  const drawings = Object.values(features).flatMap((feature) => draw(feature, place));
  const svg = element('svg', { xmlns: 'http://www.w3.org/2000/svg', viewBox: extent.join(' ') }, drawings);
  return `data:image/svg+xml,${new XMLSerializer().serializeToString(svg)}`;
};
