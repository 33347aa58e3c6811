import { AppConfig } from '../core/config';
import { setSettings } from '../data/account/actions';
import { NO_POLICY, UpgradePolicyActions } from '../data/account/upgradePolicy';
import { RequestError } from '../net/request';
import { ServerRegistry } from '../net/servers';
import type { Thunk } from '../store/access';
import { AuthApi } from './sessionApi';

const currentAddress = () => ServerRegistry.getServer()?.address;

const getPublicServerSettings = async () => {
  const { allowResetPassword, oidProviders, clientDownload, ...given } = await AuthApi.preLogin();
  const download = clientDownload?.[AppConfig.client.name.android];
  const policy = UpgradePolicyActions.updatePolicy({
    downloadURL: download?.external_link ?? download?.internal_link ?? null,
    minVersion: given.minVersion ?? null,
    maxVersion: given.maxVersion ?? null,
    futureVersion: given.futureVersion ?? null,
    effectiveDate: given.effectiveDate ?? null,
    supportedAppIds: given.supportedAppIds ?? null,
  });
  return [setSettings({ allowResetPassword, oidProviders }), policy];
};

/** For servers that do not know the question, or answer it in a way that cannot be read. */
const getLegacyPublicServerSettings = async () => {
  const policy = UpgradePolicyActions.updatePolicy(NO_POLICY);
  const status = await AuthApi.getResetPasswordStatus().catch(() => undefined);
  return [policy, setSettings({ allowResetPassword: status?.password_reset_is_allowed === true })];
};

let checked: string | undefined;

/** Learns how the current server wants to be signed in to. Never fails, and tells whether the server has answered. */
export const preLoginCheck = (): Thunk<Promise<boolean>> => async (dispatch) => {
  const address = currentAddress();
  // The former server's sign-on must not be offered for this one.
  if (address !== checked) dispatch(setSettings({ oidProviders: [] }));
  checked = address;
  let answered = true;
  const actions = await getPublicServerSettings().catch((error) => {
    answered = !(error instanceof RequestError) || error.status !== undefined;
    return getLegacyPublicServerSettings();
  });
  if (currentAddress() === address) actions.forEach((action) => dispatch(action));
  return answered;
};
