import { mapValues, merge, pickBy } from '../../core/utils';
import { LocalDatabase } from '../../net/database';
import { fetchWithTimeout } from '../../net/request';
import { ServerRegistry, type ServerEntry, type ServerMap } from '../../net/servers';
import type { State, Thunk } from '../../store/access';
import { STORE_REHYDRATE } from '../../store/rehydrate';
import { clearAllNewMessages } from '../chat/slices';
import { setContainersState } from '../files/objectSlices';
import { clearAllNewFiles } from '../files/slices';
import { removeConfiguration } from '../pushToTalk/adapter';
import { clearAllNewGroups } from '../sets/clearNewGroups';
import { ProfileApi } from './profileApi';
import type { ExternalIntegration, LoginCredentials, Settings } from './slices';

export const setServer = (server: string | null) => {
  ServerRegistry.setServer(server);
  return { type: 'SET_SERVER' as const, server };
};
export const setSettings = (settings: Partial<Settings>) => ({ type: 'SET_SETTINGS' as const, settings });
export const setLoginCredentials = (username = '', touched = false) => ({
  type: 'SET_LOGIN_CREDENTIALS' as const,
  loginCredentials: { username, touched } satisfies LoginCredentials,
});
const updateExternalIntegrations = (externalIntegration: ExternalIntegration) => ({
  type: 'UPDATE_EXTERNAL_INTEGRATIONS' as const,
  externalIntegration,
});
const removeExternalIntegration = (externalIntegrationType: string, externalIntegrationId: string | number) => ({
  type: 'REMOVE_EXTERNAL_INTEGRATION' as const,
  externalIntegrationType,
  externalIntegrationId,
});
export const setStatusColors = (statusColors: { value: string; color?: string }[]) => ({
  type: 'SET_STATUS_COLORS' as const,
  statusColors,
});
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
  dispatch(setServers(getState().servers));
};
export const addServer = (serverData: ServerEntry & { id: string }) => ({ type: 'ADD_SERVER' as const, serverData });
export const removeServer = (serverId: string) => ({ type: 'REMOVE_SERVER' as const, serverId });
export const editServer = (serverId: string, serverData: Partial<ServerEntry>) => ({ type: 'EDIT_SERVER' as const, serverId, serverData });

/** Marks what is in the store as out of date, from `timestamp` on. Containers with unseen files keep their cursors unless forced. */
export const unsyncState =
  (timestamp: string, force = false): Thunk =>
  (dispatch, getState) => {
    const { newFiles, containerState } = getState();
    if (Object.keys(containerState).length > 0) {
      const containers = mapValues(containerState, (cursors, key) =>
        key in newFiles && !force ? cursors : { ...cursors, objectNotifications: timestamp, chatNotifications: timestamp },
      );
      dispatch(setContainersState(containers));
      void LocalDatabase.setContainerState(containers);
      void LocalDatabase.setUnread(newFiles);
    }
    dispatch({ type: 'UNSYNC_STATE', data: { timestamp } });
  };

/**
 * Lays what the server keeps of this user's settings over the slices that it names; every other slice stays the same object.
 * Tells whether it did.
 */
export const syncStore = (): Thunk<Promise<boolean>> => async (dispatch, getState) => {
  try {
    const saved = (await ProfileApi.getSettings('mobile')) ?? {};
    const slices = getState();
    const restored = mapValues(
      pickBy(saved, (_, key) => key in slices),
      (value, key) => merge({}, { value: slices[key as keyof State] }, { value }).value,
    );
    dispatch({ type: STORE_REHYDRATE, payload: { ...slices, ...restored } });
    return true;
  } catch {
    return false;
  }
};

/** Follows what the server says of its outside services. */
export const updateSettingsExtIntegration =
  (externalIntegration: ExternalIntegration, change: string): Thunk =>
  (dispatch, getState) => {
    const { type, id } = externalIntegration;
    if (change === 'new_integration') dispatch(updateExternalIntegrations(externalIntegration));
    if (change === 'remove_integration' && getState().settings.external_integrations?.[type]) {
      dispatch(removeExternalIntegration(type, id));
      if (getState().pushToTalk.configuration?.integration === id) dispatch(removeConfiguration());
    }
  };

export const clearAllNotifications = (): Thunk => (dispatch) => {
  dispatch(clearAllNewGroups());
  dispatch(clearAllNewFiles());
  dispatch(clearAllNewMessages());
};

/** The version text of a host that is one of our servers. */
export const testConnection = async (host: string) => {
  const { body } = await fetchWithTimeout(`https://${host}/version.txt`, {}, 10_000);
  return body.startsWith('quelm') ? body : undefined;
};
