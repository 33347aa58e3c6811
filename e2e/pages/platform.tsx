/*
 * Makes the platform modules reachable from outside the page and renders a screen on which their
 * dialogs, notices, camera and web page can appear. The object platform is put on globalThis as
 * soon as the module loads. Its show function selects what the Platform component displays, and
 * what the camera and the inner page report goes through hear into the heard list. Platform has to
 * be mounted before show has any effect.
 */
import { useEffect, useRef, useState } from 'react';
import { Animated, Text, View } from 'react-native';
import { Alert } from '../../src/platform/alert';
import { AudioDeviceManager } from '../../src/platform/audioDevices';
import { BackKey } from '../../src/platform/backKey';
import { Camera, useCameraDevice } from '../../src/platform/camera';
import { DatabaseModule } from '../../src/platform/database';
import { DeviceLocationModule } from '../../src/platform/deviceLocation';
import { describePicture } from '../../src/platform/exif';
import { Files } from '../../src/platform/files';
import { OpenIdClient } from '../../src/platform/openid';
import { NotificationService, NotifyModule } from '../../src/platform/notify';
import { Permissions, requestPermission } from '../../src/platform/permissions';
import { redrawPicture } from '../../src/platform/pictures';
import { showToast } from '../../src/platform/toast';
import { getUserMedia } from '../../src/platform/webrtc';
import { WebPage, type WebPageHandle } from '../../src/platform/webPage';
import { Dialogs } from '../../src/ui/Dialogs';
import { Notices } from '../../src/ui/Notices';

/**
 * Lives as long as the module and is only ever appended to here, so older entries remain when the
 * view changes.
 */
const heard: unknown[] = [];

/** What the tests reach from outside: the platform's functions, and a list of what they have told. */
const platform = {
  Alert,
  AudioDeviceManager,
  BackKey,
  DatabaseModule,
  DeviceLocationModule,
  Files,
  NotificationService,
  NotifyModule,
  OpenIdClient,
  Permissions,
  describePicture,
  getUserMedia,
  redrawPicture,
  requestPermission,
  showToast,
  heard,
  // The void keeps the new length of the list from being returned to the caller.
  hear: (value: unknown) => void heard.push(value),
  // Does nothing until Platform is mounted and puts its state setter here.
  show: (_view: 'camera' | 'page' | 'nothing') => {},
  zoom: new Animated.Value(1),
};

declare global {
  // The type is taken from the export of this same module, so platform has to stay exported under
  // that name.
  var platform: typeof import('./platform').platform;
}
globalThis.platform = platform;
export { platform };

const Scanner = () => {
  const device = useCameraDevice('back');
  // Without a back camera a text takes the place of the view, so its absence can be seen on the
  // page.
  if (!device) return <Text style={{ color: 'white' }}>No camera</Text>;
  // Only the first code of a reading is heard. The pattern expects at least one; an empty list
  // would throw here.
  return <Camera device={device} zoom={platform.zoom} onCodesRead={([{ value }]) => platform.hear(value)} style={{ flex: 1 }} />;
};

/**
 * The script runs while the page is being parsed and reports document.compatMode, which is
 * "CSS1Compat" when the doctype has taken effect and "BackCompat" when it has not.
 */
const html = `<!doctype html><title>Inner</title><body style="color: white">Inner page
<script>ReactNativeWebView.postMessage('first script ' + document.compatMode)</script>`;

const InnerPage = () => {
  // Lets onLoad run a script in the loaded page. That script reads window.count, so the message is
  // "count 1" only if startScript has run in the same page before.
  const page = useRef<WebPageHandle>(null);
  return (
    <WebPage
      title="A page"
      ref={page}
      html={html}
      startScript="window.count = 1"
      onLoad={() => page.current?.run('ReactNativeWebView.postMessage("count " + window.count)')}
      onMessage={platform.hear}
    />
  );
};

const Platform = () => {
  const [view, show] = useState<'camera' | 'page' | 'nothing'>('nothing');
  useEffect(() => {
    // React keeps the setter the same for the life of the component, so one assignment after
    // mounting is enough.
    platform.show = show;
  }, []);
  return (
    <View style={{ flex: 1 }}>
      {view === 'camera' && <Scanner />}
      {view === 'page' && <InnerPage />}
      <Dialogs />
      <Notices />
    </View>
  );
};
export default Platform;
