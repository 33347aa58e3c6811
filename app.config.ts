import type { ConfigContext, ExpoConfig } from 'expo/config';
import { AndroidConfig, withAndroidManifest, withAndroidStyles, withMainApplication } from 'expo/config-plugins';

// Android opens the app with the links of this host; which one it is belongs to the build.
const [host, port] = (process.env.EXPO_PUBLIC_DEEPLINK_HOST ?? '').split(':');
const links = { action: 'VIEW', autoVerify: true, data: [{ scheme: 'https', host, port }], category: ['BROWSABLE', 'DEFAULT'] };

/** Android lets an app record the screen only while a service of its own runs. Live video would be heard in the earpiece, like a call. */
const VIDEO_OPTIONS = `
    com.oney.WebRTCModule.WebRTCModuleOptions.getInstance().apply {
      enableMediaProjectionService = true
      val loudspeaker = android.media.AudioAttributes.Builder()
        .setUsage(android.media.AudioAttributes.USAGE_MEDIA)
        .setContentType(android.media.AudioAttributes.CONTENT_TYPE_SPEECH)
        .build()
      audioDeviceModule = org.webrtc.audio.JavaAudioDeviceModule.builder(this@MainApplication)
        .setAudioAttributes(loudspeaker)
        .createAudioDeviceModule()
    }`;

/** The system's dialogs are as dark as the app, whatever the phone's own colours are: a white one blinds at night. */
const DARK_DIALOGS = `
    androidx.appcompat.app.AppCompatDelegate.setDefaultNightMode(androidx.appcompat.app.AppCompatDelegate.MODE_NIGHT_YES)`;

const REQUESTS = `
    com.facebook.react.modules.network.OkHttpClientProvider.setOkHttpClientFactory(app.quelmira.background.HttpClients)`;

const withFirstSteps = (config: ExpoConfig) =>
  withMainApplication(config, (project) => {
    const start = 'super.onCreate()';
    const { contents } = project.modResults;
    if (!contents.includes(start)) throw new Error(`The Android project has no "${start}" any more`);
    project.modResults.contents = contents.replace(start, start + REQUESTS + DARK_DIALOGS + VIDEO_OPTIONS);
    return project;
  });

/** While the app starts its window is as dark as the app. Otherwise it shows the template's picture. */
const withDarkStart = (config: ExpoConfig) =>
  withAndroidStyles(config, (project) => {
    const parent = { name: 'Theme.App.SplashScreen', parent: 'AppTheme' };
    const [name, value] = ['android:windowBackground', '@color/activityBackground'];
    project.modResults = AndroidConfig.Styles.assignStylesValue(project.modResults, { add: true, name, value, parent });
    return project;
  });

/** Whether anything opens a link of such a kind, Android tells only an app that has said that it will ask. */
const withQuestions = (config: ExpoConfig) =>
  withAndroidManifest(config, (project) => {
    const intent = ['tel', 'mailto'].map((scheme) => ({
      action: [{ $: { 'android:name': 'android.intent.action.VIEW' } }],
      data: [{ $: { 'android:scheme': scheme } }],
    }));
    project.modResults.manifest.queries.push({ intent });
    return project;
  });

/** The layers of a map can lie at addresses without encryption. The app's own clients refuse these all the same. */
const withClearText = (config: ExpoConfig) =>
  withAndroidManifest(config, (project) => {
    AndroidConfig.Manifest.getMainApplicationOrThrow(project.modResults).$['android:usesCleartextTraffic'] = 'true';
    return project;
  });

/** Everything else stands in app.json. */
export default ({ config }: ConfigContext) =>
  [withFirstSteps, withDarkStart, withQuestions, withClearText].reduce<ExpoConfig>((changed, change) => change(changed), {
    ...config,
    android: { ...config.android, intentFilters: host ? [links] : [] },
  } as ExpoConfig);
