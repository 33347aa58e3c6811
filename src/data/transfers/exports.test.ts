/*
 * Exports and opens files against a test server, with the app's own store and file layer. Choosing
 * a place to save is replaced: createFile hands out an address in one known folder. Results are
 * read in three places, namely the download entries in the store, the notices on screen and the
 * files written. The tests share one session, so settings that slow down or cut off the server are
 * put back at the end.
 */
import { signInApp, until } from '../../../scripts/testing/appSession';
import { startServer, type TestServer } from '../../../scripts/testing/server';
import { Files } from '../../platform/files';
import { toasts } from '../../platform/overlays';
import { UtilsModule } from '../../platform/utils';
import { AppStore } from '../../root/store';
import { documents } from '../files/folders';
import { fetchFiles } from '../sets/itemQuery';
import type { SetRecord } from '../sets/types';
import { ServiceRegistry } from '../services';
import { DownloadState } from './downloadService';
import { exportBaseImage, exportImageWithAnnotations, exportKmzFeatureLayer, exportRawFile, exportSitrep, exportZip } from './exports';
import { openObject } from './objectFiles';
import { uploadFile } from './uploadFile';

const { dispatch, getState } = AppStore;
/**
 * With an empty name it gives the folder with its slash, whose length is used below to cut paths
 * down to names.
 */
const target = (name: string) => `file:///documents/out/${name}`;

let server: TestServer;
const notices = () => toasts.entries().map(({ value }) => value);
/**
 * Taken before the spy is set; otherwise the replacement would call itself without end.
 */
const { createFile } = UtilsModule;
const created = jest.spyOn(UtilsModule, 'createFile').mockImplementation(async (name, type) => {
  const { filename } = await createFile(name, type);
  return { uri: target(filename), filename };
});

beforeAll(async () => {
  server = await startServer();
  await signInApp(server, 'alice');
  await server.control('taskTime', { milliseconds: 0 });
});
afterAll(() => server.stop());

/**
 * Entries are keyed by the node id as a string, so node 7 is found under '7'.
 */
const stateOf = (id: string) => getState().downloads.details[id]?.state;
/** The first bytes tell what a file is. */
const beginning = async (name: string) => Buffer.from(await Files.read(target(name), 0, 4)).toString('latin1');

test('everything can be saved in the form that people expect, under a name that says what it is', async () => {
  const root = getState().groups['g1@group.localhost'].rootNodeId!;
  const { files } = await fetchFiles({ 'g1@group.localhost': { rootNodeId: root } as SetRecord });
  const all = Object.values(files).flat();
  const find = (name: string) => {
    const { jid, type, uri } = all.find((one) => one.name === name)!;
    // The fixed time makes the dated names predictable. The node id is built from the name because
    // it keys both the download entry and the folder on the device; exports of the same object
    // below get ids of their own so that they do not collide.
    return { jid, type, uri, name, modified: '2024-03-05T14:07', nodeId: `${name} 1` };
  };

  // A photo that was cut on its way is a JPEG.
  await Files.write('file:///documents/roof', Uint8Array.of(0xff, 0xd8, 0xff, 0xe0));
  // The name says PNG, while content and type say JPEG. The export takes its type from the ending
  // of the address and not from the name, so Roof.jpg is expected.
  const { data } = await uploadFile({ uri: 'file:///documents/roof', name: 'Roof.png', type: 'image/jpeg' });

  // They run side by side, so separate transfers must not disturb one another.
  await Promise.all([
    dispatch(exportBaseImage(find('Quay.png'), false)),
    dispatch(exportBaseImage({ ...find('Quay.png'), nodeId: 'cut', name: 'Roof.png', uri: data?.url }, false)),
    dispatch(exportBaseImage({ ...find('Quay.png'), nodeId: 'best' }, true)),
    dispatch(exportImageWithAnnotations({ ...find('Quay.png'), nodeId: 'drawn' })),
    dispatch(exportSitrep(find('Hydrants.kml'))),
    dispatch(exportKmzFeatureLayer({ ...find('Hydrants.kml'), nodeId: 'kmz' })),
    dispatch(exportRawFile({ ...find('Warehouse 12.pdf'), type: undefined })),
    dispatch(exportZip({ nodeId: root, name: 'Alpha Team' })),
  ]);
  const saved = (await Files.list('file:///documents/out')).map(({ path }) => path.slice(target('').length));
  // The report keeps the whole old name and ends in .kml.pdf, whereas the KMZ export strips .kml
  // first. A KMZ is a ZIP archive, hence the same first bytes as for the packed folder.
  expect(Object.fromEntries(await Promise.all(saved.map(async (name) => [name, await beginning(name)])))).toEqual({
    '2024-03-05_Quay.png': '\x89PNG',
    '2024-03-05_Roof.jpg': '\xFF\xD8\xFF\xE0',
    '2024-03-05_Quay_Base.jpg': '\xFF\xD8\xFF\xE0',
    '2024-03-05_Quay_Annot.jpg': '\xFF\xD8\xFF\xE0',
    '05-MAR-2024_14-07Hydrants.kml.pdf': '%PDF',
    '05-MAR-2024_14-07Hydrants.kmz': 'PK\x03\x04',
    'Warehouse 12.pdf': '%PDF',
    'Alpha Team.zip': 'PK\x03\x04',
  });
  // A set with a single value shows that no transfer ended in another state.
  expect(new Set(Object.values(getState().downloads.details).map(({ state }) => state))).toEqual(new Set([DownloadState.COMPLETED]));
});

