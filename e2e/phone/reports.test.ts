/*
 * Follows the draft of one report through every way its page can go. The test plays the page: it
 * answers the app's request for the draft with `say` and lets the page die with `end`, and each
 * new page must have the text in its HTML.
 */
import { closePhones, openApp } from '../../scripts/testing/phone/phone';
import { startServer, type TestServer } from '../../scripts/testing/server';
import { until } from '../../scripts/testing/until';

let server: TestServer;

beforeAll(async () => void (server = await startServer()));
afterEach(closePhones);
afterAll(() => server.stop());

test('a half-written report outlives its page and the swipe that takes the app away, until it is given up', async () => {
  const alice = await openApp(server, 'alice');
  const begin = async () => {
    await alice.press('Create', 'Sitrep', 'Incident report', 'Confirm');
    return alice.page();
  };
  await alice.press('Alpha Team', /^Files/);
  const form = await begin();
  alice.leave();
  await until(() => form.heard().some((script) => script.includes('askForDraft(true)')));
  form.say({ type: 'draft', data: JSON.stringify({ text: 'Smoke on the 2nd floor' }) });
  // After this end the form comes back by itself; after `end(true)` below it takes a press on
  // Retry.
  form.end(false);
  await until(async () => (await alice.page()).html.includes('Smoke on the 2nd floor'));
  (await alice.page()).end(true);
  await alice.press('Retry');
  expect((await alice.page()).html).toContain('Smoke on the 2nd floor');
  alice.swipeAway();

  alice.open();
  await alice.press(/^Files/);
  const again = await begin();
  expect(again.html).toContain('Smoke on the 2nd floor');
  await alice.press('Cancel');
  again.say({ type: 'onClose' });
  await alice.miss('Cancel');
  // Once given up, the draft must not come back in the next form.
  expect((await begin()).html).not.toContain('Smoke');
});
