/*
 * Checks how a server's answer is laid over the default capabilities, and that the set of formats
 * follows the latest tree.
 */
import { BackendFilePreProcessing, CAPABILITIES, setCapabilities } from './capabilities';
import { CapabilitiesService } from './capabilitiesService';

const service = new CapabilitiesService();
const { Groups, Incidents } = CAPABILITIES;

// A group in the defaults stays a group: true or null in its place leaves the defaults standing. A
// leaf takes whatever is given, even null.
test.each([
  ['nothing', undefined, {}],
  ['known and unknown keys', { Groups: { Invites: true, New: true }, Unknown: 1 }, { Groups: { ...Groups, Invites: true } }],
  ['a value in place of a group', { Objects: true, Groups: null }, {}],
  [
    'any kind of leaf',
    { DataLifecycle: null, Incidents: { Version: '2.0' } },
    { DataLifecycle: null, Incidents: { ...Incidents, Version: '2.0' } },
  ],
])('a server that tells %s', (_, given, changed) => {
  expect(service.prepareCapabilities(given)).toEqual({ ...CAPABILITIES, ...changed });
});

test('the formats that the server takes apart are those of its last tree', () => {
  const tell = (KML: boolean, KMZ: boolean) =>
    setCapabilities({ ...CAPABILITIES, FilePreProcessing: { KML, KMZ } })(
      () => undefined as never,
      () => undefined as never,
    );
  tell(true, false);
  expect([...BackendFilePreProcessing]).toEqual(['KML']);
  tell(false, false);
  expect(BackendFilePreProcessing.size).toBe(0);
});
