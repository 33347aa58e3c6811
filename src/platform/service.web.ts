/** The service that keeps the app running in the background. A page has none, and no install referrer either. */
export const ServiceManager = {
  getReferrerUrl: async (): Promise<string> => '',
  async startService() {},
  stopService(callback: () => void) {
    callback();
  },
  work: () => Promise.resolve(),
};
