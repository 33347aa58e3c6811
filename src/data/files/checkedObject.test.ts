/*
 * Feeds odd objects to checkedObjects, each followed by a sound one; a row holds what is given and
 * what should be left of it, or undefined when it is dropped.
 */
import { checkedObjects } from './checkedObject';

const plan = { jid: '5@object.h', name: 'Plan' };
/**
 * Has the path and owner that a place needs; { nodeId: 8 } lacks both and goes.
 */
const node = { nodeId: 7, parentNodeId: 1, owner: 'g1@group.h', tree_path: [7, 1] };

test.each([
  [
    { ...plan, name: 7 },
    { ...plan, name: '7' },
  ],
  [
    { ...plan, name: {} },
    { ...plan, name: '' },
  ],
  [
    { ...plan, uri: 5, modified: [], latitude: 'north', longitude: '4.9', data: 'x' },
    { ...plan, uri: null, modified: null, latitude: null, longitude: 4.9 },
  ],
  [
    { ...plan, nodes: [node, { nodeId: 8 }, null], shared_with: 'all' },
    { ...plan, nodes: [node], shared_with: [] },
  ],
  [{ ...plan, name: null }, undefined],
  [{ ...plan, jid: '__proto__' }, undefined],
  ['Plan', undefined],
])('%j is taken as %j, and the next one as it is', (given, object) =>
  expect(checkedObjects([given, { ...plan }])).toEqual(object ? [object, plan] : [plan]),
);
