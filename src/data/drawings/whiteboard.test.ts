import type { AnnotationFeature } from './feature';
import { whiteboardToSvg } from './thumbnail';
import { parseWhiteboard } from './whiteboardApi';

const layer = (width: number, height: number) => `<uri width="${width}" height="${height}">f/${width}.png</uri>`;
const circle = (id: string, type = 'circle') =>
  `<item id="${id}"><feature><circle><coordinates>1,2</coordinates><properties><type>${type}</type></properties></circle></feature></item>`;
const board = (...content: string[]) => `<items node="object:5@object.localhost">${content.join('')}</items>`;
const meta = (...layers: string[]) => `<item id="wb#meta"><extent x1="10" y1="20" x3="1034" y3="788"/>${layers.join('')}</item>`;

test('a whiteboard shows the largest picture that a phone can hold, and every drawing that can be read', () => {
  const text = board(meta(layer(2000, 1500), layer(1024, 768), layer(800, 1080)), circle('f1'), circle('f2', 'coord'), '<item id="f3"/>');
  const whiteboard = parseWhiteboard(text)!;
  expect(whiteboard).toMatchObject({
    jid: '5@object.localhost',
    extent: [10, 20, 1034, 788],
    imageUrl: 'f/800.png',
    imageWidth: 800,
    imageHeight: 1080,
  });
  expect(Object.keys(whiteboard.features!)).toEqual(['f1']);
  expect(whiteboard.imageLayers).toHaveLength(3);
});

test.each([
  ['only large pictures', board(meta(layer(2000, 1500))), { imageUrl: undefined, imageWidth: 0, imageHeight: 0 }],
  ['no plane of its own', board(), { jid: '5@object.localhost', features: {} }],
  ['a picture without its address', board(meta('<uri width="1" height="1"/>')), undefined],
  ['another document', '<html/>', undefined],
  ['no XML at all', 'Not found', undefined],
])('a whiteboard with %s', (_, text, expected) => {
  if (expected) expect(parseWhiteboard(text)).toMatchObject(expected);
  else expect(parseWhiteboard(text)).toBeUndefined();
});

const draw = (type: string, coordinates: unknown, properties: object = {}) => {
  const geometry = { type: Array.isArray((coordinates as unknown[])[0]) ? 'LineString' : 'Point', coordinates };
  const feature: AnnotationFeature = { id: 'f1', geometry, properties: { type, color: 'FF0000', ...properties } };
  return whiteboardToSvg({ extent: [0, 0, 1000, 800], features: { f1: feature } });
};

test.each([
  ['circle', draw('circle', [100, 700], { radius: 50 }), 'stroke="#FF0000" fill="transparent" cx="100" cy="100" r="50"'],
  ['icon', draw('icon', [500, 400], { uri: 'a.png?b&c' }), 'href="a.png?b&amp;c" width="70px" height="70px" x="465" y="365"'],
  ['turned icon', draw('icon', [500, 400], { rotation: Math.PI / 2 }), 'transform="rotate(90, 500, 400)"'],
  ['text', draw('text', [0, 0], { label: 'A < B & C' }), '>A &lt; B &amp; C</text>'],
  ['line', draw('pen', [[0, 0], [10, 10], [20, 0]]), 'd="M0 800 L10 790 L20 800 "'], // prettier-ignore
  ['box', draw('qvbx', [[0, 0], [100, 0], [100, 50], [0, 50]]), 'd="M2 800 L98 800 L50 777 Z"'], // prettier-ignore
  ['closed box', draw('qvbx', [[[0, 0], [1000, 0], [1000, 500], [0, 500], [0, 0]]]), 'd="M20 800 L980 800 L500 570 Z"'], // prettier-ignore
])('a %s is drawn where it lies in the picture, whose y grows downwards', (_, svg, drawn) => {
  expect(svg).toMatch(/^data:image\/svg\+xml,<svg xmlns="http:\/\/www.w3.org\/2000\/svg" viewBox="0 0 1000 800">/);
  expect(svg).toContain(drawn);
});

test('a box with three corners and a point that is no drawing leave the picture empty', () => {
  const triangle = draw('qvbx', [[0, 0], [1, 0], [1, 1]]); // prettier-ignore
  for (const svg of [triangle, draw('coord', [1, 1])]) expect(svg).toMatch(/<svg [^>]*\/>$/);
});
