import appJson from '../../app.json';

/** What comes with the build. */
export const AppConfig = {
  logging: { storeActions: false },
  features: { multiGroup: false },
  client: {
    type: 'mobile',
    name: { android: 'qmandroid', ios: 'qmios' },
    api: '1',
    version: appJson.expo.version,
    versionNumber: appJson.expo.version,
  },
};
