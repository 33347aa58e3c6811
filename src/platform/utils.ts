import * as Application from 'expo-application';
import * as Device from 'expo-device';
import { File } from 'expo-file-system';
import { ResultCode, startActivityAsync } from 'expo-intent-launcher';
import Storage from 'expo-sqlite/kv-store';
import { reloadAppAsync } from 'expo';
import { build } from './build';
import { FileError, withReasons } from './files';
import { withoutPort } from './host';

/** Device configuration, constants and facts. */
export const UtilsModule = {
  getConstants: () => ({ DISABLE_CRASH_REPORTS: build.noCrashReports, DEEPLINK_HOST: build.deepLinkHost }),

  getApplicationInfo(callback: (info: string) => void) {
    callback(
      JSON.stringify({
        osVer: Device.osVersion ?? undefined,
        platform: 'android',
        appVersionName: Application.nativeApplicationVersion ?? build.version,
      }),
    );
  },

  getConfig: async (key: string): Promise<string> => {
    try {
      return (await withReasons(() => Storage.getItem(key))) ?? '';
    } catch (error) {
      // A store for which there has never been room holds nothing.
      if (error instanceof FileError) return '';
      throw error;
    }
  },

  saveConfig: (key: string, value: string): Promise<void> => Storage.setItem(key, value),

  getServerAddress(host: string, callback: (ip: string) => void) {
    // Nothing on the phone's side of the app can look a name up: the name itself lets a connection test go on.
    callback(withoutPort(host));
  },

  /** Asks where a new file is to lie, and what it is to be called; fails when the user wants none. */
  async createFile(name: string, type: string): Promise<{ uri: string; filename: string }> {
    const { resultCode, data: uri } = await startActivityAsync('android.intent.action.CREATE_DOCUMENT', {
      type,
      category: 'android.intent.category.OPENABLE',
      extra: { 'android.intent.extra.TITLE': name },
    });
    if (resultCode !== ResultCode.Success || !uri) throw new Error('No file was made');
    // Some folders give their files numbers in place of names.
    const given = new File(uri).name;
    return { uri, filename: given.includes('.') ? given : name };
  },

  /** Starts the interface anew, as a change of the text direction needs it. */
  recreateUI: (): Promise<void> => reloadAppAsync('The text direction has changed'),
};
