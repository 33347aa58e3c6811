/*
 * Checks the conversion against known points to within a metre, with coordinates given as numbers
 * and as text, and checks that unusable input gives undefined.
 */
import { RD2WGS84 } from './RD2WGS84';

/** Towers and stones whose place is published in both systems. */
test.each([
  ['Amersfoort', 155000, 463000, 52.1551744, 5.38720621],
  ['Amsterdam, Westertoren', 120700.723, '487525.501', 52.37453253, 4.88352559],
  ['Groningen, Martinitoren', '233883.131', 582065.167, 53.21938317, 6.56820053],
])('%s', (_, x, y, latitude, longitude) => {
  const [lat, lon] = RD2WGS84(x, y)!;
  // Degrees are turned into metres on a flat plane; those of longitude shrink with the cosine of
  // the latitude.
  const metres = Math.hypot((lat - latitude) * 111_300, (lon - longitude) * 111_300 * Math.cos((latitude * Math.PI) / 180));
  expect(metres).toBeLessThan(1);
});

test.each([[null], [undefined], [''], [' '], ['east'], [true], [Infinity]])('%j is no place', (x) =>
  expect(RD2WGS84(x, 463000)).toBeUndefined(),
);
