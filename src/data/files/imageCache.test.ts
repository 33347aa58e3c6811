/*
 * Checks the picture cache against a running test server with a signed-in user, from the first
 * refusal to the kept copy. One spy counts the fetches throughout, so the order of the steps
 * matters.
 */
import { startServer, type TestServer } from '../../../scripts/testing/server';
import { signInApp, until } from '../../../scripts/testing/appSession';
import { LocalDatabase } from '../../net/database';
import { getCachedImage, getCachedWhiteboard } from './imageCache';

let server: TestServer;
beforeAll(async () => {
  server = await startServer();
  await signInApp(server, 'alice');
});
afterAll(() => server.stop());

const kept = (key: string) => LocalDatabase.getTable('whiteboards').get(key);

test('a picture that ten rows show is fetched once and kept, and an error in its place is not', async () => {
  const fetched = jest.spyOn(globalThis, 'fetch');
  const ask = (name: string, path: string, mayFetch?: boolean) => getCachedImage('icon', name, server.url + path, mayFetch);

  await expect(ask('a', '/version.txt', false)).rejects.toThrow('Could not get image');
  const images = await Promise.all(Array.from({ length: 10 }, () => ask('a', '/version.txt')));
  // The picture is handed out without waiting for it to be stored, so the row may appear a little
  // later.
  await until(() => kept('icon_a'));
  expect(atob(images[0].replace('data:img/jpg;base64,', ''))).toMatch(/^quelm/);
  // Another address, and fetching forbidden: only the copy kept under "icon_a" can answer.
  expect(await ask('a', '/another', false)).toBe(images[9]);
  // Counted before the failing requests below, which may fetch too.
  expect(fetched).toHaveBeenCalledTimes(1);

  await expect(ask('b', '/api/objects/dl/undefined')).rejects.toThrow();
  await expect(getCachedWhiteboard('404@object.localhost')).rejects.toThrow('This whiteboard has no picture');
  expect([await kept('icon_b'), await kept('404@object.localhost')]).toEqual([undefined, undefined]);
});
