import { closePhones, openApp } from '../../scripts/testing/phone/phone';
import { startServer, type TestServer } from '../../scripts/testing/server';

let server: TestServer;

beforeAll(async () => void (server = await startServer()));
afterEach(closePhones);
afterAll(() => server.stop());

test('whose stored data is damaged is told so, and gets to work again', async () => {
  const grace = await openApp(server, 'grace');
  grace.kill();
  for (const file of grace.device.databaseKeys.keys()) grace.device.databaseKeys.set(file, 'damaged');
  grace.open();
  await grace.see(/What had not been sent yet is lost/);
});
