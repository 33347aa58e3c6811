import { DOMParser } from '../../core/xml';
import { setServer, setServers } from '../account/actions';
import { CAPABILITIES } from '../account/capabilities';
import { ServiceRegistry } from '../services';
import { Feature, type AnnotationFeature, type FeatureGeometry, type FeatureProperties } from './feature';
import { closestLegacyLineThickness } from './lineThickness';
import { FEATURE_CODE } from './mapCommands';

const hasPixels = (NumericLineThickness: boolean) =>
  ServiceRegistry.Capabilities.set({ ...CAPABILITIES, Whiteboards: { ...CAPABILITIES.Whiteboards, NumericLineThickness } });

const parse = (xml: string) => new DOMParser().parseFromString(xml).documentElement!;
const point: FeatureGeometry = { type: 'Point', coordinates: [120.5, -48] };
const line: FeatureGeometry = { type: 'LineString', coordinates: [[4.9, 52.1], [4.91, 52.2], [5, 52]] }; // prettier-ignore
const place = 'Dock "7" & <quay>, رصيف';

beforeAll(() => {
  setServers({ test: { name: 'Test', address: 'quelm.test' } });
  setServer('test');
});

test.each<[string, FeatureGeometry, FeatureProperties, FeatureProperties?]>([
  ['text', point, { label: place, notes: place, textSize: 2, rotation: 0.25, lock: false }],
  ['icon', point, { uri: 'https://quelm.test/api/objects/dl/shared/icons/40/red.png' }, { iconName: 'red.png' }],
  ['circle', point, { label: place, radius: 40, fill: '00FF0080' }],
  ['pen', line, { lineWidth: 5, lineStart: 1, lineEnd: 3, fill: '00000000' }],
  ['linestring', line, { lineWidth: 5, notes: place }],
  ['measure', line, { label: '120 m' }],
  ['polygon', line, { label: place }],
  ['rect', line, { QM_READ_ONLY: true }],
  ['qvbx', line, {}],
  ['grid', line, {}, { 'grid-size': 4, gridOrigin: '1' }],
])('a drawing of type "%s" comes back as it was written', (type, geometry, given, added = {}) => {
  hasPixels(true);
  const properties = { type, color: 'FF0000', ...given };
  const written = Feature.fromObject({ id: 'k3Fx9QaB', geometry, properties })!.toXML();
  const read = Feature.fromXML(parse(written))!.toObject();
  const { modifiedAt, modifiedBy, createdAt, createdBy, ...own } = read.properties;
  expect({ ...read, properties: own }).toEqual({ id: 'k3Fx9QaB', type: 'Feature', geometry, properties: { ...properties, ...added } });
});

test('an item is written in the form that the server knows', () => {
  hasPixels(true);
  const properties = { type: 'text', label: 'Exit', notes: 'North door', color: 'FF0000', textSize: 2, rotation: 0.25, lock: false };
  // None of these can be sent: a name with a blank, one that only a page reads, and nothing.
  const more = { 'line width': 3, selected: true, icon: null };
  const feature = { id: 'k3Fx9QaB', geometry: { type: 'Point', coordinates: [120.5, 48] }, properties: { ...properties, ...more } };
  expect(Feature.fromObject(feature)!.toXML()).toBe(
    '<item id="k3Fx9QaB"><feature xmlns="ostrevan:wb"><text value="Exit"><coordinates>120.5,48</coordinates>' +
      '<longlabel>North door</longlabel><style><pen><color>FF0000</color></pen></style><properties>' +
      '<type data_type="str">text</type><color data_type="str">FF0000</color><textSize data_type="int">2</textSize>' +
      '<rotation data_type="float">0.25</rotation><lock data_type="bool">false</lock></properties></text></feature></item>',
  );
});

test('what the server says of the drawing wins over what the drawing says of itself', () => {
  const item = parse(
    '<item id="f1" publisher="bob" timestamp="t2" created_timestamp="t1" creator="ann"><feature><circle><coordinates> 1,2 </coordinates>' +
      '<properties><type data_type="str">circle</type><createdBy>eve</createdBy><label/></properties></circle></feature></item>',
  );
  const origin = { modifiedBy: 'bob', modifiedAt: 't2', createdAt: 't1', createdBy: 'ann' };
  expect(Feature.fromXML(item)!.toObject()).toEqual({
    id: 'f1',
    type: 'Feature',
    geometry: { type: 'Point', coordinates: [1, 2] },
    properties: { type: 'circle', color: '000000', label: null, ...origin },
  });
});

test('a server that knows three line widths gets the nearest, and tells them in its own way', () => {
  hasPixels(false);
  const widths = [0, 5, 6, 12, 13, 100, '10', undefined].map(closestLegacyLineThickness);
  expect(widths).toEqual(['1', '1', '1', '2', '3', '3', '2', '1']);
  const thick: AnnotationFeature = { id: 'f1', geometry: line, properties: { type: 'pen', lineWidth: 13 } };
  const item = Feature.fromObject(thick)!.toXML();
  expect(item).toContain('<lineWidth data_type="str">3</lineWidth>');
  expect(Feature.fromXML(parse(item))!.properties.lineWidth).toBe(16);
});

test('the pages know each kind by a number of its own', () => {
  const { RECTANGLE, ...codes } = FEATURE_CODE;
  expect(new Set(Object.values(codes)).size).toBe(Object.keys(codes).length);
});

test('an icon that names a way through the server is the palette’s icon of that name', () => {
  const item = parse(
    '<item id="f1"><feature><icon uri="../..\\f/bomb.png"><coordinates>1,2</coordinates>' +
      '<properties><type>icon</type></properties></icon></feature></item>',
  );
  expect(Feature.fromXML(item)!.toObject().properties.uri).toBe('https://quelm.test/api/objects/dl/shared/icons/40/bomb.png');
});

test('a drawing under the name of a person or a file takes nobody off the map', () => {
  const named = (id: string) =>
    parse(
      `<item id="${id}"><feature><text value="x"><coordinates>1,2</coordinates><properties><type>text</type></properties></text></feature></item>`,
    );
  expect(['f1', 'bob@quelm.test/hh.1', '7@object.quelm.test'].map((id) => Feature.fromXML(named(id))?.toObject().id)).toEqual([
    'f1',
    undefined,
    undefined,
  ]);
});
