/*
 * Runs object updates, listings and retractions through the app's one store and checks the state
 * they leave behind. Before a test the store is cleared and filled with sets, permission tables
 * and marked folders. The tables differ in their rights, so the names an object ends up with show
 * which table was used and what was taken away. The later tests follow records as they are
 * completed, lose their places or are noted as loaded.
 */
import { AppStore } from '../../root/store';
import { clearNewMessages } from '../chat/slices';
import { setSitrepTypes } from '../reports/slices';
import { updateGroups, updateSites } from '../sets/records';
import { LOAD_COMPLETED, LOAD_PENDING, objectUnread, setContainersState, setLoadedObjects } from './objectSlices';
import { FOLDER, QM_SITREP, QM_WEBCAM } from './objectTypes';
import { storeListing, updateObjects } from './objects';
import type { ObjectRecord } from './types';

const { dispatch, getState } = AppStore;
const [ALPHA, BRAVO, SITE] = ['g1@group.h', 'g2@group.h', 's1@site.h'];

const rights = (...names: string[]) => Object.fromEntries(names.map((name) => [`objects.${name}_object`, 1 as const]));
/**
 * Kept apart from `rights`, which would turn `break_share` into `break_share_object`.
 */
const SHARING = { 'objects.share_object': 1, 'objects.break_share': 1 } as const;

/** In the tree of Alpha (root 1) lie a recycle bin (2), a folder that is shared (3) and the incident files (4); Bravo's root is 5. */
const place = (nodeId: number, owner = ALPHA, ...above: number[]) => ({
  nodeId,
  parentNodeId: above[0] ?? 1,
  owner,
  tree_path: [nodeId, ...above, owner === BRAVO ? 5 : owner === SITE ? 6 : 1],
});
/**
 * `marks` comes last so that it can replace the defaults: folder 9 brings its own place in Bravo's
 * tree.
 */
const folder = (nodeId: number, marks: Partial<ObjectRecord>): ObjectRecord => ({
  jid: `folder${nodeId}`,
  type: FOLDER,
  name: 'Folder',
  nodes: [place(nodeId)],
  ...marks,
});
/**
 * The owner named here is in no set that `beforeEach` stores, so rights can only come from Bravo's
 * share and its role.
 */
const shared = (role: string) => ({ shared_by_info: { object_owner: 'other@group.h' }, shared_with: [{ shared_with: BRAVO, role }] });

// The folders must come last. `updateObjects` works out rights at the moment of storing, from the
// sets, report types and permissions that the state holds by then.
beforeEach(() => {
  dispatch({ type: 'CLEAR_STATE' });
  dispatch(updateGroups({ [ALPHA]: { jid: ALPHA, rootNodeId: 1 }, [BRAVO]: { jid: BRAVO, rootNodeId: 5 } }));
  dispatch(updateSites({ [SITE]: { jid: SITE, archiveNodeId: 6 } }));
  // Only `form-sitrep` makes a plain report. The second type has no `form_type`, so it counts as a
  // form and takes its rights from `formObjectsInShare`.
  dispatch(setSitrepTypes([{ jid: 'plain', form_type: 'form-sitrep' }, { jid: 'form' }]));
  const areas = {
    objectsInShareDefault: { ...rights('view', 'change'), ...SHARING },
    objectsInArchiveDefault: rights('view'),
    objectsInIncResources: rights('copy'),
    formObjectsInShare: rights('submit'),
    objShrWithEd: { ...rights('view', 'change'), ...SHARING },
    objShrWithRo: { ...rights('change', 'list') },
  };
  // Groups have no archive.
  const { objectsInArchiveDefault: _, ...ofGroup } = areas;
  dispatch({ type: 'BUILD_PERMISSIONS', permissions: { [ALPHA]: ofGroup, [BRAVO]: ofGroup, [SITE]: areas } });
  const folders = [
    folder(2, { is_recycle_bin: true }),
    folder(3, { shared_with: [{ shared_with: 'x', role: 'canedit' }] }),
    folder(4, { is_incident_shared_files: true }),
    folder(9, { is_recycle_bin: true, nodes: [place(9, BRAVO)] }),
  ];
  dispatch(updateObjects(Object.fromEntries(folders.map((one) => [one.jid, one]))));
});

// Rights of several places add up: node 20 has the path 20, 4, 1 and gives `copy_object` through
// the incident folder, node 21 has the path 21, 6 and adds `view_object` from the archive. A bin
// above takes `change_object` away, a shared folder above takes both sharing rights, while sharing
// the object itself takes none. Lent and binned leaves `list_object`, which only `objShrWithRo`
// holds, though the role is `canedit`. Without a place there are no rights.
test.each<[string, Partial<ObjectRecord>, string]>([
  ['in a set', { nodes: [place(20)] }, 'break_share change_object share_object view_object'],
  [
    'shared itself',
    { nodes: [place(20)], shared_with: [{ shared_with: BRAVO, role: 'x' }] },
    'break_share change_object share_object view_object',
  ],
  ['in the recycle bin', { nodes: [place(20, ALPHA, 2)] }, 'break_share share_object view_object'],
  ['below a shared folder', { nodes: [place(20, ALPHA, 3)] }, 'change_object view_object'],
  ['among the files of an incident', { nodes: [place(20, ALPHA, 4)] }, 'copy_object'],
  ['in an archive', { nodes: [place(20, SITE)] }, 'view_object'],
  ['in two places', { nodes: [place(20, ALPHA, 4), place(21, SITE)] }, 'copy_object view_object'],
  ['a form', { nodes: [place(20)], type: QM_SITREP, sitreptype: 'form' }, 'submit_object'],
  ['a plain report', { nodes: [place(20, ALPHA, 3)], type: QM_SITREP, sitreptype: 'plain' }, 'change_object view_object'],
  ['lent for editing', { nodes: [place(20, BRAVO)], ...shared('canedit') }, 'break_share change_object share_object view_object'],
  ['lent and thrown away', { nodes: [place(20, BRAVO, 9)], ...shared('canedit') }, 'list_object'],
  [
    'lent to an archive in which it was listed last',
    {
      nodes: [place(20), place(21, SITE)],
      parentNodeId: 6,
      shared_by_info: { object_owner: ALPHA },
      shared_with: [{ shared_with: SITE, role: 'readonly' }],
    },
    'break_share change_object share_object view_object',
  ],
  ['lent to others', { nodes: [place(20, 'other@group.h')], ...shared('canedit') }, ''],
  ['an upload that waits', { pending: true }, ''],
])('what I may do with an object that is %s', (_, fields, expected) => {
  dispatch(updateObjects({ o1: { jid: 'o1', type: 'text/plain', name: 'a.txt', ...fields } }));
  const names = Object.keys(getState().objects.get('o1')!.permissions!).map((name) => name.replace('objects.', ''));
  expect(names.sort().join(' ')).toBe(expected);
});

