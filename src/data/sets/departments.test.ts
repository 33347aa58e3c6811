/*
 * Checks that nulls in a fetched department tree are gone before it is flattened into names, using
 * a stubbed network reply.
 */
import { fetchDeptsTree, visibleDepartments } from './departments';

test('departments without children may say so with null', async () => {
  const fire = {
    jid: 'd1@agency.h',
    name: 'Fire',
    visible: true,
    children: [null, { jid: 'd2@agency.h', name: 'Boats', visible: true, children: null }],
  };
  // The stub serves a single call, the one that fetchDeptsTree makes.
  jest.spyOn(globalThis, 'fetch').mockResolvedValueOnce(Response.json({ success: true, departments: [fire] }));
  expect(visibleDepartments(await fetchDeptsTree())).toEqual({ 'd1@agency.h': 'Fire', 'd2@agency.h': 'Boats' });
});
