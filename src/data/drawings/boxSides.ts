type Point = [x: number, y: number];

/** The four sides of an oriented box: the colour of its line and of the line's edge. */
const SIDES = [
  ['#FFFFFF', '#999999'],
  ['#FF0000', '#990000'],
  ['#000000', '#999999'],
  ['#00FF00', '#009900'],
];

/** Four triangles that point at the centre of the box, each in the colour of its side, so that people can name a side. */
export const boxSides = (coordinates: Point[] | [Point[]]) => {
  const ring = (coordinates[0]?.length === 5 ? coordinates[0] : coordinates) as Point[];
  const [p0, p1, p2, p3] = ring;
  if (!p3) return [];
  const [x, y]: Point = [(p0[0] + p2[0]) / 2, (p0[1] + p2[1]) / 2];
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
  return triangles.map((triangle, side) => ({ triangle: triangle.map(turn(angle)), color: SIDES[side][0], edge: SIDES[side][1] }));
};
