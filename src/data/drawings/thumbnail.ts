import { XMLSerializer, type Element } from '../../core/xml';
import { element } from './element';
import type { AnnotationFeature, FeatureProperties } from './feature';
import { FeatureType } from './featureTypes';
import { mapStyleHelpers } from './mapStyle';
import type { WhiteboardRecord } from './slices';

type Point = [x: number, y: number];
/** To the picture, whose y grows downwards. */
type Place = (point: Point) => Point;

const ICON_SIZE = 70;
const LINE = { 'stroke-linecap': 'round', 'stroke-linejoin': 'round', 'vector-effect': 'non-scaling-stroke' };

const fillOf = ({ fill }: FeatureProperties) => (fill ? `#${fill}` : 'transparent');

const turned = ({ rotation = 0 }: FeatureProperties, [x, y]: Point) => `rotate(${mapStyleHelpers.toDegrees(rotation)}, ${x}, ${y})`;

const POINTS: Record<string, ((properties: FeatureProperties, point: Point) => Element) | undefined> = {
  [FeatureType.CIRCLE]: (properties, [cx, cy]) =>
    element('circle', {
      'stroke-width': '3px',
      ...LINE,
      stroke: `#${properties.color}`,
      fill: fillOf(properties),
      cx,
      cy,
      r: properties.radius,
    }),
  [FeatureType.ICON]: (properties, point) =>
    element('image', {
      href: properties.uri,
      width: `${ICON_SIZE}px`,
      height: `${ICON_SIZE}px`,
      x: point[0] - ICON_SIZE / 2,
      y: point[1] - ICON_SIZE / 2,
      transform: turned(properties, point),
    }),
  [FeatureType.TEXT]: (properties, point) =>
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
};

const line = (positions: Point[], properties: FeatureProperties, place: Place) => {
  const d = positions.map((position, index) => `${index ? 'L' : 'M'}${place(position).join(' ')} `).join('');
  return element('path', { 'stroke-width': '3px', ...LINE, stroke: `#${properties.color}`, fill: fillOf(properties), d });
};

/** The four sides of an oriented box: the line's colour and that of its outline. */
const SIDES = [
  ['FFFFFF', '999999'],
  ['FF0000', '990000'],
  ['000000', '999999'],
  ['00FF00', '009900'],
];

/** Four triangles that point at the centre, each in the colour of its side. */
const box = (coordinates: Point[] | [Point[]], place: Place): Element[] => {
  const ring = (coordinates[0]?.length === 5 ? coordinates[0] : coordinates) as Point[];
  const [p0, p1, p2, p3] = ring;
  if (!p3) return [];
  const centre: Point = [(p0[0] + p2[0]) / 2, (p0[1] + p2[1]) / 2];
  const [x, y] = centre;
  const angle = Math.atan2(p1[1] - p0[1], p1[0] - p0[0]);
  const turn =
    (by: number) =>
    ([px, py]: Point): Point => [
      x + (px - x) * Math.cos(by) - (py - y) * Math.sin(by),
      y + (px - x) * Math.sin(by) + (py - y) * Math.cos(by),
    ];

  const [r0, r1, r2, r3] = [p0, p1, p2, p3].map(turn(-angle));
  const inset = Math.max(2, 0.04 * Math.min(Math.abs(r1[0] - r0[0]), Math.abs(r3[1] - r0[1])));
  const triangles: Point[][] = [
    [
      [r0[0] + inset, r0[1]],
      [r1[0] - inset, r1[1]],
      [x, y - inset],
    ],
    [
      [r1[0], r1[1] + inset],
      [r2[0], r2[1] - inset],
      [x + inset, y],
    ],
    [
      [r2[0] - inset, r2[1]],
      [r3[0] + inset, r3[1]],
      [x, y + inset],
    ],
    [
      [r3[0], r3[1] - inset],
      [r0[0], r0[1] + inset],
      [x - inset, y],
    ],
  ];
  return triangles.flatMap((triangle, side) => {
    const [a, b, c] = triangle.map((point) => place(turn(angle)(point)).join(' '));
    const [inner, outer] = SIDES[side];
    const path = (color: string, width: string) =>
      element('path', { stroke: `#${color}`, 'stroke-width': width, ...LINE, fill: 'transparent', d: `M${a} L${b} L${c} Z` });
    return [path(outer, '5px'), path(inner, '3px')];
  });
};

const draw = ({ geometry, properties }: AnnotationFeature, place: Place): (Element | undefined)[] => {
  if (geometry.type !== 'LineString') return [POINTS[properties.type ?? '']?.(properties, place(geometry.coordinates))];
  return properties.type === FeatureType.QVBX ? box(geometry.coordinates, place) : [line(geometry.coordinates, properties, place)];
};

const rounded = (value: number) => Math.round(value * 10_000) / 10_000;

/** The drawings on a picture, as a picture that lies over it. */
export const whiteboardToSvg = ({ extent = [0, 0, 0, 0], features = {} }: WhiteboardRecord) => {
  const place: Place = ([x, y]) => [rounded(x), rounded(extent[3] - y)];
  const drawings = Object.values(features).flatMap((feature) => draw(feature, place));
  const svg = element('svg', { xmlns: 'http://www.w3.org/2000/svg', viewBox: extent.join(' ') }, drawings);
  return `data:image/svg+xml,${new XMLSerializer().serializeToString(svg)}`;
};
