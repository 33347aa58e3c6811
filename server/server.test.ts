import { startServer, type TestServer } from '../scripts/testing/server';

let server: TestServer;
beforeAll(async () => void (server = await startServer()));
afterAll(() => server?.stop());

test('logs in, connects, subscribes and hears its own message', async () => {
  const alice = await server.signIn('alice');
  expect(await alice.post('/api/session/subscribe', JSON.stringify({ presence: ['g1@group.localhost'], initial: true }))).toMatchObject({
    reply: { current: { presence: { 'bob@localhost/hh.bob': { presence: 'online', dept: 'd1@agency.localhost' } } } },
  });
  await alice.connect();
  const message = { target: 'g1@group.localhost', text: 'Hello & <welcome>', delay: '2025-01-01T12:00:00Z', broadcast: 'false' };
  expect(await alice.post('/api/groups/chat/set', message)).toMatchObject({ status: 200, reply: { success: true } });
  const echo = await alice.frame('group:g1@group.localhost:chat');
  expect(echo).toContain('stamp="2025-01-01T12:00:00Z"');
  expect(echo).toContain('from="g1@group.localhost/alice@localhost/hh.test-alice"');
});
