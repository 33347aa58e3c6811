import { slice } from '../../store/slice';

/** Where a person can be. What begins with "/command/" is shown inside the main screen, below its tab bar. */
export const ROUTES = {
  login: '/login',
  loginSettings: '/advLoginSettings',
  /** With a server's id: the page that tests the connection to it. */
  servers: '/servers',
  permissions: '/permission-wizard',
  loggingIn: '/loggingIn',
  logout: '/logout',

  command: '/command',
  groups: '/command/groups',
  /** "recipient" in its query writes to that person or set. */
  chat: '/command/text',
  maps: '/command/maps',
  /** These two may name a folder or a file by its node. */
  files: '/command/files',
  archive: '/command/archive',
  /** "initialScreen" is the number of a page, "returnTo" the route that follows. */
  settings: '/command/settings',
  /** The set. */
  roster: '/command/roster',
  /** The list's name and JID. */
  teamList: '/command/TeamList',
  imageWhiteboard: '/command/imageWhiteBoard',

  /** The kind of the new set and, for a group of an incident, the incident. */
  createGroup: '/createGroup',
  /** The set. */
  editRoster: '/editRoster',
  camera: '/camera',
  uploadFile: '/uploadFile',
  /** The set in which the person was found, or "settings", and the person. */
  userProfile: '/userProfile',
} as const;

type Path = (typeof ROUTES)[keyof typeof ROUTES];
type Query = Record<string, string | number | boolean | null | undefined>;

const PATHS = Object.values(ROUTES).sort((a, b) => b.length - a.length);

// JIDs and routes stay readable, as the links of others write them.
const encode = (value: unknown) => encodeURIComponent(String(value)).replace(/%(40|2F|3A|2C)/g, decodeURIComponent);

/** The route that shows something on a screen. What has no value is left out. */
export const routeTo = (path: Path, segments: (string | number | undefined)[] = [], query: Query = {}) => {
  const place = [path, ...segments.filter((segment) => segment !== undefined && segment !== '')].join('/');
  const fields = Object.entries(query).filter(([, value]) => value !== undefined && value !== null);
  return fields.length > 0 ? `${place}/?${fields.map(([key, value]) => `${key}=${encode(value)}`).join('&')}` : place;
};

const within = (place: string, path: string) => place === path || place.startsWith(`${path}/`);

/** Whether a route leads to this screen, or to one inside it. */
export const isAt = (route: string, path: string) => within(route.split('?', 1)[0], path);

/** Which screen a route leads to, and what it says to that screen. */
export const readRoute = (route: string) => {
  const [place, query = ''] = route.split(/\?(.*)/s);
  const path = PATHS.find((known) => within(place, known));
  const segments = path ? place.slice(path.length).split('/').filter(Boolean) : [];
  return { path, segments, query: Object.fromEntries(new URLSearchParams(query)) as Record<string, string | undefined> };
};

type RouteAction =
  { type: 'SET_ROUTE'; route: string } | { type: 'SET_PREVIOUS_ROUTE'; route: string } | { type: 'INITIAL_LOGIN_COMPLETE' };

export const route = slice<string, RouteAction>(ROUTES.login, {
  SET_ROUTE: (_, action) => action.route,
  INITIAL_LOGIN_COMPLETE: () => ROUTES.groups,
});

export const previousRoute = slice<string, RouteAction>(ROUTES.login, {
  SET_PREVIOUS_ROUTE: (_, action) => action.route,
});
