import { readFileSync } from 'node:fs';
import { closePhones, openApp } from '../../scripts/testing/phone/phone';
import { startServer, type TestServer } from '../../scripts/testing/server';

let server: TestServer;

beforeAll(async () => void (server = await startServer()));
afterEach(closePhones);
afterAll(() => server.stop());

test('a photo and a document of the phone are sent, and open again', async () => {
  const grace = await openApp(server, 'grace');
  await grace.press(/^Files/, 'Camera', 'Capture');
  await grace.write('Filename', 'Quay at night');
  await grace.press('Submit');
  await grace.press('Quay at night.jpg', 'Back');

  const notes = grace.device.share('Notes of the night.txt', 'Written on a phone');
  await grace.press('Upload');
  await grace.choose(notes);
  await grace.press('Submit', 'Notes of the night.txt');
  // The app has no page for texts, so another one shows it.
  const { type, data } = await grace.choose();
  expect(type).toBe('text/plain');
  expect(data).toMatch(/^content:/);
});

test('a file is saved where somebody wants it', async () => {
  const grace = await openApp(server, 'grace');
  await grace.press(/^Files/, 'Shift handbook.pdf', 'Download');
  const place = grace.device.share('Handbook.pdf', '');
  await grace.choose(place);
  await grace.see(/^Downloaded/);
  expect(readFileSync(grace.device.shared.get(place)!.path, 'latin1')).toMatch(/^%PDF-/);
});
