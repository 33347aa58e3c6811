/*
 * Checks the XML that Item.Builder makes for objects and shares. Objects are parsed again and
 * folded by outline into nested arrays, so that a row of the table can show the expected tree with
 * escaping already undone. A share is compared directly as the finished string.
 */
import { DOMParser, type Element } from '../../core/xml';
import { Item } from '../drawings/item';
import { BOOKMARK, FEATURE_LAYER, QM_GMS, QM_SITREP, QM_TEAM_LIST, QM_WHITEBOARD } from './objectTypes';

/** An element as [name, namespace or attributes, ...children]; texts stand for themselves. */
const outline = (element: Element): unknown[] => {
  // Attributes stay in the order of the document, so the expected strings depend on it.
  const attributes = Array.from(element.attributes).map(({ name, value }) => `${name}=${value}`);
  const children = Array.from(element.childNodes).map((child) => (child.nodeType === 1 ? outline(child as Element) : child.nodeValue));
  return [[element.tagName, ...attributes].join(' '), ...children];
};
const read = (xml: string) => outline(new DOMParser().parseFromString(xml).documentElement!);
/**
 * Holds markup characters and Arabic letters, so a missing escape would break the parsing or
 * change the text.
 */
const name = 'Kaart & <"plan">, خريطة';

// What follows the model in a row are the elements expected after name and type; a row without
// them expects no payload.
test.each<[string, object, ...unknown[]]>([
  ['folder', {}],
  ['application/pdf', { uri: 'f/a&b.pdf' }, ['uri', 'f/a&b.pdf']],
  ['image/png', { loc: { lat: 0, lon: 4.9, mappable: 'False' } }, ['latitude', '0'], ['longitude', '4.9'], ['mappable', 'False']],
  [BOOKMARK, { subType: 'camera', url: 'https://a.b?c&d' }, ['bm xmlns=ostrevan:bm', '{"sub_type":"camera","url":"https://a.b?c&d"}']],
  [FEATURE_LAYER, { uri: 'f/a.kml' }, ['uri', 'f/a.kml']],
  [FEATURE_LAYER, { uri: 'f/a.kml', format: 'kml' }, ['fl xmlns=ostrevan:featureslayer', '{"uri":"f/a.kml","file_format":"kml"}']],
  [QM_GMS, { data: { id: 1 } }, ['is_gms', 'true'], ['gms xmlns=ostrevan:gms', '{"id":1}']],
  [QM_TEAM_LIST, {}, ['tl xmlns=ostrevan:tl', '{}']],
  [QM_WHITEBOARD, {}],
  [QM_WHITEBOARD, { uri: 'f/a.png' }, ['wb xmlns=ostrevan:wb', ['layers', ['layer base=true type=image', ['uri', 'f/a.png']]]]],
])('an object of type %s carries what belongs to it', (type, model, ...payload) => {
  const item = new Item.Builder('Object', { ...model, name, type }).build();
  expect(read(item)).toEqual(['item', ['object xmlns=ostrevan', ['name', name], ['type', type], ...payload]]);
});

test('a report carries itself, and a share names its object and where it lies', () => {
  // The report has no name, so no name element is expected, and its type shows up twice: as an
  // element and inside the JSON.
  const report = { type: QM_SITREP, data: { text: name } };
  expect(read(new Item.Builder('Object', report).build())).toEqual([
    'item',
    ['object xmlns=ostrevan', ['type', QM_SITREP], ['sr xmlns=ostrevan:sr', JSON.stringify(report)]],
  ]);
  const share = { objectJid: '7@object.localhost', fromJid: 'g1@group.localhost', fromContainer: 'archive' };
  expect(new Item.Builder('Share', share).build()).toBe('<item id="object:7@object.localhost" src="g1@group.localhost/archive"/>');
});
