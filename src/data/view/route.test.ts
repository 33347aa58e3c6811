/*
 * Checks that routes are taken apart into screen, segments and query, that routeTo and readRoute
 * undo each other, and where one screen's path ends.
 */
import { isAt, readRoute, ROUTES, routeTo } from './route';

test.each([
  ['/command/text/?recipient=ann@quelm.test', ROUTES.chat, [], { recipient: 'ann@quelm.test' }],
  ['/command/files/12', ROUTES.files, ['12'], {}],
  ['/command', ROUTES.command, [], {}],
  ['/command/settings/?initialScreen=3&returnTo=/command/groups', ROUTES.settings, [], { initialScreen: '3', returnTo: '/command/groups' }],
  ['/camera/?message=Ventil%20offen?%20%26%20hei%C3%9F', ROUTES.camera, [], { message: 'Ventil offen? & heiß' }],
  ['/elsewhere', undefined, [], {}],
])('%s is read', (route, path, segments, query) => {
  expect(readRoute(route)).toEqual({ path, segments, query });
  // Compares what is read, not the text: routeTo writes the bare question mark in the camera
  // message as %3F.
  if (path) expect(readRoute(routeTo(path, segments, query))).toEqual({ path, segments, query });
});

// The query is cut off first, and a longer path must continue with a slash.
test.each([
  ['/command/files/12', ROUTES.files, true],
  ['/command/files?x=1', ROUTES.command, true],
  ['/command/filesystem', ROUTES.files, false],
  ['/command', ROUTES.files, false],
])('%s is at %s: %s', (route, path, yes) => expect(isAt(route, path)).toBe(yes));
