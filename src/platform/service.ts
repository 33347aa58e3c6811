import * as Application from 'expo-application';
import { i18n } from '../i18n';
import { AppState } from './appState';
import { Background } from './background';
import { CrashReporter } from './crash';
import { UtilsModule } from './utils';

const referrerRead = 'referrerRead';

let isWanted = false;
/** The system lets it begin only while the app is seen. */
let isRefused = false;
let endWork: (() => void) | undefined;

const start = () => {
  try {
    Background.start('Quelmira', i18n.t('mobile:QMRunning'));
    isRefused = false;
  } catch {
    isRefused = true;
  }
};

AppState.add((state) => {
  if (state === 'active' && isWanted && isRefused) start();
});

/** The service that keeps the app running in the background. */
export const ServiceManager = {
  // The system gives the same referrer at every start, but a link counts once.
  async getReferrerUrl(): Promise<string> {
    if (await UtilsModule.getConfig(referrerRead)) return '';
    const referrer = await Application.getInstallReferrerAsync().catch(() => undefined);
    if (referrer === undefined) return '';
    await UtilsModule.saveConfig(referrerRead, '1').catch(CrashReporter.report);
    return referrer;
  },
  async startService() {
    isWanted = true;
    if (!endWork) start();
  },
  stopService(callback: () => void) {
    isWanted = false;
    // Who stops it before it has begun is ended by the system. Without work it ends by itself.
    if (endWork) Background.stop();
    endWork?.();
    endWork = undefined;
    callback();
  },
  /** The service's work. Timers run in the background only for as long as it lasts. */
  work: async (): Promise<void> => {
    endWork?.();
    if (isWanted) await new Promise<void>((resolve) => (endWork = resolve));
  },
};
