/*
 * Checks the wording of line lengths on both sides of the limits where the unit changes.
 */
import { getFormattedLineLength } from './measuring';

/** Along the equator a degree is as long everywhere. */
const line = (metres: number) => ({ getCoordinates: () => [0, metres / 2, metres].map((x) => [(x / 6_371_008.8) * (180 / Math.PI), 0]) });

// 1999.96 m is rounded to 2000 but is not above the limit, so it stays in metres.
test.each([
  [0, 'metric', '0 m'],
  [1999.96, 'metric', '2000 m'],
  [2500, undefined, '2.5 km'],
  [100, 'US', '328 ft'],
  [152.4, 'US', '167 yd'],
  [1371.6, 'US', '0.9 mi'],
])('%d m in %s units are %s', (metres, units, text) => expect(getFormattedLineLength(line(metres), 'EPSG:4326', units)).toBe(text));
