/*
 * Makes the actions that the account slices answer to. Most are plain objects, but setServer and
 * setServers also pass their value to ServerRegistry. Adding, removing or editing a server changes
 * the store alone, so syncServers has to be dispatched afterwards to hand the new list to the
 * registry.
 */
import { fetchWithTimeout } from '../../net/request';
import { ServerRegistry, type ServerEntry, type ServerMap } from '../../net/servers';
import type { Thunk } from '../../store/access';
import type { LoginCredentials, Settings } from './slices';

/**
 * The registry learns of the server when the action is made, not when it is dispatched, so an
 * action that is never dispatched leaves the two apart.
 */
export const setServer = (server: string | null) => {
  ServerRegistry.setServer(server);
  return { type: 'SET_SERVER' as const, server };
};
export const setSettings = (settings: Partial<Settings>) => ({ type: 'SET_SETTINGS' as const, settings });
/**
 * The slice replaces its whole value with this, so a call without arguments wipes the remembered
 * name.
 */
export const setLoginCredentials = (username = '', touched = false) => ({
  type: 'SET_LOGIN_CREDENTIALS' as const,
  loginCredentials: { username, touched } satisfies LoginCredentials,
});
export const setStatusColors = (statusColors: { value: string; color?: string }[]) => ({
  type: 'SET_STATUS_COLORS' as const,
  statusColors,
});
/**
 * The ipType is itself the name of the settings field that is written.
 */
export const setIPSettings = (ipType: 'localIP' | 'serverIP', ip: string) => ({ type: 'SET_IP_SETTINGS' as const, ipType, ip });
export const setMapMode = (mode: number) => ({ type: 'SET_MAP_MODE' as const, payload: { mode } });
export const preventAffiliationFlashMessages = (prevent: boolean) => ({ type: 'PREVENT_AFFILIATION_FLASH_MESSAGES' as const, prevent });
export const setOSVer = (osver: string) => ({ type: 'SET_OS_VER' as const, osver });
export const setPlatform = (platform: string) => ({ type: 'SET_PLATFORM' as const, platform });
export const setAppVersion = (appVersion: string) => ({ type: 'SET_APP_VERSION' as const, appVersion });
export const clearState = () => ({ type: 'CLEAR_STATE' as const });

export const setServers = (servers?: ServerMap) => {
  ServerRegistry.setServers(servers);
  return { type: 'SET_SERVERS' as const, servers };
};
/** Keeps the changed list on the device. */
export const syncServers = (): Thunk => (dispatch, getState) => {
  // The list is read at dispatch, so the changes have to be dispatched before this.
  dispatch(setServers(getState().servers));
};
export const addServer = (serverData: ServerEntry & { id: string }) => ({ type: 'ADD_SERVER' as const, serverData });
export const removeServer = (serverId: string) => ({ type: 'REMOVE_SERVER' as const, serverId });
export const editServer = (serverId: string, serverData: Partial<ServerEntry>) => ({ type: 'EDIT_SERVER' as const, serverId, serverData });

/** The version text of a host that is one of our servers. */
export const testConnection = async (host: string) => {
  const { body } = await fetchWithTimeout(`https://${host}/version.txt`, {}, 10_000);
  // Another host may answer this path with a page of its own, so the start of the text decides. A
  // request that rejects is not caught here.
  return body.startsWith('quelm') ? body : undefined;
};
