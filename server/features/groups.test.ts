/*
 * Tests groups and incidents through a running server, as three colleagues who are signed in and
 * connected. Changes go in as requests and are checked in the replies, in the frames pushed to the
 * others, or by asking for the members again. The server and its data are shared by the tests, so
 * those that change members create a set of their own.
 */
import { startServer, type Colleague, type TestServer } from '../../scripts/testing/server';

let server: TestServer;
/**
 * Undefined until beforeAll has run, so use these inside tests and hooks only.
 */
let [alice, grace, carol]: Colleague[] = [];
beforeAll(async () => {
  server = await startServer();
  [alice, grace, carol] = await Promise.all(['alice', 'grace', 'carol'].map((name) => server.signIn(name)));
  await Promise.all([alice, grace, carol].map((one) => one.connect()));
});
// The server is missing here if its start failed; the question mark keeps that first error from
// being followed by a second one.
afterAll(() => server?.stop());

const FIRE = 'd1@agency.localhost';
/**
 * Groups and incidents name the same things differently. For a group, { manager: ['alice'] }
 * becomes one entry with group, userlist ['alice@localhost'] and affiliation manager; an incident
 * has incident and members instead.
 */
const roster = (field: 'group' | 'incident', jid: string, lists: Record<string, string[]>) => ({
  data: JSON.stringify(
    Object.entries(lists).map(([affiliation, people]) => ({
      [field]: jid,
      [field === 'group' ? 'userlist' : 'members']: people.map((name) => `${name}@localhost`),
      affiliation,
    })),
  ),
});
/**
 * Asks as alice, so she must belong to the set: whoever is outside a group or incident gets an
 * empty list.
 */
const membersOf = async (jid: string) => {
  const { reply } = await alice.post('/api/requestItems', { q: JSON.stringify({ [jid]: { affiliates: 1 } }) });
  return Object.fromEntries(
    reply.query[jid].affiliates.map(({ user, affiliation }: Record<string, string>) => [user.split('@')[0], affiliation]),
  );
};
const create = async (kind: 'group' | 'incident', name: string) =>
  (await alice.post(`/api/${kind}s/create`, { dept: FIRE, name })).reply.result as { jid: string; myAffiliation?: string };

test('a group is created, joined by invitation, renamed and deleted, and each sees it at once', async () => {
  const { jid, myAffiliation } = await create('group', 'Night Watch');
  expect(myAffiliation).toBeUndefined();
  expect(await alice.frame(`group:${jid}:profile`)).not.toContain('myAffiliation');

  await alice.post('/api/groups/useraffil/set_multi', roster('group', jid, { manager: ['alice'], invited: ['grace'] }));
  expect(await grace.frame(':invites', jid)).toContain('<status>pending</status>');
  await grace.get(`/api/groups/invite/accept?jid=${jid}`);
  // Accepting closes the invitation as retracted; the place as member then shows in the frame
  // about the users.
  expect(await grace.frame(':invites', jid)).toContain('<status>retracted</status>');
  // The profile is JSON inside XML, so its quotes arrive as character references and the expected
  // text must have them too.
  expect(await grace.frame(`group:${jid}:profile`)).toContain('&#34;active&#34;:true');
  expect(await grace.frame(`group:${jid}:users`, 'xmpp:grace@localhost')).toContain('<affiliation>member</affiliation>');

  const rename = { jid, data: JSON.stringify({ name: 'Day Watch' }) };
  // Grace is a plain member by now, which is enough to see the profile but not to change it.
  expect((await grace.post('/api/groups/profile/set', rename)).reply).toEqual({
    success: false,
    reason: 'You may not change this profile',
  });
  await alice.post('/api/groups/profile/set', rename);
  expect(await grace.frame(`group:${jid}:profile`)).toContain('Day Watch');

  expect((await grace.post('/api/groups/deactivate', { group: jid, archive: 'f' })).status).toBe(400);
  await alice.post('/api/groups/deactivate', { group: jid, archive: 'f' });
  expect(await grace.frame(`group:${jid}:profile`)).toContain('&#34;active&#34;:false');
  // Ending the group also takes away the places in it, so grace is told that hers is now none.
  expect(await grace.frame(`group:${jid}:users`, 'xmpp:grace@localhost')).toContain('<affiliation>none</affiliation>');
});

