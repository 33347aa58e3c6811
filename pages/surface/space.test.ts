/*
 * Checks that absurd degrees still become metres below a billion.
 */
import { earth } from './space';

test.each([
  [1e300, -1e300],
  [-1e300, 95],
])('%d, %d lies where a map can still count its tiles', (lon, lat) => {
  for (const metres of earth.place([lon, lat])) expect(Math.abs(metres)).toBeLessThan(1e9);
});
