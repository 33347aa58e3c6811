/*
 * Checks the order of a folder's files, the marks on new files, and the carousel, the last two
 * through the app's real store. The tests share that store and compare whole slices of it. The
 * test of an opened file therefore relies on the one before it having left no marks.
 */
import { AppStore } from '../../root/store';
import { handleViewFile } from './actions';
import type { ObjectEntry } from './objectIndex';
import { FOLDER } from './objectTypes';
import { sortFiles } from './ordering';
import {
  clearNewFiles,
  createCarousel,
  navigateNextCarousel,
  navigatePrevCarousel,
  setTrackedNodes,
  toggleSwipeMode,
  trackContainer,
  untrackNewNodes,
} from './slices';

const { dispatch, getState } = AppStore;

/**
 * The retracted entry and the default map must not appear in any result. The file "Inbox" comes
 * first among the files in every order, although its date lies between the other two; an unknown
 * order or a missing folder gives the same result as "date".
 */
const entries = [
  { name: 'Recycle Bin', type: FOLDER, created: '1' },
  { name: 'Banana', created: '3' },
  { name: 'Inbox', created: '4' },
  { name: 'apple', created: '5' },
  { name: 'Old', retracted: true },
  { name: 'Map', is_default_map: true },
  { name: 'b', type: FOLDER, created: '2' },
  { name: 'Incident Resources', type: FOLDER, is_incident_shared_files: true, created: '6' },
  { name: 'Inbox', type: FOLDER, created: '7' },
] as unknown as ObjectEntry[];

test.each([
  [7, 'alpha', 'Inbox apple Banana'],
  [7, 'alpha-desc', 'Inbox Banana apple'],
  [7, 'date', 'Inbox Banana apple'],
  [7, 'date-desc', 'Inbox apple Banana'],
  [7, 'unknown', 'Inbox Banana apple'],
  [undefined, 'alpha', 'Inbox Banana apple'],
])('files of folder %s in the order "%s" come after the folders, and the bin comes last', (folder, order, files) => {
  const names = sortFiles(entries, folder, order).map(({ name }) => name);
  expect(names.join(' ')).toBe(`Inbox Incident Resources b ${files} Recycle Bin`);
});

test('the marks on new files follow what is seen, and a container without a named file stays marked', () => {
  dispatch(trackContainer('a'));
  dispatch(setTrackedNodes({ b: [1, 2], c: [] }));
  // Node 1 is named again but kept once, and the list just given goes in front: [3, 1], then the 2
  // from before.
  dispatch(setTrackedNodes({ b: [3, 1] }));
  expect(getState().newFiles).toEqual({ a: [], b: [3, 1, 2] });
  dispatch(
    untrackNewNodes([
      [1, [undefined, 'b']],
      [2, [undefined, 'b']],
      [9, [undefined, 'a']],
    ]),
  );
  // An empty list takes no marks away: b keeps 3. The container a, with no file to name, is gone
  // afterwards.
  dispatch(setTrackedNodes({ a: [], b: [] }));
  expect(getState().newFiles).toEqual({ b: [3] });
  dispatch(clearNewFiles('b'));
  expect(getState().newFiles).toEqual({});
});

test('whoever has opened a file has seen it at all its places', () => {
  const places = [
    { nodeId: 1, parentNodeId: 10, owner: 'a', tree_path: [1, 10] },
    { nodeId: 2, parentNodeId: 20, owner: 'b', tree_path: [2, 20] },
  ];
  dispatch({ type: 'UPDATE_OBJECTS', objects: { plan: { jid: 'plan', name: 'Plan', type: 'application/pdf', nodes: places } } });
  dispatch(setTrackedNodes({ a: [1, 3], b: [2] }));
  // Opened as node 2 of b, the plan loses its mark as node 1 of a too. Node 3 is none of its
  // places and stays.
  dispatch(handleViewFile('b', 2));
  expect(getState().newFiles).toEqual({ a: [3] });
});

test('the carousel stops at both ends', () => {
  dispatch(createCarousel([4, 5], 5));
  dispatch(toggleSwipeMode());
  // Position 1 is already the last of two, so the index stays; likewise the second step back below
  // starts from 0 and stays there.
  dispatch(navigateNextCarousel(1));
  expect(getState().carousel).toEqual({ files: [4, 5], index: 1, isSwipeMode: false });
  dispatch(navigatePrevCarousel(1));
  dispatch(navigatePrevCarousel(0));
  expect(getState().carousel).toEqual({ files: [4, 5], index: 0, isSwipeMode: true });
});
