import { slice } from '../../store/slice';

export type RouteAction =
  { type: 'SET_ROUTE'; route: string } | { type: 'SET_PREVIOUS_ROUTE'; route: string } | { type: 'INITIAL_LOGIN_COMPLETE' };

export const ROUTES = {
  groups: '/command/groups',
  chat: '/command/text',
  maps: '/command/maps',
  files: '/command/files',
  archive: '/command/archive',
} as const;

/** The session statuses that count as connected. */
export const CONNECTED_STATES = new Set<string | undefined>(['complete', 'reconnect complete']);

export const route = slice<string, RouteAction>('/login', {
  SET_ROUTE: (_, action) => action.route,
  INITIAL_LOGIN_COMPLETE: () => ROUTES.groups,
});

export const previousRoute = slice<string, RouteAction>('/login', {
  SET_PREVIOUS_ROUTE: (_, action) => action.route,
});
