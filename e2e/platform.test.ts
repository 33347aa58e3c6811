/*
 * Runs the platform layer in a real Chromium page and checks what the rest of an app would notice
 * of it: dialogs, notices, storage, sound, positions, permissions, camera, embedded pages and
 * microphones. One browser serves the whole file, while each test gets its own context, so stored
 * data and granted permissions do not pass from one test to the next. The tests reach the code
 * through a global `platform` in the page. Callbacks there report with `hear`, and the tests wait
 * for the reports in `platform.heard` and compare them in the order they came.
 */
import type { Browser, BrowserContext, Page } from 'playwright-core';
import { showCode } from '../scripts/testing/camera';
import type { AudioDevice } from '../src/platform/audioDevices';
import { launchChromium } from '../scripts/testing/chromium';
import { openPage } from '../scripts/testing/page';
import { LONGEST_STEP } from '../scripts/testing/until';

let browser: Browser;
let context: BrowserContext;
let page: Page;

beforeAll(async () => void (browser = await launchChromium()));
afterAll(() => browser.close());
beforeEach(async () => {
  context = await browser.newContext({ viewport: { width: 412, height: 915 } });
  page = await context.newPage();
  await openPage(page, 'e2e/pages/platform.tsx');
});
afterEach(() => context.close());

/** What the page has been told, once it is that much. */
const heard = async (count: number) => {
  await page.waitForFunction((least) => platform.heard.length >= least, count);
  return page.evaluate(() => platform.heard);
};

test('dialogs wait for each other, and each gets an answer', async () => {
  await page.evaluate(() => {
    const { Alert, BackKey, hear } = platform;
    // This handler must stay silent while a dialog is open. Only the last Escape, with both
    // dialogs answered, may reach it; an earlier 'back' would spoil the expected order.
    BackKey.add(() => hear('back'));
    Alert.alert('Leave?', 'Changes are lost', [
      { text: 'Stay', style: 'cancel', onPress: () => hear('stay') },
      { text: 'Leave', onPress: () => hear('leave') },
    ]);
    Alert.alert('Allow?', '', [{ text: 'Ok', onPress: () => hear('ok') }], { cancelable: false });
  });
  await page.getByRole('alertdialog', { name: 'Leave?' }).waitFor();
  // Escape counts as the button with the style 'cancel', hence 'stay' as the first report. The
  // second dialog, which is not cancelable, gives no report for Escape and waits for its button.
  await page.keyboard.press('Escape');
  const second = page.getByRole('alertdialog', { name: 'Allow?' });
  await second.waitFor();
  // A browser closes a dialog by force when Escape is pressed again and again: the app has to open it anew.
  for (let press = 0; press < 3; press++) await page.keyboard.press('Escape');
  await second.getByRole('button', { name: 'Ok' }).click();
  await page.keyboard.press('Escape');
  expect(await heard(3)).toEqual(['stay', 'ok', 'back']);
});

test('a notice lies above the dialog that opens with it', async () => {
  // It stays until its picture is taken.
  await page.clock.install({ time: 0 });
  // With the clock standing still, no timer can take the notice away before the first picture.
  await page.clock.pauseAt(LONGEST_STEP);
  await page.evaluate(() => {
    platform.showToast('Saved');
    platform.Alert.alert('Leave?');
  });
  await page.getByRole('alertdialog').waitFor();
  const notice = page.getByRole('status').getByText('Saved');
  // The clip is the middle of the 412 pixel wide page: 156 + 100 / 2 = 206.
  const place = () => page.screenshot({ clip: { x: 156, y: 95, width: 100, height: 40 } });
  const withNotice = await place();
  await page.clock.resume();
  await notice.waitFor({ state: 'hidden' });
  // A notice under the dialog would still count as visible to a locator. Comparing pixels tells
  // more: had the dialog covered it, the pictures with and without it would be equal.
  expect(withNotice.equals(await place())).toBe(false);
});

