import { closePhones, openApp } from '../../scripts/testing/phone/phone';
import { startServer, type TestServer } from '../../scripts/testing/server';

let server: TestServer;

beforeAll(async () => void (server = await startServer()));
afterEach(closePhones);
afterAll(() => server.stop());

test('who signs in finds all five tabs', async () => {
  const alice = await openApp(server, 'alice');
  for (const [tab, content] of [
    ['Groups and Incidents', 'Harbour Fire'],
    ['Messages', 'Select recipient, Yourself'],
    ['Map', 'Go to My Location'],
    ['Files', 'Recycle Bin'],
    ['Archive', /./],
  ] as const) {
    await alice.press(new RegExp(`^${tab}(, New Content)?$`));
    await alice.see(content);
  }
});
