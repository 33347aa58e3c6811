/*
 * Checks how typed places are read: as a pair of numbers, as true for blank text, or as false for
 * what cannot be understood.
 */
import { stringToLonLat } from './coordinates';

// The first row is 52 + 22/60 + 10/3600 = 52.36944. Values are not limited to real places: 99 +
// 99/60 + 99/3600 gives 100.6775.
test.each([
  ['52°22′10″N 4°53′20″E', 52.36944, 4.88889],
  [`52°22'10"N 4°53'20"E`, 52.36944, 4.88889],
  ['52 22 10 N, 4 53 20 W', 52.36944, -4.88889],
  ['522210N 0045320E', 52.36944, 4.88889],
  ['5222.5N, 00453.25W', 52.375, -4.8875],
  ['52 30.5 N 4 53 E', 52.50833, 4.88333],
  ['12 N 4 E and more words', 12, 4],
  ['99 99 99 N 999 E', 100.6775, 999],
  // A number that somebody wrote as one stays one.
  ['52.5N 13.4E', 52.5, 13.4],
  ['33.86S 151.21E', -33.86, 151.21],
  ['12.5 N, 4 W', 12.5, -4],
  ['12.5 N, 4.2 W', 12.5, -4.2],
  ['-12.5 S, 4 E', 12.5, 4],
  ['1-2 N, 3 E', NaN, 3],
  ['52.37, 4.89', 52.37, 4.89],
  ['52.37 4.89', 52.37, 4.89],
  ['52.37 , 4.89', 52.37, 4.89],
  ['-33.9, 18.4', -33.9, 18.4],
])('%s is %d, %d', (text, latitude, longitude) =>
  expect(stringToLonLat(text)).toEqual({
    latitude: isNaN(latitude) ? NaN : expect.closeTo(latitude, 5),
    longitude: expect.closeTo(longitude, 5),
  }),
);

// Trailing words are accepted after whole degrees, as in the table above, but not after decimals,
// whose pattern must match to the end.
test.each([
  ['  ', true],
  ['abc', false],
  ['.5, 4', false],
  ['+5, 4', false],
  ['52.37', false],
  ['12.5 N 4.2 E and more words', false],
  // Seconds without minutes would land 70 km off.
  ['52° 22 N 4° 53 E', false],
  ['52  22 N 4  53 E', false],
])('%j gives %s', (text, result) => expect(stringToLonLat(text)).toBe(result));
