/*
 * Checks the selectors against one handmade state, and the object index against a rebuilt one. The
 * state is passed straight to the selectors and never dispatched, so each test varies it by
 * spreading its changes over a copy. The last test needs no such state: it makes random changes to
 * objects and roots and compares an indexer that has seen them all with a new one after every
 * round.
 */
import * as selectors from '../../scripts/testing/selectors';
import { LargeMap } from '../core/largeMap';
import { AppStore } from '../root/store';
import type { State } from '../store/access';
import type { MessageRecord } from './chat/message';
import { createObjectIndexer, type ObjectEntry, type ObjectIndex } from './files/objectIndex';
import type { ObjectRecord } from './files/types';
import type { SetMap } from './sets/types';

const [ME, BOB, CAT, TEAM, FIRE, DEPT] = ['me@h', 'bob@h', 'cat@h', 'g1@group.h', 'i1@incident.h', 'd1@agency.h'];
const setMap = (records: Record<string, object>) =>
  Object.fromEntries(Object.entries(records).map(([jid, set]) => [jid, { jid, ...set }])) as SetMap;

/**
 * The path runs from the node itself up to the root: node(13, 10, 1) gives [13, 10, 1], a file in
 * folder 10 below root 1.
 */
const node = (nodeId: number, parentNodeId: number, ...above: number[]) => ({
  nodeId,
  parentNodeId,
  owner: TEAM,
  tree_path: [nodeId, parentNodeId, ...above],
});
const object = (jid: string, type: string, ...nodes: ReturnType<typeof node>[]) => ({ jid, name: jid, type, nodes });

/**
 * Root 1 belongs to TEAM and root 2 to FIRE, which is TEAM's incident. That link is what brings
 * "hydrants", below root 2, into the files of the group.
 */
const start: State = {
  ...AppStore.getState(),
  me: ME,
  defaultDept: DEPT,
  activeGroups: [TEAM],
  users: setMap({ [ME]: { alias: 'Zoe' }, [BOB]: { alias: 'bob' }, [CAT]: { username: 'Cat' } }),
  groups: setMap({
    [TEAM]: { active: true, rootNodeId: 1, incident: FIRE, created: '2024' },
    'g2@group.h': { active: true, created: '2023' },
  }),
  incidents: setMap({ [FIRE]: { active: true, rootNodeId: 2 } }),
  depts: setMap({ [DEPT]: { latitude: 52.3, longitude: 4.9 } }),
  permissions: { [TEAM]: {}, [FIRE]: {} },
  affiliations: { [DEPT]: [ME, BOB, CAT].map((jid) => ({ jid, user: jid, member: jid, affiliation: 'member' })) },
  resources: {
    [`${ME}/hh.1`]: { full_jid: `${ME}/hh.1`, presence: 'online', lat: 0, lon: 5 },
    [`${CAT}/cc`]: { full_jid: `${CAT}/cc`, presence: 'available' },
  },
  myResource: 'hh.1',
  objects: new LargeMap<ObjectRecord>().with({
    folder: object('folder', 'folder', node(10, 1)),
    'Recycle Bin': object('Recycle Bin', 'folder', node(11, 1)),
    DefaultMap: object('DefaultMap', 'map', node(12, 1)),
    plan: object('plan', 'application/pdf', node(13, 10, 1)),
    old: object('old', 'application/pdf', node(14, 11, 1)),
    hydrants: object('hydrants', 'application/pdf', node(15, 2)),
  }),
};

test('a screen draws again only when something that it shows has changed', () => {
  const read = { ...selectors } as unknown as Record<string, (state: State) => unknown>;
  const names = Object.keys(read).filter((name) => !['getFiles', 'setByJid', 'setByNodeId'].includes(name));
  const changedBy = (change: Partial<State>) => {
    // Results are compared by identity, so a selector that builds an equal but new object counts
    // as changed. The start state is read again for each change, since the call before ended with
    // another state.
    const before = names.map((name) => read[name](start));
    return names.filter((name, index) => read[name]({ ...start, ...change }) !== before[index]);
  };
  expect(changedBy({ toastMsg: 'Hello', chat: { 'g2@group.h': {} } })).toEqual([]);
  // The new user is in no affiliation and no chat, so only the lookup over all sets may differ.
  const stranger = { ...start.users, 'new@h': { jid: 'new@h' } };
  expect(changedBy({ users: stranger })).toEqual(['setsByJid']);
  // A new container around the same records must not count as a change.
  expect(changedBy({ groups: { ...start.groups } })).toEqual([]);
  expect(changedBy({ permissions: { ...start.permissions, [DEPT]: {} } })).toEqual([]);
});