test('what fails says why and leaves no file, and what is cancelled goes without a word', async () => {
  const file = { nodeId: 7, name: 'Plan.pdf', uri: 'f/plan.pdf' };
  const fail = async () => {
    // The export handles its own errors, so this does not throw; the outcome has to be read from
    // the state and the notices.
    await dispatch(exportRawFile(file));
    return [stateOf('7'), ...notices()];
  };
  await server.control('spoil', { path: '/api/objects/dl/f/plan.pdf', status: 404, reason: 'It has been deleted' });
  expect(await fail()).toEqual([DownloadState.ERROR, 'It has been deleted']);
  // Status 0 stands for no answer at all, which has to give the advice about the connection
  // instead of a reason from the server.
  await server.control('spoil', { path: '/api/objects/dl/f/plan.pdf', status: 0 });
  expect(await fail()).toEqual([DownloadState.ERROR, 'Unable to reach the server. Check your connection and try again.']);
  const full = [DownloadState.ERROR, 'There is no room left on this device.'];
  jest.spyOn(Files, 'write').mockRejectedValueOnce(new DOMException('Failed to write blobs', 'DataError'));
  expect(await fail()).toEqual(full);
  // Leaves 2000 - 1900 = 100 bytes, which has to give the same text as the failed write above.
  const storage = { estimate: async () => ({ quota: 2000, usage: 1900 }) };
  Object.defineProperty(globalThis, 'navigator', { value: { storage }, configurable: true });
  expect(await fail()).toEqual(full);
  // Works because the property was defined as configurable; later steps then run without the small
  // quota.
  Reflect.deleteProperty(globalThis, 'navigator');
  // Without a target the export stops before it touches the download entry, which still shows the
  // previous failure. Hence the check for the text alone.
  created.mockRejectedValueOnce(new Error());
  expect(await fail()).toContain('Failed to save');
  // A stored file keeps its path between exports, so a remnant would be taken for the whole file
  // next time.
  expect(await Files.list(`${documents()}/7`)).toEqual([]);

  const before = notices();
  // Slows the server down so that the cancellation arrives while the transfer is under way.
  await server.control('pace', { milliseconds: 200 });
  const transfer = dispatch(exportRawFile(file));
  // The entry still says ERROR from the last run, so this waits until the new one has begun.
  await until(() => stateOf('7') === DownloadState.PROCESSING);
  ServiceRegistry.Download.terminate('7');
  // Resolves although the transfer was cut off: the export removes its entry and shows nothing.
  await transfer;
  expect([getState().downloads.tasks.includes('7'), notices()]).toEqual([false, before]);
  await server.control('pace', { milliseconds: 0 });
});

test('a file that has been looked at is there without a connection, and its name leads nowhere else', async () => {
  const open = jest.spyOn(Files, 'open').mockResolvedValue();
  const object = { jid: '9@object.localhost', name: '../../other', uri: 'f/plan.pdf' };
  await openObject({ object });
  await server.control('unreachable', { unreachable: true });
  // The second opening has no server to ask, so it has to find the file that the first one left.
  await openObject({ object });
  // The slashes in the name and the @ in the jid become underscores, so the name stays one step
  // below the folder of its object.
  const path = `${documents()}/9_object.localhost/.._.._other`;
  expect(open.mock.calls).toEqual([
    [path, object],
    [path, object],
  ]);
  await expect(openObject({ object: { ...object, name: 'unseen' } })).rejects.toThrow();
  await server.control('unreachable', { unreachable: false });

  // The log-out ends it: what comes late opens for nobody.
  const late = openObject({ object: { ...object, name: 'late' } });
  // Without an id all running transfers are cut off. The late opening still resolves, and the
  // count stays at the two from before.
  ServiceRegistry.Download.terminate();
  await late;
  expect(open).toHaveBeenCalledTimes(2);
});
