/*
 * Two people open the map of the same group on one server. The test speaks for their map pages:
 * what one page says goes through the app and the server and must come out as a script that the
 * other page hears.
 */
import { closePhones, openApp } from '../../scripts/testing/phone/phone';
import { startServer, type TestServer } from '../../scripts/testing/server';
import { until } from '../../scripts/testing/until';

let server: TestServer;

beforeAll(async () => void (server = await startServer()));
afterEach(closePhones);
afterAll(() => server.stop());

test('what one draws on the map, the others see', async () => {
  const [alice, grace] = await Promise.all([openApp(server, 'alice'), openApp(server, 'grace')]);
  for (const person of [alice, grace]) await person.press('Alpha Team', /^Map/);
  const [own, theirs] = await Promise.all([alice.page(), grace.page()]);
  for (const page of [own, theirs]) page.say({ type: 'loaded' });
  // A GeoJSON point names its longitude first: 4.9 east, 52.37 north.
  const geometry = { type: 'Point', coordinates: [4.9, 52.37] };
  own.say({ type: 'feature', feature: { id: 'new', geometry, properties: { type: 'text', label: 'Way in here', color: 'FF0000' } } });
  await until(() => theirs.heard().some((script) => script.includes('createFeature') && script.includes('Way in here')));
});
