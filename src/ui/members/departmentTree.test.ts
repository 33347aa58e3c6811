/*
 * Checks searching, filtering, ticking and opening of the department tree on one small fixture: a
 * region with a fire department, which has a station below it, and a police department without
 * children. The tree is shared by the tests, so the functions must not change it.
 */
import { deepFilter, holdsAll, pathsTo, toggleBranch, type ShownDepartment } from './departmentTree';

const tree = [
  {
    jid: 'region',
    name: 'Region',
    children: [
      { jid: 'fire', name: 'Fire', visible: true, children: [{ jid: 'north', name: 'Station 3', alias: 'North', number_of_users: 12 }] },
      { jid: 'police', name: 'Police', visible: true },
    ],
  },
];

/**
 * Flattens the result, parents first: "/" marks a department shown for what lies below it, "!" one
 * that fits the search itself.
 */
const names = (nodes: ShownDepartment[]): string[] =>
  nodes.flatMap(({ jid, highlight, toggled, children }) => [`${jid}${toggled ? '/' : ''}${highlight ? '!' : ''}`, ...names(children)]);

// "station" finds nothing because the alias "North" is searched instead of the name "Station 3";
// "12" fits the number of users, which has to be equal.
test.each([
  ['', ['region', 'fire', 'north', 'police']],
  ['nor', ['region/', 'fire/', 'north!']],
  ['station', []],
  ['12', ['region/', 'fire/', 'north!']],
  ['region', ['region!']],
  ['fire', ['region/', 'fire!']],
])('a search for "%s" finds %j', (search, found) => expect(names(deepFilter(tree, search))).toEqual(found));

test('what the filter refuses goes with all below it; what it only makes unpickable stays', () => {
  expect(names(deepFilter(tree, '', ({ jid }) => jid !== 'fire'))).toEqual(['region', 'police']);
  // Police is refused for having no children, while fire stays for the sake of north.
  const [region] = deepFilter(tree, '', (node) => {
    if (node.jid === 'north') return true;
    node.visible = false;
    return node.children.length > 0;
  });
  expect(names([region])).toEqual(['region', 'fire', 'north']);
  expect(region.children[0].visible).toBe(false);
  expect(tree[0].children[0].visible).toBe(true);
});

test('a branch is ticked only when everything in it is selected', () => {
  const [region] = deepFilter(tree, '');
  const all = toggleBranch(region, new Set());
  expect([...all]).toEqual(['region', 'fire', 'north', 'police']);
  // North is selected below the region, so the whole branch is let go and only "other" remains.
  expect(toggleBranch(region, new Set(['north', 'other']))).toEqual(new Set(['other']));
  expect(holdsAll(region, all)).toBe(true);
  expect(holdsAll(region, new Set(['north', 'police']))).toBe(true);
  // Police has nothing below it, and is not selected.
  expect(holdsAll(region, new Set(['fire']))).toBe(false);
  expect(holdsAll(region, new Set())).toBe(false);
});

test('the way down to what is selected is open', () => {
  expect(pathsTo(tree, new Set(['north']))).toEqual(['region', 'fire']);
  expect(pathsTo(tree, new Set(['region']))).toEqual([]);
});
