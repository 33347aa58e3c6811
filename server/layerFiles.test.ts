/*
 * Checks that each supported kind of file yields the same point, that unusable files are refused
 * with a reason people can read, and that compound shapes are split. Contents are written here as
 * text or zipped on the spot, then stored with keep, because the reader chooses its format by the
 * ending of the stored file.
 */
import { strToU8, zipSync } from 'fflate';
import { readLayerFile } from './layerFiles';
import { partsOf } from './layers';
import { keep } from './storage';

const zip = (files: Record<string, string>) =>
  zipSync(Object.fromEntries(Object.entries(files).map(([name, text]) => [name, strToU8(text)])));
const kml = `<?xml version="1.0"?><kml xmlns="http://www.opengis.net/kml/2.2"><Placemark><name>Gate</name>
  <Point><coordinates>4.9,52.3</coordinates></Point></Placemark></kml>`;
/**
 * What all the formats must come to, longitude before latitude as in GeoJSON.
 */
const gate = { type: 'Feature', properties: { name: 'Gate' }, geometry: { type: 'Point', coordinates: [4.9, 52.3] } };
/**
 * Column B is absent on purpose: cells must be placed by their reference, not by their order.
 * Cells marked "s" hold an index into the shared texts, so 3 means Gate.
 */
const workbook = {
  'xl/sharedStrings.xml': '<sst><si><t>Title</t></si><si><t>Lat</t></si><si><t>Lon</t></si><si><t>Gate</t></si></sst>',
  'xl/worksheets/sheet1.xml': `<worksheet><sheetData>
    <row><c r="A1" t="s"><v>0</v></c><c r="C1" t="s"><v>1</v></c><c r="D1" t="s"><v>2</v></c></row>
    <row><c r="A2" t="s"><v>3</v></c><c r="C2"><v>52.3</v></c><c r="D2"><v>4.9</v></c></row></sheetData></worksheet>`,
};

// The cases also cover an ending in capitals, a KML inside a folder, Windows line ends, and a
// table with semicolons, quotes, decimal commas and another order of columns.
test.each([
  ['kml', 'gates.kml', kml],
  ['kmz', 'gates.KMZ', zip({ 'files/gates.kml': kml })],
  ['gpx', 'gates.gpx', '<gpx><wpt lat="52.3" lon="4.9"><name>Gate</name></wpt></gpx>'],
  ['csv', 'gates.csv', 'name,latitude,longitude\r\nGate,52.3,4.9\r\n'],
  ['csv', 'excel.csv', '"Lon";"Title";"Lat"\n"4,9";"Gate";"52,3"'],
  ['xlsx', 'gates.xlsx', zip(workbook)],
  ['geojson', 'gates.geojson', JSON.stringify({ type: 'FeatureCollection', features: [gate] })],
  ['geojson', 'gate.json', JSON.stringify(gate)],
])('a layer is read from a %s file, %s', (source, name, content) => {
  const layer = readLayerFile(keep(content, name));
  expect(layer).toMatchObject({ source, features: [{ geometry: gate.geometry }] });
  // Searched among the values, since the tables may call the column "Title" or "name".
  expect(Object.values(layer.features[0].properties!)).toContain('Gate');
});

// Cutting a zip loses the directory at its end, and cutting the KML leaves tags open. The far row
// holds numbers beyond 180 and 90 degrees; it is row 2 because the titles count as row 1.
test.each([
  ['towns.zip', 'PK', 'No layer can be made from a ".zip" file here'],
  ['cut.kmz', zip({ 'doc.kml': kml }).slice(0, 90), 'This file is damaged'],
  ['cut.kml', kml.slice(0, 90), 'This file is damaged'],
  ['people.csv', 'name,age\nAnn,40', 'This table needs the columns "latitude" and "longitude"'],
  ['far.csv', 'name,lat,lon\nGate,487980,122530', 'Row 2 of this table names no place'],
  ['text.json', '{"name":"Gate"}', 'This is no layer'],
])('%s is refused in words', (name, content, reason) => expect(() => readLayerFile(keep(content, name))).toThrow(reason));

test('a shape of several parts is taken apart', () => {
  // The polygon is one ring with one place. Taking the collection apart must remove just the outer
  // level that MultiPolygon adds.
  const [polygon, line] = [[[[4, 52]]], [[5, 53]]];
  const collection = {
    type: 'GeometryCollection',
    geometries: [
      { type: 'MultiPolygon', coordinates: [polygon] },
      { type: 'LineString', coordinates: line },
    ],
  };
  expect(partsOf(collection)).toEqual([
    { type: 'Polygon', coordinates: polygon },
    { type: 'LineString', coordinates: line },
  ]);
});
