import { ApiEndpoints } from '../../net/endpoints';
import { fetchAccepted, fetchWrapper, get, orRefusal, post, withQuery } from '../../net/request';
import { noop } from '../../core/utils';
import { buildEndpoint } from '../../net/servers';

const SENT_AS: Record<string, string> = { prefUnits: 'pref_units', firstName: 'first_name', lastName: 'last_name' };

const serverNames = (data: object) => Object.fromEntries(Object.entries(data).map(([name, value]) => [SENT_AS[name] ?? name, value]));

const profileFields = (jid: string, data: object) => ({ jid, data: JSON.stringify(serverNames(data)) });

/** Gives the answer, a refusal too, and nothing when there is none: the caller takes that as not done. */
const ask = (path: string, fields: Record<string, string>): Promise<any> =>
  orRefusal(fetchAccepted(buildEndpoint(path), post(fields))).catch(noop);

export const ProfileApi = {
  /** What the server keeps of this user's settings, so that they follow from device to device. */
  getSettings: async <T = any>(key: string): Promise<T | undefined> =>
    (await fetchWrapper(withQuery(buildEndpoint(ApiEndpoints.USER_GET_SETTINGS), { key }), get())).body[key],

  setSettings: (key: string, data: unknown) =>
    fetchWrapper(buildEndpoint(ApiEndpoints.USER_SET_SETTINGS), post({ key, data: JSON.stringify(data) })),

  updatePassword: (jid: string, current: string, password: string): Promise<{ success: boolean; error?: string } | undefined> =>
    ask(ApiEndpoints.USER_SET_PASSWORD, { jid, current, password }),

  updateProfile: (jid: string, data: object): Promise<{ success: boolean; reason?: string } | undefined> =>
    ask(ApiEndpoints.PROFILE_UPDATE, profileFields(jid, data)),

  /** Completes when the server has accepted it. */
  sendProfile: async (jid: string, data: object, timeout?: number) => {
    await fetchAccepted(buildEndpoint(ApiEndpoints.PROFILE_UPDATE), post(profileFields(jid, data)), timeout);
  },
};
