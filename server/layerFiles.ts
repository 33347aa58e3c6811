/*
 * Reads an uploaded file of places into GeoJSON features, whatever its format. The ending of the
 * stored file selects a reader from KINDS; the readers share the steps for decoding, unzipping and
 * parsing, and both kinds of table end in readTable. What can't be read is refused with a sentence
 * for the user.
 */
import { gpx, kml } from '@tmcw/togeojson';
import { strFromU8, unzipSync } from 'fflate';
import { maxBy } from 'lodash';
import { readFileSync } from 'node:fs';
import { extname } from 'node:path';
import { isRecords, json, refuse } from './routing';
import { pathOf } from './storage';
import { firstIn, parse } from './xml';

/**
 * How deeply coordinates are nested depends on the type: one place for a Point, a list for a
 * LineString, a list of rings for a Polygon. A collection has geometries instead.
 */
export interface Geometry {
  type: string;
  coordinates?: any;
  /** Of a collection. */
  geometries?: Geometry[];
}
export interface Feature {
  type: 'Feature';
  id?: string | number;
  properties: Record<string, unknown> | null;
  geometry: Geometry | null;
}

/** XML says itself how its letters are written, or begins with a mark that does. */
const decode = (bytes: Uint8Array) => {
  // The first 200 bytes are read as Latin-1, which accepts any byte, just to find the declaration.
  // Tables and JSON have none and fall back to UTF-8.
  const [, declared = 'utf-8'] = /^<\?xml[^>]*encoding=["']([\w-]+)/.exec(strFromU8(bytes.subarray(0, 200), true)) ?? [];
  // A mark goes before the declaration, which can't be found in UTF-16 anyway, as a zero byte
  // stands beside each of its letters. The UTF-8 mark needs no entry: TextDecoder removes it.
  const marked = { fffe: 'utf-16le', feff: 'utf-16be' }[Buffer.from(bytes.subarray(0, 2)).toString('hex')];
  return new TextDecoder(marked ?? declared).decode(bytes);
};

const readXml = (bytes: Uint8Array, root: string) => {
  const found = parse(decode(bytes));
  // Text that doesn't parse and XML with another root are refused alike. The converter wants the
  // document, not its root element.
  return found?.localName === root ? found.ownerDocument! : refuse('This file is damaged');
};

const unzip = (bytes: Uint8Array) => {
  try {
    return Object.entries(unzipSync(bytes));
  } catch {
    return refuse('This file is damaged');
  }
};

/** The reader keeps a description with tags apart; the app gets the text alone. */
const plain = ({ properties, ...feature }: Feature): Feature => {
  const { description } = properties ?? {};
  const text = (description as { value?: string } | undefined)?.value ?? description;
  // The description is added only if there is one, so features without it don't gain an empty
  // property.
  return { ...feature, properties: { ...properties, ...(text !== undefined && { description: text }) } };
};

const readKml = (bytes: Uint8Array) => (kml(readXml(bytes, 'kml')).features as Feature[]).map(plain);

const readKmz = (bytes: Uint8Array) => {
  // Takes the first KML in the archive, in whatever folder and with its ending in any case.
  const [, document] = unzip(bytes).find(([name]) => /\.kml$/i.test(name)) ?? refuse('There is no layer in this file');
  return readKml(document);
};

const readGeoJson = (bytes: Uint8Array): Feature[] => {
  const data = json<Record<string, any>>(decode(bytes));
  // Three forms are accepted: a collection, a single feature, and a bare geometry, which gets
  // wrapped in a feature without properties.
  if (isRecords(data.features)) return data.features as unknown as Feature[];
  if (data.type === 'Feature') return [data as Feature];
  return data.coordinates || data.geometries
    ? [{ type: 'Feature', properties: {}, geometry: data as Geometry }]
    : refuse('This is no layer');
};

/**
 * The order matters: readTable unpacks the matches as longitude, latitude and name.
 */
const COLUMNS = [/^(lon|lng|long|longitude|x)$/i, /^(lat|latitude|y)$/i, /^(name|title|label)$/i];

/** The first row says what stands in the others. */
const readTable = ([titles, ...rows]: string[][]): Feature[] => {
  const [lon, lat, name] = COLUMNS.map((column) => titles.findIndex((title) => column.test(title)));
  if (lon < 0 || lat < 0) refuse('This table needs the columns "latitude" and "longitude"');
  return rows.flatMap((cells, index) => {
    // Rows without content are skipped, such as those that the last line end of a CSV leaves
    // behind.
    if (!cells.some((cell) => cell)) return [];
    // A decimal comma is read as a point, so "52,3" gives 52.3. An empty cell becomes NaN, since
    // Number would make it 0, a valid degree.
    const place = [cells[lon], cells[lat]].map((cell) => (cell ? Number(cell.replace(',', '.')) : NaN));
    // Written as a negation because comparisons with NaN are false, so unreadable numbers are
    // refused too. The 2 allows for the titles and for counting from 1.
    if (!(Math.abs(place[0]) <= 180 && Math.abs(place[1]) <= 90)) refuse(`Row ${index + 2} of this table names no place`);
    const properties = Object.fromEntries(titles.map((title, column) => [title, cells[column]]));
    return { type: 'Feature', properties: { ...properties, name: cells[name] }, geometry: { type: 'Point', coordinates: place } };
  });
};

const readCsv = (bytes: Uint8Array) => {
  const text = decode(bytes);
  // The character that splits the first line into most cells wins; in a tie the comma, being
  // first, does.
  const separator = maxBy([',', ';', '\t'], (one) => text.split('\n', 1)[0].split(one).length)!;
  // A cell is either quoted, with inner quotes doubled, or runs up to the next separator or line
  // end. The third group tells which of these ended it.
  const cell = new RegExp(`(?:"((?:[^"]|"")*)"|([^${separator}\r\n]*))(${separator}|\r?\n|$)`, 'g');
  const rows: string[][] = [[]];
  for (const [, quoted, bare, end] of text.matchAll(cell)) {
    rows.at(-1)!.push((quoted?.replaceAll('""', '"') ?? bare).trim());
    if (end !== separator) rows.push([]);
  }
  return readTable(rows);
};

/** The first sheet of a workbook. Texts stand in a list of their own, and empty cells are left out. */
const readXlsx = (bytes: Uint8Array) => {
  const files = new Map(unzip(bytes));
  // Names are sorted as text, which puts sheet1 before sheet2 whatever their order in the archive.
  const sheet =
    [...files.keys()].filter((name) => /^xl\/worksheets\/\w+\.xml$/.test(name)).sort()[0] ?? refuse('There is no table in this file');
  const list = files.get('xl/sharedStrings.xml');
  const texts = list ? [...readXml(list, 'sst').getElementsByTagName('si')].map(({ textContent }) => textContent) : [];
  const rows = [...readXml(files.get(sheet)!, 'worksheet').getElementsByTagName('row')].map((row) => {
    const cells: string[] = [];
    for (const cell of row.getElementsByTagName('c')) {
      // Column letters count in base 26 with A as 1: C2 gives 3, and AA1 gives 26 + 1 = 27.
      const column = [...cell.getAttribute('r')!.replace(/\d/g, '')].reduce((sum, letter) => sum * 26 + letter.charCodeAt(0) - 64, 0);
      const value = (firstIn(cell, 'v') ?? firstIn(cell, 't'))?.textContent ?? '';
      // A cell of type "s" holds an index into the texts, so that list must keep its empty entries
      // too.
      cells[column - 1] = (cell.getAttribute('t') === 's' ? texts[Number(value)] : value)?.trim() ?? '';
    }
    // Spreading turns the gaps of absent cells into undefined values. A gap among the titles would
    // survive map in readTable and make Object.fromEntries fail.
    return [...cells];
  });
  return readTable(rows);
};

/** By the ending of a file: what clients call its kind, and what reads it. */
const KINDS: Record<string, [source: string, read: (bytes: Uint8Array) => Feature[]]> = {
  '.kml': ['kml', readKml],
  '.kmz': ['kmz', readKmz],
  '.gpx': ['gpx', (bytes) => gpx(readXml(bytes, 'gpx')).features as Feature[]],
  '.csv': ['csv', readCsv],
  '.xlsx': ['xlsx', readXlsx],
  '.json': ['geojson', readGeoJson],
  '.geojson': ['geojson', readGeoJson],
};

export const readLayerFile = (uri: string) => {
  const path = pathOf(uri) ?? refuse('There is no such file');
  const [source, read] = KINDS[extname(path)] ?? refuse(`No layer can be made from a "${extname(path)}" file here`);
  return { source, features: read(readFileSync(path)) };
};