test('the files of a workspace and of its incident are found, but nothing deleted and no map', () => {
  // "plan" lies in a folder below root 1. "old" lies in the Recycle Bin and "DefaultMap" is a map,
  // so neither is expected, and the folders themselves are not listed either.
  expect(Object.keys(selectors.groupFiles(start)).sort()).toEqual(['hydrants', 'plan']);
});

test('a map opens at the department when nothing else has a place', () => {
  // My own resource has latitude 0 and longitude 5, and still no location is expected, so the
  // default comes from the department.
  expect(selectors.myLocation(start)).toBeUndefined();
  expect(selectors.defaultLocation(start)).toEqual({ lat: 52.3, lon: 4.9 });
});

test('messages of the sets shown together come in order, each once, and everybody hides only their own', () => {
  const message = (id: string, from: string, delay: string, rest: Partial<MessageRecord> = {}): MessageRecord => ({
    id,
    from: `${from}/hh.1`,
    to: TEAM,
    body: id,
    delay,
    type: 'text',
    ...rest,
  });
  const hide = (id: string, from: string, targetMessageId: string) => message(id, from, '2025-01-05', { type: 'hide', targetMessageId });
  // Keys such as "3" and "1" are iterated in numeric order, however they were inserted. The order
  // by time shows in "6", which has to move ahead of "3".
  const conversation = (...messages: MessageRecord[]) => Object.fromEntries(messages.map((one) => [one.id, one]));
  const chat = {
    [TEAM]: conversation(
      message('3', BOB, '2025-01-03'),
      message('1', CAT, '2025-01-01'),
      hide('h1', BOB, '3'),
      hide('h2', BOB, '1'),
      // Sent again by the writer's browser, and the same words at another device.
      message('4', BOB, '2025-01-03', { body: '3' }),
      message('5', CAT, '2025-01-01', { body: '1' }),
      message('6', CAT, '2025-01-01', { body: '1', from: `${CAT}/hh.2` }),
    ),
    [FIRE]: conversation(message('2', CAT, '2025-01-02'), message('0', CAT, '2022-01-01')),
    'g2@group.h': conversation(message('9', CAT, '2025-01-02')),
  };
  // "4" and "5" repeat the sender, time and words of "3" and "1" and drop out, while "6" comes
  // from another device and stays. BOB's hiding works on his own "3" but not on CAT's "1". "2"
  // comes from the incident's chat, and "0" is older than the group.
  const shown = selectors.filteredChat({ ...start, chat, groupFilters: { [TEAM]: [TEAM] } });
  expect(shown.map(({ id, hidden = false }) => [id, hidden])).toEqual([
    ['1', false],
    ['6', false],
    ['2', false],
    ['3', true],
  ]);
});

test('the index that follows every change is the same as one built anew, and stays as it was given out', () => {
  const follow = createObjectIndexer();
  let random = 7;
  // The same seed gives the same sequence in each run, so a failing round can be repeated. The
  // products stay below 2^53 and are therefore exact; the first step gives 7 * 16807 = 117649, and
  // pick(4) then gives 1.
  const pick = (below: number) => (random = (random * 16807) % 2147483647) % below;
  // The order within a list is not part of the comparison. Sorting a copy leaves the index itself
  // as it is.
  const byNode = (list: ObjectEntry[] = []) => [...list].sort((a, b) => Number(a.nodeId) - Number(b.nodeId));
  // Node ids are number * 10 + place, at most 11 * 10 + 1 = 111, and roots are 1 to 3, so 120 ids
  // cover them all.
  const read = ({ nodeId, parentNodeId, rootNodeId }: ObjectIndex) =>
    Array.from({ length: 120 }, (_, id) => [nodeId.get(id), byNode(parentNodeId.get(id)), byNode(rootNodeId.get(id))]);
  let objects = new LargeMap<ObjectRecord>();
  let roots: Record<number, string> = { 1: TEAM };
  for (let round = 0; round < 200; round++) {
    const last = follow(objects, roots);
    // Taken before the change, to show below that following it did not alter the lists of the
    // index given out earlier.
    const before = read(last);
    // One to four numbers from 0 to 11, possibly the same one twice.
    const changed = Array.from({ length: pick(4) + 1 }, () => pick(12));
    objects = objects.update(changed, (number) => {
      // An object gets no place, one or two, so records without nodes are covered too.
      const places = Array.from({ length: pick(3) }, (_, place) => node(number * 10 + place, pick(3) + 1, pick(2) + 1));
      return pick(4) === 0 ? undefined : object(String(number), 'text/plain', ...places);
    });
    // When both picks are equal the second key wins, which leaves FIRE as the only root.
    if (pick(5) === 0) roots = { [pick(3) + 1]: TEAM, [pick(3) + 1]: FIRE };
    expect(read(follow(objects, roots))).toEqual(read(createObjectIndexer()(objects, roots)));
    expect(read(last)).toEqual(before);
  }
});
