import { AppConfig } from '../core/config';
import { Config, SHOWN_SERVER } from '../core/deviceConfig';
import { noop } from '../core/utils';
import { setSettings } from '../data/account/actions';
import { NO_POLICY, UpgradePolicyActions } from '../data/account/upgradePolicy';
import { untilAnswered } from '../net/question';
import { isRefusal, RequestError } from '../net/request';
import { ServerRegistry } from '../net/servers';
import { AppState } from '../platform/appState';
import { dispatch, type AppAction } from '../store/access';
import { AuthApi } from './sessionApi';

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

/** A server that does not know the question, or answers it in a way that cannot be read, has answered, too. */
const isAnswer = (error: unknown) => !(error instanceof RequestError) || error.status === 200 || isRefusal(error);
const orNothing = (error: unknown) => {
  if (!isAnswer(error)) throw error;
  return undefined;
};

const getLegacyPublicServerSettings = async () => {
  const policy = UpgradePolicyActions.updatePolicy(NO_POLICY);
  const status = await AuthApi.getResetPasswordStatus().catch(orNothing);
  return [policy, setSettings({ allowResetPassword: status?.password_reset_is_allowed === true })];
};

const SURVIVED_MS = 500;

/** A server that anybody may have chosen can keep the page busy without end. The next start has to know which one it was. */
const showAnswer = async (address: string, show: () => void) => {
  await Config.set(SHOWN_SERVER, address).catch(noop);
  show();
  const strikeOut = () => {
    clearTimeout(timer);
    leaving.remove();
    void Config.set(SHOWN_SERVER, '');
  };
  const timer = setTimeout(strikeOut, SURVIVED_MS);
  // A page that is left sooner, or loaded anew, has survived it too.
  const leaving = AppState.add(strikeOut);
};

let checked: string | undefined;

/** Somebody waits at the log-in page: its single sign-ons would be missing for as long. */
const LONGEST_PAUSE = 5000;

/** Learns how the current server wants to be signed in to, however long that takes. What a server says of itself belongs to no log-in. */
export const preLoginCheck = async (isOpen = () => true) => {
  const address = ServerRegistry.getServer()?.address;
  // What the former server has said must not count for this one.
  if (address !== checked) {
    dispatch(setSettings({ oidProviders: [], allowResetPassword: false }));
    dispatch(UpgradePolicyActions.updatePolicy(NO_POLICY));
  }
  checked = address;
  const isWanted = () => isOpen() && ServerRegistry.getServer()?.address === address;
  let isTold = false;
  const ask = async (question: () => Promise<AppAction[]>) => {
    const actions = await untilAnswered(question, isWanted, LONGEST_PAUSE).catch(() => []);
    if (!address || actions.length === 0) return;
    await showAnswer(address, () => {
      if (isWanted() && !isTold) actions.forEach((action) => dispatch(action));
    });
  };

  let older: Promise<void> | undefined;
  await ask(async () => {
    try {
      return await getPublicServerSettings();
    } catch (error) {
      // A server that fails may all the same answer the older question, until it answers this one.
      if (isAnswer(error) || (error as RequestError).status) older ??= ask(getLegacyPublicServerSettings);
      if (!isAnswer(error)) throw error;
      await older;
      return [];
    }
  });
  isTold = true;
};
