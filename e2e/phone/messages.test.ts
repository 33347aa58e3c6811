/*
 * Both tests work through phones signed in to one server that lives as long as the file. The first
 * sends a recording from one phone to another, the second changes the screen under a focused
 * field.
 */
import { closePhones, openApp } from '../../scripts/testing/phone/phone';
import { startServer, type TestServer } from '../../scripts/testing/server';

let server: TestServer;

beforeAll(async () => void (server = await startServer()));
afterEach(closePhones);
afterAll(() => server.stop());

test('a spoken message reaches the others', async () => {
  const [alice, grace] = await Promise.all([openApp(server, 'alice'), openApp(server, 'grace')]);
  for (const person of [alice, grace]) await person.press('Alpha Team', /^Messages/);
  await alice.press('Capture Audio', 'Stop');
  await alice.see('Ready to send');
  await alice.press('Send');
  // Only the beginning of the recording's name is fixed, hence the pattern.
  await grace.press(/^Play Preview, recording_/);
});

test('a menu opens also when the field that had the keyboard has gone with its screen', async () => {
  const grace = await openApp(server, 'grace');
  await grace.press('Alpha Team', 'Files');
  await grace.write('Search', 'Quay');
  await grace.press('Messages', 'Attach');
  await grace.see('Upload File');
});