// Node 12 is unknown when the object is stored, so nothing marks it as a bin yet. The object is
// missing from the listing but was stored since the connection was last lost, so `storeListing`
// keeps it and works out its rights again once the bin is in the store.
test('what is thrown away while the list of files is on its way cannot be changed', () => {
  const bin = folder(12, { is_recycle_bin: true });
  dispatch(updateObjects({ o1: { jid: 'o1', type: 'text/plain', name: 'a.txt', nodes: [place(20, ALPHA, 12)] } }));
  dispatch(storeListing({ files: { 1: [bin] }, timestamps: { [ALPHA]: '2027-01' }, listed: [ALPHA] }));
  // The array makes the name one key. As a plain string its dot would be read as a path into a
  // nested object, and the check would pass whatever the rights are.
  expect(getState().objects.get('o1')!.permissions).not.toHaveProperty(['objects.change_object']);
});

test('objects get the form in which the screens expect them', () => {
  const camera = (uri: string): ObjectRecord => ({ jid: uri, type: QM_WEBCAM, name: uri, uri, nodes: [place(20)] });
  const resources = folder(4, { is_incident_shared_files: true, name: 'Shared Files' });
  // Has to precede the update, which marks an object as read when the store has no `_read` for it.
  dispatch(objectUnread('b%C3%A9'));
  const objects = Object.fromEntries([camera('a%'), camera('b%C3%A9'), resources].map((object) => [object.jid, object]));
  dispatch(updateObjects(objects));
  const stored = getState().objects;
  // `a%` is no valid escape, so decoding throws and the address stays as it came.
  expect([stored.get('a%'), stored.get('b%C3%A9')]).toMatchObject([
    { uri: 'a%', _read: true },
    { uri: 'bé', _read: false },
  ]);
  expect(stored.get('folder4')!.name).toBe('Incident Resources');
  // The same camera a second time: its stored record now has a `_read` field, and that alone makes
  // the new one false, though the old value was true.
  dispatch(updateObjects({ 'a%': camera('a%') }));
  expect(getState().objects.get('a%')!._read).toBe(false);
});

test('an object stays as long as it lies somewhere', () => {
  const nodes = [place(20), place(21, BRAVO)];
  dispatch(updateObjects({ o1: { jid: 'o1', type: 'text/plain', name: 'a', nodes, ...shared('canedit') } }));
  // Each entry is a node with the JID and owner of what lay there. Losing Bravo's place also
  // removes Bravo from `shared_with`, while the place in Alpha keeps the object alive.
  dispatch({ type: 'RETRACT_NODES', payload: { nodes: [[21, ['o1', BRAVO]]] } });
  expect(getState().objects.get('o1')).toMatchObject({ nodes: [nodes[0]], shared_with: [], shared_by_info: {} });
  dispatch({
    type: 'RETRACT_NODES',
    payload: {
      nodes: [
        [20, ['o1', ALPHA]],
        [99, [undefined, undefined]],
      ],
    },
  });
  expect(getState().objects.get('o1')).toBeUndefined();
});

test('what has been loaded and announced is remembered by container', () => {
  // The later time wins for announcements: Alpha keeps 2027-02 although its files were loaded as
  // of 2027-01, and Bravo's 2026-12 moves up to 2027-01.
  dispatch(setContainersState({ [ALPHA]: { objectNotifications: '2027-02' }, [BRAVO]: { objectNotifications: '2026-12' } }));
  dispatch(setLoadedObjects({ [ALPHA]: '2027-01', [BRAVO]: '2027-01', [`${SITE}/archive`]: '2027-01' }));
  expect(getState().containerState).toMatchObject({
    [ALPHA]: { objects: '2027-01', objectNotifications: '2027-02' },
    [BRAVO]: { objects: '2027-01', objectNotifications: '2027-01' },
  });
  // Only the archive has to be loaded again afterwards; the share containers stay completed.
  dispatch({ type: 'UNSYNC_STATE' });
  expect(getState().objectsLoading).toEqual({ [ALPHA]: LOAD_COMPLETED, [BRAVO]: LOAD_COMPLETED, [`${SITE}/archive`]: LOAD_PENDING });
  const before = new Date().toISOString();
  dispatch(clearNewMessages([ALPHA]));
  // ISO times in UTC sort as text. Equality is allowed because both can fall in the same
  // millisecond.
  expect(getState().containerState[ALPHA].chatNotifications! >= before).toBe(true);
  expect(getState().containerState[BRAVO].chatNotifications).toBeUndefined();
});
