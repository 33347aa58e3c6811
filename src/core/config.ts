import appJson from '../../app.json';

/** What comes with the build. */
export const AppConfig = {
  logging: { storeActions: false },
  features: { multiGroup: false },
  /** Goes before the user's name in the push-to-talk password; the same for every app of a deployment. */
  pttPasswordSalt: process.env.EXPO_PUBLIC_PTT_PASSWORD_SALT ?? '',
  client: {
    type: 'mobile',
    name: { android: 'qmandroid', ios: 'qmios' },
    api: '1',
    version: appJson.expo.version,
    versionNumber: appJson.expo.version,
  },
};
