import { CrashReporter } from '../platform/crash';
import { UtilsModule } from '../platform/utils';

/** The few values that outlive every account: server list, last user, language. */
export const Config = {
  get: (key: string) => UtilsModule.getConfig(key),
  /** Few wait for it, so a failure is reported here, too. */
  set: (key: string, value: string) => {
    const saving = UtilsModule.saveConfig(key, value);
    saving.catch(CrashReporter.report);
    return saving;
  },
};

/** Key: the address of the server whose answer the log-in page has just begun to show. It stays when the page does not survive that. */
export const SHOWN_SERVER = 'shownServer';

/** Key: somebody has been through all questions about permissions on this device. */
export const PERMISSIONS_ASKED = 'permissionsAsked';