test('what an account and its files hold is there again after a restart', async () => {
  await page.evaluate(async () => {
    const { DatabaseModule, Files } = platform;
    await DatabaseModule.initialize('ann');
    await DatabaseModule.createTable('settings', 'CREATE TABLE settings (id TEXT PRIMARY KEY, value TEXT)');
    await DatabaseModule.set('settings', 'auth', 'secret');
    // An object URL ends with its document, so after the reload the bytes can only come from the
    // copy.
    const picked = URL.createObjectURL(new Blob(['bytes']));
    await Files.copy(picked, `${Files.documents}/a/photo.jpg`);
  });
  await page.reload();
  const kept = await page.evaluate(async () => {
    const { DatabaseModule, Files } = platform;
    await DatabaseModule.initialize('ann');
    const content = await fetch(await Files.toUrl(`${Files.documents}/a/photo.jpg`));
    return [await DatabaseModule.get('settings', 'auth'), await content.text()];
  });
  expect(kept).toEqual([{ id: 'auth', value: 'secret' }, 'bytes']);
});

test('an alarm from before the first touch is heard with it, until it is cancelled', async () => {
  await page.evaluate(() => {
    const { hear, NotificationService } = platform;
    // The replacement has to be in place before the alarm starts, as a context made earlier would
    // not report its changes of state.
    globalThis.AudioContext = class extends AudioContext {
      constructor() {
        super();
        this.onstatechange = () => hear(this.state);
      }
    };
    new NotificationService().startEmergencyAlarm();
  });
  await page.mouse.click(200, 400);
  expect(await heard(1)).toEqual(['running']);
  // The alarm was started through a NotificationService and is cancelled through NotifyModule, so
  // both have to act on the same sound.
  await page.evaluate(() => platform.NotifyModule.cancelEmergencyAlarm());
  expect(await heard(2)).toEqual(['running', 'suspended']);
});

test('in a browser that lets each sound begin only with a touch, an alarm after the first touch is heard by itself', async () => {
  await page.evaluate(() => {
    const { hear } = platform;
    globalThis.AudioContext = class extends AudioContext {
      mayPlay = false;
      override async resume() {
        // `mayPlay` turns true only if `resume` is called while a keydown is being handled, and
        // then stays true for this context. Any other first call waits on a promise that never
        // settles, so nothing is heard.
        this.mayPlay ||= window.event?.type === 'keydown';
        await (this.mayPlay ? super.resume() : new Promise(() => {}));
        hear(this.state);
      }
      override async suspend() {
        await super.suspend();
        hear(this.state);
      }
    };
  });
  await page.keyboard.press('a');
  // The first key press has to start the context and put it to sleep again. That one start unlocks
  // it, and the alarm below can then resume the same context without a touch.
  expect(await heard(2)).toEqual(['running', 'suspended']);
  await page.evaluate(() => new platform.NotificationService().startEmergencyAlarm());
  expect(await heard(3)).toEqual(['running', 'suspended', 'running']);
});

test('each notice of new content is heard, though it takes the place of the last one', async () => {
  await context.grantPermissions(['notifications']);
  await page.evaluate(() => {
    const { hear, NotificationService } = platform;
    globalThis.Notification = class extends Notification {
      constructor(title: string, options?: NotificationOptions) {
        super(title, options);
        // A notification with the tag of an earlier one replaces it without alerting again unless
        // `renotify` is set. The cast is there because the type may lack that property.
        hear([this.tag, this.silent, (this as { renotify?: boolean }).renotify]);
      }
    };
    new NotificationService().createLegacy(1, true, true, true);
  });
  expect(await heard(1)).toEqual([['1', false, true]]);
});

