/*
 * Checks which places of files count as news, for pushes (newAmongPushed), for listings
 * (newInListing) and for what is unmarked again. The tables call these functions directly with a
 * hand-made `state`, while the later tests send pushes through receiveFiles into the real store.
 * Most outcomes hang on whether a set has been listed: if so, an unknown place is new, and if not,
 * only dates and node numbers can tell.
 */
import { AppStore } from '../../root/store';
import type { State } from '../../store/access';
import { LOAD_COMPLETED, setContainersState } from '../files/objectSlices';
import type { ObjectEntry } from '../files/objectIndex';
import { receiveFiles } from '../files/receive';
import { setTrackedNodes } from '../files/slices';
import type { NodeId, ObjectNode, ObjectRecord } from '../files/types';
import type { FileListing } from '../sets/itemQuery';
import { newAmongPushed, newInListing, whilePlacing } from './files';

/**
 * PUMPS belongs to no incident here and BOATS to FLOOD, which matters for files that an incident
 * lends to its groups.
 */
const [FIRE, FLOOD, PUMPS, BOATS] = ['i1@incident.h', 'i2@incident.h', 'g1@group.h', 'g2@group.h'];
/**
 * The cursor of all four sets: a file created before it counts as old as long as its set has not
 * been listed.
 */
const SEEN = '2027-01-02';
const lent = { is_incident_shared_files: true };
/** Of a set that is not mine. */
const OTHERS = 'g9@group.h';
/**
 * Created and last changed before SEEN, so neither date can make such a file news.
 */
const long = { created: '2026', modified: '2026' };

afterEach(() => void AppStore.dispatch({ type: 'CLEAR_STATE' }));

/**
 * `path` runs from the parent up to the root. The node itself comes first in `tree_path`:
 * place(PUMPS, 13, 12, 10) lies in folder 12 under root 10 and has the path [13, 12, 10].
 */
const place = (owner: string, nodeId: NodeId, ...path: NodeId[]): ObjectNode => ({
  owner,
  nodeId,
  parentNodeId: path[0],
  tree_path: [nodeId, ...path],
});
/**
 * By default a file of somebody else that is newer than SEEN. Every file is called `plan` unless
 * `rest` says otherwise, so pushes of it in one test concern the same object.
 */
const file = (nodes: ObjectNode[], rest: Partial<ObjectRecord> = {}): ObjectRecord => ({
  jid: 'plan',
  name: 'Plan',
  type: 'application/pdf',
  created: '2027-01-03',
  modified: '2027-01-03',
  modified_by: 'bob@h',
  nodes,
  ...rest,
});
/**
 * Stands for the index from before the push. Its keys must be numbers, as in `tree_path`, or no
 * folder would be found.
 */
const known = (entries: Record<string, Partial<ObjectRecord>>) =>
  new Map(Object.entries(entries).map(([node, record]) => [Number(node), record as ObjectEntry]));

/**
 * FIRE and PUMPS have been listed, FLOOD and BOATS have not. OTHERS has no permissions, so its
 * places are passed over but still count when the newest place is sought.
 */
const state: State = {
  ...AppStore.getState(),
  me: 'me@h',
  groups: { [PUMPS]: { jid: PUMPS, rootNodeId: 10 }, [BOATS]: { jid: BOATS, rootNodeId: 20, incident: FLOOD } },
  incidents: { [FIRE]: { jid: FIRE, rootNodeId: 30 }, [FLOOD]: { jid: FLOOD, rootNodeId: 40 } },
  permissions: Object.fromEntries([FIRE, FLOOD, PUMPS, BOATS].map((jid) => [jid, { share: { 'objects.view_container': 1 as const } }])),
  containerState: Object.fromEntries([FIRE, FLOOD, PUMPS, BOATS].map((jid) => [jid, { objectNotifications: SEEN }])),
  objectsLoading: { [FIRE]: LOAD_COMPLETED, [PUMPS]: LOAD_COMPLETED },
};

// The old files in BOATS show how hasJustCome decides. Places 19 and 21 make 21 the newest, so it
// has just been shared; with 21 and 91 it was there before. A single place proves nothing, and a
// change in 2999 counts as a fresh edit. PUMPS has been listed, so there the unknown place 11 is
// enough.
test.each<[string, ObjectRecord, string[], object]>([
  ['in two sets is new in both', file([place(PUMPS, 11, 10), place(BOATS, 21, 20)]), [PUMPS, BOATS], { [PUMPS]: [11], [BOATS]: [21] }],
  [
    'that an incident lends to its groups is new in these alone',
    file([place(FIRE, 32, 31, 30), place(PUMPS, 32, 31, 10)]),
    [FIRE, PUMPS],
    { [PUMPS]: [32] },
  ],
  [
    'that an incident of which no file is known lends to its groups is new in these alone',
    file([place(FLOOD, 42, 41, 40), place(BOATS, 22, 21, 20)]),
    [FLOOD, BOATS],
    { [BOATS]: [22] },
  ],
  ['in a recycle bin is not new', file([place(PUMPS, 13, 12, 10)]), [PUMPS], {}],
  ['that is old and has changed is not new in a set that was never listed', file([place(BOATS, 21, 20)], { created: '2026' }), [BOATS], {}],
  [
    'that is old and has been shared is new in a set that was never listed',
    file([place(OTHERS, 19, 10), place(BOATS, 21, 20)], long),
    [BOATS],
    { [BOATS]: [21] },
  ],
  ['that is old and has been shared with others is not new there', file([place(BOATS, 21, 20), place(OTHERS, 91, 90)], long), [BOATS], {}],
  [
    'that is old and shared, and has just changed, is not new there',
    file([place(OTHERS, 19, 10), place(BOATS, 21, 20)], { ...long, modified: '2999' }),
    [BOATS],
    {},
  ],
  ['that is old and has been shared is new in one that was', file([place(PUMPS, 11, 10)], { created: '2026' }), [PUMPS], { [PUMPS]: [11] }],
])('a pushed file %s', (_, object, sets, news) => {
  // Each set gets a push of its own with all the places. A place is noted only from the push of
  // its owner, which keeps it from being listed twice.
  const pushed = sets.map((jid) => ({ node: `group:${jid}:objects?type=share`, object }));
  expect(newAmongPushed(pushed, new Set(), known({ 31: lent, 12: { is_recycle_bin: true } }) as never, state)).toEqual(news);
});

