import * as Application from 'expo-application';
import Storage from 'expo-sqlite/kv-store';

const referrerRead = 'referrerRead';

/** The service that keeps the app running in the background: tracking brings it, so there is nothing to wait for here. */
export const ServiceManager = {
  // The system gives the same referrer at every start, but a link counts once.
  async getReferrerUrl(): Promise<string> {
    if (await Storage.getItem(referrerRead)) return '';
    const referrer = await Application.getInstallReferrerAsync().catch(() => undefined);
    if (referrer === undefined) return '';
    await Storage.setItem(referrerRead, '1');
    return referrer;
  },
  async startService() {},
  stopService(callback: () => void) {
    callback();
  },
};
