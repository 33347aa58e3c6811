import { i18n } from '../i18n';
import { CrashReporter } from '../platform/crash';
import { isOutdated } from '../platform/release';
import { UtilsModule } from '../platform/utils';
import { LoginException } from './loginErrors';

type Manager = (typeof import('./SessionManager'))['SessionManager'];

const needed: (() => Promise<boolean>)[] = [];
let manager: Manager | undefined;

/** For what warns and has no file in this layer: no session begins before it has come. `fetch` tells whether it has. */
export const neededBySession = (fetch: () => Promise<boolean>) => void needed.push(fetch);

/** All that a session needs and the log-in page does not. An alert whose file comes later would be no alert, so it comes whole. */
export const loadSession = async () => {
  const [loaded, ...others] = await Promise.all([
    import('./SessionManager').catch((error) => void CrashReporter.report(error)),
    ...needed.map((fetch) => fetch()),
  ]);
  if (!loaded || others.includes(false)) {
    // With this page nobody can sign in any more.
    if (await isOutdated()) await UtilsModule.recreateUI();
    throw new LoginException('NETWORK_ERROR', i18n.t('common:err:checkConnection'));
  }
  manager = loaded.SessionManager;
  return manager;
};

/** Nothing before the first log-in. */
export const loadedSession = () => manager;
