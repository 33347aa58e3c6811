import { AppStore } from '../../root/store';
import { updateGroups } from '../sets/records';
import { ACTION, getActionMeta, getActions, isDisabled, isOffered, type Action, type Subject } from './actionRules';
import { Bookmark, QmObject } from './itemModels';
import { FOLDER, QM_WHITEBOARD } from './objectTypes';
import { updateObjects } from './objects';
import { indexedObjects } from './selectors';
import type { ObjectRecord } from './types';

const { dispatch, getState } = AppStore;
const [MINE, OURS, THEIRS] = ['g1@group.h', 'g2@group.h', 'g3@group.h'];
const ROOTS: Record<string, number> = { [MINE]: 1, [OURS]: 2, [THEIRS]: 3 };

const place = (nodeId: number, owner: string, ...above: number[]) => ({
  nodeId,
  parentNodeId: above[0] ?? ROOTS[owner],
  owner,
  tree_path: [nodeId, ...above, ROOTS[owner]],
});
const object = (nodeId: number, owner: string, fields: Partial<ObjectRecord> = {}): ObjectRecord => ({
  jid: `o${nodeId}`,
  type: 'text/plain',
  name: `${nodeId}`,
  nodes: [place(nodeId, owner)],
  ...fields,
});

const ALL = ['view', 'change', 'copy', 'share', 'delete'].map((name) => [`objects.${name}_object`, 1]);
const share = { 'objects.change_container': 1, 'objects.view_container': 1 } as const;
const areas = { objectsInShareDefault: Object.fromEntries(ALL), objShrWithEd: Object.fromEntries(ALL) };

beforeAll(() => {
  dispatch(updateGroups(Object.fromEntries(Object.keys(ROOTS).map((jid) => [jid, { jid, rootNodeId: ROOTS[jid] }]))));
  dispatch({
    type: 'BUILD_PERMISSIONS',
    permissions: { [MINE]: { ...areas, share }, [OURS]: { ...areas, share }, [THEIRS]: areas } as never,
  });
  const shared = { shared_with: [{ shared_with: OURS, role: 'canedit' }], shared_by_info: { object_owner: MINE } };
  const objects = [
    object(10, MINE),
    object(11, MINE, { type: FOLDER, is_recycle_bin: true }),
    object(12, MINE, { nodes: [place(12, MINE, 11)] }),
    object(13, MINE, { nodes: [place(13, MINE), place(14, OURS)], ...shared }),
    object(20, OURS, { type: FOLDER }),
    object(21, OURS, { type: QM_WHITEBOARD }),
    object(22, OURS, { type: FOLDER, is_recycle_bin: true }),
  ];
  dispatch(updateObjects(Object.fromEntries(objects.map((one) => [one.jid, one]))));
});

const at = (nodeId: number) => indexedObjects(getState()).nodeId.get(nodeId)!;
const link = new Bookmark('o10', 'Link', undefined, 'https://a.test', 'bookmark', {}, 'share', 10);
const made = new QmObject(undefined, '', undefined, '');
const file = { uri: 'file:///a', name: 'a' };

const names = (actions: Action[]) => actions.map((action) => Object.keys(ACTION)[action - 1]).join(' ');
const all = Object.values(ACTION);
const menu = (subject: Subject, set: string, node: number) =>
  names(all.filter((action) => getActions(subject, set, node, new Set(all))[action]));
const offer = (subject: Subject, set: string, node: number) => {
  const meta = getActionMeta(subject, set, node);
  const offered = all.filter((action) => isOffered(meta, action));
  return [names(offered.filter((action) => !isDisabled(meta, action))), names(offered.filter((action) => isDisabled(meta, action)))];
};

const EVERYTHING = 'COPY MOVE SHARE_EDIT SHARE_READ_ONLY';

test.each<[string, () => Subject, string, number, string, string, string?]>([
  ['a file into another set', () => at(10), OURS, 2, `${EVERYTHING} SELECT`, EVERYTHING],
  ['a file into a folder there', () => at(10), OURS, 20, `${EVERYTHING} SELECT`, EVERYTHING],
  ['a file onto a whiteboard', () => at(10), OURS, 21, '', 'SHARE_EDIT SHARE_READ_ONLY'],
  ['a file into the recycle bin', () => at(10), OURS, 22, '', 'SHARE_EDIT SHARE_READ_ONLY'],
  ['a file into a set where I may not put anything', () => at(10), THEIRS, 3, '', 'SHARE_EDIT SHARE_READ_ONLY'],
  ['a file to where it lies', () => at(10), MINE, 1, 'MOVE SELECT', 'MOVE SELECT'],
  ['a file out of the recycle bin', () => at(12), OURS, 2, '', ''],
  [
    'a shared file to those who have it',
    () => at(13),
    OURS,
    2,
    'COPY SHARE_EDIT SHARE_READ_ONLY SELECT',
    'COPY SELECT',
    'SHARE_EDIT SHARE_READ_ONLY',
  ],
  ['a new object', () => made, OURS, 2, 'PUBLISH', 'PUBLISH'],
  ['a new object where nothing may be put', () => made, THEIRS, 3, '', ''],
  ['a file of this device', () => file, OURS, 20, 'PUBLISH', 'PUBLISH'],
  ['other values for a link', () => link, MINE, 1, 'MOVE SELECT PUBLISH UPDATE', 'MOVE SELECT PUBLISH UPDATE'],
])('%s', (_, subject, set, node, inMenu, offered, disabled = '') => {
  expect([menu(subject(), set, node), ...offer(subject(), set, node)]).toEqual([inMenu, offered, disabled]);
});
