import { build } from './build';
import { savedAddress } from './browserFiles';
import { deviceOs } from './device';
import { lookUpHost, withoutPort } from './host';

/** How the files end that the app makes. Others are known by the name that they have. */
const ENDINGS: Record<string, string[] | undefined> = {
  'image/jpeg': ['.jpg', '.jpeg'],
  'image/png': ['.png'],
  'image/gif': ['.gif'],
  'application/pdf': ['.pdf'],
  'application/zip': ['.zip'],
  'application/vnd.google-earth.kmz': ['.kmz'],
};

const withEnding = (name: string, type: string) => {
  const endings = ENDINGS[type] ?? [''];
  return endings.some((ending) => name.toLowerCase().endsWith(ending)) ? name : name + endings[0];
};

/** Device configuration, constants and facts. */
export const UtilsModule = {
  getConstants: () => ({
    DISABLE_CRASH_REPORTS: build.noCrashReports,
    // Links to this app are links to the page that it runs in.
    DEEPLINK_HOST: build.deepLinkHost || (globalThis.location?.host ?? ''),
  }),

  getApplicationInfo(callback: (info: string) => void) {
    callback(JSON.stringify({ osVer: deviceOs, platform: 'web', appVersionName: build.version }));
  },

  getConfig: async (key: string): Promise<string> => localStorage.getItem(key) ?? '',

  saveConfig: async (key: string, value: string): Promise<void> => localStorage.setItem(key, value),

  getServerAddress(host: string, callback: (ip: string) => void) {
    lookUpHost(withoutPort(host)).then(callback);
  },

  /** A new file that the user can find: what is copied to its address goes to the browser's downloads. */
  async createFile(name: string, type: string): Promise<{ uri: string; filename: string }> {
    const filename = withEnding(name, type);
    return { uri: savedAddress(filename, type), filename };
  },

  /** Starts the interface anew, as a change of the text direction needs it. */
  recreateUI: async (): Promise<void> => {
    // A link that nobody has followed yet would get lost.
    const { launchUrl } = globalThis as { launchUrl?: string };
    if (launchUrl) location.replace(launchUrl);
    else location.reload();
  },
};
