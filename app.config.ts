import type { ConfigContext, ExpoConfig } from 'expo/config';

// Android opens the app with the links of this host; which one it is belongs to the build.
const [host, port] = (process.env.EXPO_PUBLIC_DEEPLINK_HOST ?? '').split(':');
const links = { action: 'VIEW', autoVerify: true, data: [{ scheme: 'https', host, port }], category: ['BROWSABLE', 'DEFAULT'] };

/** Everything else stands in app.json. */
export default ({ config }: ConfigContext) =>
  ({ ...config, android: { ...config.android, intentFilters: host ? [links] : [] } }) as ExpoConfig;
