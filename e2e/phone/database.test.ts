/*
 * Checks the app's database on the phone from outside: its keys are spoiled while the app is not
 * running, and the size of its file is measured before and after the cache is cleared.
 */
import { statSync } from 'node:fs';
import { closePhones, openApp } from '../../scripts/testing/phone/phone';
import { startServer, type TestServer } from '../../scripts/testing/server';
import { until } from '../../scripts/testing/until';

let server: TestServer;

beforeAll(async () => void (server = await startServer()));
afterEach(closePhones);
afterAll(() => server.stop());

test('whose stored data is damaged is told so, and gets to work again', async () => {
  const grace = await openApp(server, 'grace');
  grace.kill();
  // Done between kill and open, so the next start meets keys that no longer fit. Setting keys that
  // exist adds none to the map, so the loop over them ends.
  for (const file of grace.device.databaseKeys.keys()) grace.device.databaseKeys.set(file, 'damaged');
  grace.open();
  await grace.see(/What had not been sent yet is lost/);
});

test('who clears the cache has the room of its pictures back', async () => {
  const grace = await openApp(server, 'grace');
  const [file] = grace.device.databaseKeys.keys();
  const size = () => statSync(file).size;
  await grace.press('Alpha Team', 'Files', 'Quay.png');
  // The file has to have grown past 50,000 bytes first. Otherwise a size below 30,000 at the end
  // would not show that room was given back.
  await until(() => size() > 50_000);
  await grace.press('Groups and Incidents', 'Options', 'Log out', 'Logout and remember me');
  await grace.press('Log in as someone else', 'Settings', 'Clear Cache', 'Confirm');
  await grace.see('Cache successfully cleared');
  expect(size()).toBeLessThan(30_000);
});