// `objectsLoading` is emptied below, so PUMPS counts as listed only if its root 10 is in `files`.
// The last file is newer than SEEN, but the store has it with the same `modified`.
test.each<[string, Partial<State>, ObjectRecord, NodeId[]]>([
  ['has been shared while nothing was pushed', { files: { 10: ['map'] } }, file([place(PUMPS, 11, 10)], { modified: '2026' }), [11]],
  ['was there at the start and has not changed since', {}, file([place(PUMPS, 11, 10)], { modified: '2026' }), []],
  ['has changed since', {}, file([place(PUMPS, 11, 10)]), [11]],
  [
    'was looked at last',
    { files: { 10: ['plan'] }, objects: AppStore.getState().objects.with({ plan: file([place(PUMPS, 11, 10)]) }) },
    file([place(PUMPS, 11, 10)]),
    [],
  ],
])('of a listing a file that %s', (_, before, object, news) => {
  const listing: FileListing = { files: { 10: [object] }, timestamps: {}, listed: [PUMPS] };
  // The set has an entry even when nothing is new, because the result starts with an empty list
  // for each set asked for.
  expect(newInListing(listing, [PUMPS], { ...state, objectsLoading: {}, ...before })).toEqual({ [PUMPS]: news });
});

test('a new file that is thrown away takes its mark along', () => {
  const { dispatch, getState } = AppStore;
  const bin = file([place(PUMPS, 12, 10)], { jid: 'bin', type: 'folder', is_recycle_bin: true });
  dispatch({ type: 'UPDATE_OBJECTS', objects: { bin } });
  dispatch(setTrackedNodes({ [PUMPS]: [11, 14] }));
  // The push does not say that folder 12 is a bin; that comes from the store. Only 11 lies in it,
  // so 14 keeps its mark.
  dispatch(receiveFiles([{ node: `group:${PUMPS}:objects?type=share`, object: file([place(PUMPS, 11, 12, 10)]) }]));
  expect(getState().newFiles).toEqual({ [PUMPS]: [14] });
});

test('an old file that is shared with several sets within a moment is new in each, though none was ever listed', () => {
  const { dispatch, getState } = AppStore;
  dispatch({ type: 'BUILD_PERMISSIONS', permissions: state.permissions });
  dispatch(setContainersState(state.containerState));
  const places = [place(OTHERS, 9, 8), place(PUMPS, 11, 10), place(BOATS, 21, 20)];
  const push = (set: string, count: number) => ({
    node: `group:${set}:objects?type=share`,
    object: file(places.slice(0, count), long),
  });
  // The file gains a place from push to push. In the first, 11 is the highest number and so has
  // just come; judged by the final three places it would lose to 21. This is why the places of
  // each push have to be kept.
  dispatch(receiveFiles([push(PUMPS, 2), push(PUMPS, 3), push(BOATS, 3)]));
  expect(getState().newFiles).toEqual({ [PUMPS]: [11], [BOATS]: [21] });
});

test('what I put elsewhere myself is no news to me, nor what lies in it', async () => {
  const folder = file([place(BOATS, 21, 20)], { jid: 'folder', type: 'folder' });
  // whilePlacing finds the content of the folder through this index: 22 has 21 as its parent, so
  // `plan` is covered together with `folder`.
  AppStore.dispatch({ type: 'UPDATE_OBJECTS', objects: { folder, plan: file([place(BOATS, 22, 21, 20)]) } });
  const pushed = [{ node: `group:${PUMPS}:objects?type=share`, object: file([place(PUMPS, 12, 11, 10)]) }];
  const tell = () => newAmongPushed(pushed, new Set(), known({}) as never, state);
  expect(tell()).toEqual({ [PUMPS]: [12] });
  expect(await whilePlacing('folder', async () => tell())).toEqual({});
  // The places stay no news for ten seconds after the answer. That note is kept outside the store
  // and outlives CLEAR_STATE, so a test placed after this one would get no news of `plan` within
  // that time.
  expect(tell()).toEqual({});
});
