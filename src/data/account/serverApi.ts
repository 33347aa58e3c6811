import { AppConfig } from '../../core/config';
import { ApiEndpoints } from '../../net/endpoints';
import { fetchWrapper, get, post } from '../../net/request';
import { buildEndpoint } from '../../net/servers';
import { dropNulls } from '../sets/checked';
import { CAPABILITIES } from './capabilities';
import { deepMerge } from './capabilitiesService';
import type { Settings } from './slices';

export const SettingsApi = {
  /** What the server tells every client of itself and of its outside services. */
  settings: async (): Promise<Settings> => {
    const { body } = await fetchWrapper(buildEndpoint(ApiEndpoints.SETTINGS), get());
    if (body.success !== true) throw new Error(body.reason);
    const external_integrations = body.external_integrations ?? {};
    dropNulls(external_integrations);
    return { ...body, external_integrations, capabilities: deepMerge(CAPABILITIES, body.capabilities) };
  },
};

const PRESENCE_TIMEOUT = 5000;

/** Tells the server that this device has gone, which the end of its socket does not say. */
export const setOffline = async (resource: string) => {
  const { name, version } = AppConfig.client;
  const fields = { clientname: name.ios, clientver: version, resource, presence: 'offline' };
  await fetchWrapper(buildEndpoint(ApiEndpoints.SEND_PRESENCE), post(fields), 'json', PRESENCE_TIMEOUT);
};