test('positions come in while they are wanted, and only when they are good enough', async () => {
  const place = (longitude: number, accuracy: number) => context.setGeolocation({ longitude, latitude: 52, accuracy });
  await context.grantPermissions(['geolocation']);
  // An accuracy of 500 metres is worse than the 100 accepted below, so this place must not be
  // reported by the tracking.
  await place(4, 500);
  await page.evaluate(() => {
    const { DeviceLocationModule, hear } = platform;
    DeviceLocationModule.addListener('deviceLocationReceived', hear);
    const options = { interval: 300, preferredAccuracy: 10, worstAcceptableAccuracy: 100 };
    DeviceLocationModule.startLocationTracking(options, () => hear('started'));
  });
  await place(5, 50);
  // Besides 'started' the list needs two more entries, so reports have to go on although the place
  // stays the same. Bearing, speed and altitude, which the emulated position lacks, arrive as 0.
  const [, first] = await heard(3);
  expect(first).toEqual({ lon: 5, lat: 52, bearing: 0, speed: 0, accuracy: 50, altitude: 0 });

  // The list is emptied once tracking has stopped, so the next entry can only stem from the
  // check-in, which takes even a position with an accuracy of 500.
  await page.evaluate(() => platform.DeviceLocationModule.stopLocationTracking(() => (platform.heard.length = 0)));
  await place(6, 500);
  await page.evaluate(() => platform.DeviceLocationModule.checkInLocation());
  expect(await heard(1)).toMatchObject([{ lon: 6, accuracy: 500 }]);
});

test('permissions are what the browser says, and granted where it has none', async () => {
  // The key is passed and looked up in the page, since `platform` exists only there.
  const ask = (name: keyof typeof platform.Permissions) =>
    page.evaluate((key) => platform.requestPermission(platform.Permissions[key]), name);
  expect(await ask('CAMERA')).toBe('granted');
  // This context was granted no geolocation, so the browser's refusal comes back as 'blocked'.
  // Background location has no counterpart in the browser and counts as granted.
  expect(await ask('ACCESS_FINE_LOCATION')).toBe('blocked');
  expect(await ask('ACCESS_BACKGROUND_LOCATION')).toBe('granted');
});

test('the camera reads a small QR code when it is zoomed in', async () => {
  // "quelm:app"
  const code = '18nsv mwjl wt3x wpr1 worh mtz5 18prz 5c0 164sk uzrl mfsv e8sg 1353l 629 18qrj mzzk ws3k wpcm wsnp myiq 18pr7';
  await page.evaluate(showCode, { code, dot: 1, width: 1920, height: 1080 });
  await page.evaluate(() => platform.show('camera'));
  await page.locator('video').waitFor();
  await page.evaluate(() => platform.zoom.setValue(4));
  // Only the first entry is compared, as a code that stays in view may be read more than once.
  expect((await heard(1))[0]).toBe('quelm:app');
});

test('a page inside the app can talk with it', async () => {
  await page.evaluate(() => platform.show('page'));
  // 'CSS1Compat' is the `document.compatMode` of standards mode, so the inner page must not fall
  // into quirks mode.
  expect(await heard(2)).toEqual(['first script CSS1Compat', 'count 1']);
});

test('audio devices are told when they are there, and the chosen one records', async () => {
  await page.evaluate(() => platform.AudioDeviceManager.startSync(platform.hear));
  const [event] = (await heard(1)) as { type: string; payload: AudioDevice[] }[];
  expect(event.type).toBe('AUDIO_DEVICES_ADDED');
  // With several sources the last one is not the first in the list, which makes it a better proof
  // that the choice, and not a default, decides.
  const chosen = event.payload.findLast(({ isSource }) => isSource)!;
  const recorded = await page.evaluate(async (device) => {
    await platform.AudioDeviceManager.setCommunicationDevice(device);
    const [track] = (await platform.getUserMedia({ audio: true })).getAudioTracks();
    return track.getSettings().deviceId;
  }, chosen);
  // The `address` of a device has to be the browser's `deviceId`.
  expect(recorded).toBe(chosen.address);
});