test('a roster names whom it left out, keeps one manager, and lets people leave with an old list', async () => {
  const { jid } = await create('group', 'Roster');
  const change = (who: Colleague, lists: Record<string, string[]>, more = {}) =>
    who.post('/api/groups/useraffil/set_multi', { ...roster('group', jid, lists), ...more });

  // People who may not be added do not spoil the request: it succeeds, names them, and the other
  // three get their places.
  const { reply } = await change(alice, { manager: ['alice'], 'manager-assistant': ['grace'], member: ['carol', 'henry', 'frank'] });
  expect(reply).toEqual({ success: true, not_permitted_users: ['henry@localhost', 'frank@localhost'] });
  expect(await membersOf(jid)).toEqual({ alice: 'manager', grace: 'manager-assistant', carol: 'member' });

  // Alice is the only manager at this point, so she cannot leave before somebody else takes over.
  expect((await change(alice, { none: ['alice'] })).reply.reason).toBe('Roster needs a manager');
  expect((await change(carol, { member: ['bob'] })).status).toBe(400);
  // Carol's list is out of date and would promote grace, which she has no right to do. Her leaving
  // counts all the same, and grace stays manager-assistant.
  await change(carol, { manager: ['grace'], none: ['carol'] });
  expect(await membersOf(jid)).toEqual({ alice: 'manager', grace: 'manager-assistant' });
  // Naming a new manager moves the old one down: alice and grace swap places although the list
  // mentions grace alone.
  await change(alice, { manager: ['grace'] });
  expect(await membersOf(jid)).toEqual({ alice: 'manager-assistant', grace: 'manager' });
});

test('who leads an incident leads its groups, also those made by a task', async () => {
  const { jid } = await create('incident', 'Gas Leak');
  await alice.post(
    '/api/incidents/set_multi_member_affils',
    roster('incident', jid, { manager: ['alice'], 'manager-assistant': ['grace'] }),
  );
  const { task_id } = (await alice.post('/api/incidents/create_group_async', { dept: FIRE, name: 'Valves', jid })).reply;
  const status = async () => (await alice.get(`/api/task_status?task_id=${task_id}`)).reply;
  expect(await status()).toEqual({ success: true, status: 'pending' });
  // The pushed frame is the sign that the task has done its work, so the status is asked again
  // only after it. It also gives the jid of the new group, which the first reply could not
  // contain.
  const group = /group:(\S+@group\.localhost):profile/.exec(await grace.frame('Valves'))![1];
  expect(await status()).toMatchObject({ status: 'success', result: { success: true, result: { jid: group, incident: jid } } });
  // Nobody was put into this group by a roster; both places follow from those in the incident.
  expect(await membersOf(group)).toEqual({ alice: 'incident-manager', grace: 'incident-manager-assistant' });
});

test('an unused group can be kept a while longer, but not for ever', async () => {
  // Uses up the one extension that g6 has left, so a second run against the same server would fail
  // at the first expectation.
  const extend = async () => (await alice.post('/api/lifecycle/extend', { jid: 'g6@group.localhost', entity_type: 'group' })).reply;
  expect(await extend()).toMatchObject({ success: true, extensions_remaining: 0 });
  expect(await extend()).toEqual({ success: false, reason: 'The deadline of Delta Team cannot be moved again' });
  const { reply } = await alice.post('/api/lifecycle/events', { entity_jid: 'g6@group.localhost', entity_type: 'group' });
  expect(reply.items[0]).toMatchObject({ event_type: 'inactive_extended', actor_username: 'alice', metadata: { extension_days: 14 } });
});
