/*
 * Checks how a picked file is recognised, what is sent in its place, and how its record is
 * completed before that. The contents are built in memory and read back through picked addresses.
 * Answers are remembered for each record object, so a case that changes what the server can do
 * needs a fresh record.
 */
import { strToU8, zipSync } from 'fflate';
import { LocalDatabase } from '../../net/database';
import { pickedAddress } from '../../platform/browserFiles';
import { Files } from '../../platform/files';
import { BackendFilePreProcessing } from '../account/capabilities';
import { getExtention, getFile, getPublishFormat, getType, prepareFileForUpload, type LocalFile } from './fileUtils';
import { FEATURE_LAYER, QM_WHITEBOARD } from './objectTypes';

/**
 * The byte order mark must not hide the document: trimStart removes it before the text is tested
 * for a leading '<'.
 */
const KML = '\uFEFF<?xml version="1.0"?><kml><Document/></kml>';
const zip = (entries: Record<string, string>) =>
  new Uint8Array(zipSync(Object.fromEntries(Object.entries(entries).map(([name, text]) => [name, strToU8(text)]))));
const pick = (name: string, content: BlobPart, type = 'application/octet-stream'): LocalFile => {
  const file = new File([content], name);
  return { uri: pickedAddress(file), name, type, size: file.size };
};

beforeAll(() => LocalDatabase.initialize('ann'));
afterEach(() => BackendFilePreProcessing.clear());

// The last column is the name it is sent under, by default its own. The large picture is one byte
// over the limit of 10,000,000 and keeps its plain type. The file that is gone has no size, so it
// counts as small, and the failed reading becomes "no format".
test.each<[string, LocalFile, string | undefined, string | undefined, string?]>([
  ['a KML document', pick('roads', KML), FEATURE_LAYER, 'kml', 'roads'],
  ['one in an older encoding', pick('roads', '<kml><name>Stra\ufffde</name></kml>'), FEATURE_LAYER, 'kml', 'roads'],
  ['an archive with one', pick('roads.kmz', zip({ 'images/a.png': '', 'doc.kml': KML })), FEATURE_LAYER, 'kml', 'roads.kmz.kml'],
  ['an archive with one further down', pick('a.zip', zip({ 'maps/doc.kml': KML })), 'application/octet-stream', undefined],
  ['an archive that wants to write elsewhere', pick('a.zip', zip({ '../doc.kml': KML })), 'application/octet-stream', undefined],
  ['any other XML', pick('a.kml', '<gpx/>', 'text/xml'), 'text/xml', undefined],
  ['a picture', pick('a.png', KML, 'image/png'), QM_WHITEBOARD, undefined],
  ['a large picture', { ...pick('a.png', '', 'image/png'), size: 10_000_001 }, 'image/png', undefined],
  ['a file that is gone', { uri: 'file:///documents/gone', name: 'a.kml', type: 'text/xml' }, 'text/xml', undefined],
])('%s is published as what it is', async (_, file, type, format, sent = file.name) => {
  expect([await getType(file), await getPublishFormat(file), (await getFile(file)).name]).toEqual([type, format, sent]);
});

test('archives of one name are not mixed up, and a server that reads layers itself gets them as they are', async () => {
  const [first, second] = ['<kml>1</kml>', '<kml>2</kml>'].map((text) => pick('a.kmz', zip({ 'doc.kml': text })));
  expect([await Files.text((await getFile(first)).uri), await Files.text((await getFile(second)).uri)]).toEqual([
    '<kml>1</kml>',
    '<kml>2</kml>',
  ]);
  BackendFilePreProcessing.add('KMZ');
  // The first two records would still give their remembered answers here, whatever the server can
  // do now.
  const third = pick('a.kmz', zip({ 'doc.kml': KML }));
  expect([await getPublishFormat(third), await getFile(third)]).toEqual([undefined, third]);
});

// Of the 56 letters 47 stay, which is 50 less the three of the ending. A name of blanks counts as
// given, so createName is not asked and the name ends up undefined. The ending is looked for only
// after the last slash, so "a.b/c" yields an empty type.
test.each<[Partial<LocalFile>, Partial<LocalFile>]>([
  [
    { name: ' Plan.pdf ', type: 'application/pdf' },
    { name: 'Plan.pdf', type: 'application/pdf' },
  ],
  [{ fileName: `${'x'.repeat(56)}.PDF` }, { name: `${'x'.repeat(47)}.pdf` }],
  [{ name: 'x'.repeat(60) }, { name: 'x'.repeat(50) }],
  [{ name: '   ' }, { name: undefined }],
  [{ uri: 'file:///a/b.OGG' }, { name: 'made', type: 'audio/ogg' }],
  [{ uri: 'file:///a/b.jpg' }, { type: 'image/jpg' }],
  [{ uri: 'file:///a.b/c' }, { type: '' }],
])('%j is completed to %j', async (given, completed) => {
  const file: LocalFile = { uri: 'file:///a', ...given };
  await prepareFileForUpload(file, () => 'made');
  expect(file).toMatchObject(completed);
});

test.each([
  ['/a/Report.Final.PDF', 'pdf'],
  ['/a.b/c', null],
  ['.hidden', 'hidden'],
  ['', null],
])('the ending of "%s" is %s', (path, ending) => expect(getExtention(path)).toBe(ending));
