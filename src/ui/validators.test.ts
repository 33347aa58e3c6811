import { fromLonLat, get } from 'ol/proj';
import { isMobileValid, validateMobileNumber } from './phoneValidators';
import { configuredProjection, withinProjection } from './projectionValidators';
import {
  isCoordinate,
  isDisplayableUri,
  isEmailValid,
  isInteger,
  isNotEmpty,
  isNumber,
  isValidUri,
  isValidUrl,
  isWwwUrl,
  maxCharacters,
  validateUsername,
  withinRange,
  wwwUrlRegEx,
  type Validator,
} from './validators';

const mercator = get('EPSG:3857');
const netherlands = [...fromLonLat([3, 50]), ...fromLonLat([8, 54])];

test.each<[string, Validator, string[], string[]]>([
  ['isInteger', isInteger, ['', ' 12 ', '-3', '0x10', '1e3'], ['1.5', '12a', 'Infinity']],
  ['isNumber', isNumber, ['', '1.5'], ['abc', 'Infinity']],
  ['withinRange', withinRange(1, 255), ['1', '255'], ['', '0', '256', 'x']],
  ['isNotEmpty', isNotEmpty, [' a'], ['', '  ']],
  ['maxCharacters', maxCharacters, ['x'.repeat(30)], ['x'.repeat(31)]],
  ['isEmailValid', isEmailValid, ['', ' ', 'a.b@c-d.org', '"a b"@[10.0.0.1]'], [' a@b.org', 'a..b@c.org', 'a@b', 'a@b.c', 'a@b.org,']],
  ['isMobileValid NL', isMobileValid('NL'), ['', '06 12345678', '+1 212 555 0123'], ['12', '212 555 0123']],
  ['validateMobileNumber', validateMobileNumber, ['+31 6 12345678'], ['', '06 12345678', '+31 6 1']],
  ['isCoordinate', isCoordinate, ['', '52.37, 4.89'], ['here']],
  ['withinProjection', withinProjection(mercator, netherlands), ['', '52.37, 4.89', '50 N 3 E'], ['here', '49.9, 5', '1-2 N, 3 E']],
  ['isValidUrl', isValidUrl, ['see http://a'], ['HTTP://a', 'http:// a']],
  ['isValidUri', isValidUri, ['urn:x', ' https://a/b?c#d '], ['a/b', 'x:y#a b']],
  ['isDisplayableUri', isDisplayableUri, ['tel:112', 'rtsp://a'], ['urn:x', 'https://']],
  ['isWwwUrl', isWwwUrl, ['WwW.quelm.test/?a#b'], ['see www.quelm.test', 'ww.quelm.test']],
])('%s', (_name, { condition }, good, bad) => {
  expect(good.filter((text) => !condition(text))).toEqual([]);
  expect(bad.filter((text) => condition(text))).toEqual([]);
});

test('a map without a projection is reported before the coordinate', () => {
  expect(configuredProjection(undefined, netherlands).condition('52, 5')).toBeFalsy();
  expect(configuredProjection(mercator, netherlands).condition('anything')).toBeTruthy();
  expect(withinProjection(undefined, undefined).condition('52, 5')).toBe(false);
});

test('reasons are words', () => {
  expect([isNotEmpty.reason, withinRange(1, 255).reason]).toEqual(['Cannot be empty', 'Must be between 1 and 255']);
});

test('a user name names its first wrong character', () => {
  expect([validateUsername('ab 🚒'), validateUsername('a.b-c_9')]).toEqual([['invalidUser', { character: ' ' }], undefined]);
});

test('finds the links in a text', () => {
  const text = `Call tel:112, see "https://quelm.test/a?b=1#c" or www.quelm.test/map and ww.no`;
  expect([...text.matchAll(wwwUrlRegEx)].map(String)).toEqual(['tel:112,', 'https://quelm.test/a?b=1#c', 'www.quelm.test/map']);
});

test('a long text without a blank is searched in no time', () => {
  const start = performance.now();
  expect([...'a'.repeat(100_000).matchAll(wwwUrlRegEx)]).toEqual([]);
  expect(performance.now() - start).toBeLessThan(1000);
});
