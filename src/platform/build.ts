import app from '../../app.json';

// Expo writes these settings into the bundle; each has to be read by its whole name.
export const build = {
  version: app.expo.version,
  bundleId: app.expo.android.package,
  deepLinkHost: process.env.EXPO_PUBLIC_DEEPLINK_HOST ?? '',
  // The emulator's name for the machine that it runs on.
  defaultServerAddress: process.env.EXPO_PUBLIC_DEFAULT_SERVER ?? '10.0.2.2:8443',
  releaseStage: process.env.EXPO_PUBLIC_RELEASE_STAGE ?? 'development',
  noCrashReports: process.env.EXPO_PUBLIC_CRASH_REPORTS === 'off',
};
