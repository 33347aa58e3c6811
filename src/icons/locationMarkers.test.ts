/*
 * Checks the marker of a device and the colour of a position by searching the markup for fragments
 * that tell the shapes apart. One table runs through moving, resting, unlocated and hand-set
 * devices, another through the modes of colouring. The fragments are copied from the drawings, so
 * redrawing a shape means changing them here too.
 */
import { getLocationColor, resourceMarkerIcon, type MarkedLocation } from './locationMarkers';

const ARROW = 'L24 8z';
const CIRCLE = 'r="13.5"';
const UPRIGHT = 'M24 15v18';
const DIAGONAL = 'M34.84';
const RING = 'r="22"';
const fix = { lat: 1, lon: 2, accuracy: 5 };
/**
 * Speed 0.5 lies above the threshold of 0.3; the row with exactly 0.3 shows that the limit itself
 * still counts as rest.
 */
const motion = { speed: 0.5, bearing: 90 };

test.each<[string, MarkedLocation, boolean, string[]]>([
  ['another on the move', motion, false, [ARROW, 'rotate(90 24 24)']],
  ['another that creeps', { speed: 0.3, bearing: 90 }, false, [CIRCLE]],
  ['another without a bearing', { speed: 9, bearing: 0 }, false, [CIRCLE]],
  ['mine at rest', fix, true, [UPRIGHT]],
  ['mine on the move', { ...fix, ...motion }, true, [ARROW, 'rotate(90 24 24)', RING]],
  ['mine without a fix', { ...fix, accuracy: -1 }, true, [DIAGONAL]],
  ['mine, set by hand from a fix', { mode: 'manual', source: 'gps' }, true, ['cy="24.5"']],
  ['mine, set by hand, nowhere', { mode: 'manual', source: 'user' }, true, []],
])('marks %s', (_name, location, own, parts) => {
  const icon = resourceMarkerIcon(location, own);
  // Searching for the whole list also proves that the shapes a row leaves out are absent. As
  // filter keeps this order, the rows must name their parts in it.
  expect([ARROW, 'rotate(90 24 24)', CIRCLE, UPRIGHT, DIAGONAL, RING, 'cy="24.5"'].filter((part) => icon.includes(part))).toEqual(parts);
});

test('fits into an address when it is encoded', () => {
  expect(resourceMarkerIcon({ presence: 'unavailable' }, false, true, 2, true)).not.toContain('#');
  expect(resourceMarkerIcon({ presence: 'unavailable' }, false, true, 2)).toContain('#BEBEBE');
});

const user = { color: '112233', dept: {}, status: { color: '#445566' } };
test.each<[string, MarkedLocation, string]>([
  ['NETWORK', {}, '#fa9f1b'],
  ['NETWORK', { presence: 'offline' }, '#cccccc'],
  ['DEPT', { user }, '#ffffff'],
  ['DEPT', {}, 'fallback'],
  ['USER', { user }, '#112233'],
  ['USER', { user: {} }, 'fallback'],
  ['STATUS', { user }, '#445566'],
  ['#abcdef', { user }, '#abcdef'],
])('colours by %s: %j', (mode, location, colour) => expect(getLocationColor(location, mode, 'fallback')).toBe(colour));
