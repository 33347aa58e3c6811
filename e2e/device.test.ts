/*
 * Checks what the app does with the device it runs on: a Bluetooth talk button, tones, the screen
 * lock, microphones and the language. One browser and one server are started for all tests, and
 * closePages runs after each. Where the outcome can't be read from the screen, a test replaces a
 * browser class or method inside the page, lets the real one do the work and keeps a record on
 * globalThis, which is read back later. Such replacements are lost on a reload unless they were
 * added as init scripts.
 */
import type { Browser, Page } from 'playwright-core';
import { mainScreen, openApp, openPhone, signIn } from '../scripts/testing/app';
import { closePages, launchChromium } from '../scripts/testing/chromium';
import { startServer, type TestServer } from '../scripts/testing/server';
import { button, notice, press } from '../scripts/testing/steps';

let browser: Browser;
let server: TestServer;

// The void drops the assigned array, so that the hook resolves to nothing.
beforeAll(async () => void ([browser, server] = await Promise.all([launchChromium(), startServer()])));
afterEach(() => closePages(browser));
afterAll(() => Promise.all([browser.close(), server.stop()]));

/**
 * Presses the names one after the other, each on the screen that the one before has opened. It
 * finds its way in by English words, so it can't be used once the language has changed.
 */
const openDevice = async (page: Page, ...names: (string | RegExp)[]) => {
  await page.getByRole('button', { name: /, Connected$/ }).tap();
  await press(page, 'Settings', /^Device/, ...names);
};
const isOn = (page: Page, name: string) => page.getByRole('switch', { name, checked: true }).waitFor();
const strip = (page: Page, text: string) => page.getByRole('button', { name: /, Connected$/ }).filter({ hasText: text });

test('a taught button talks, and each tone sounds unless it is switched off', async () => {
  const alice = await openApp(browser, server, 'alice');
  // The extends clause is evaluated before the assignment, so the new class still builds on the
  // browser's own OscillatorNode. Tones are noted when they are constructed with a frequency among
  // the options.
  await alice.evaluate(() => {
    localStorage.setItem('bluetooth', 'simulated');
    const pitches: number[] = [];
    globalThis.OscillatorNode = class extends OscillatorNode {
      constructor(context: BaseAudioContext, options?: OscillatorOptions) {
        super(context, options);
        pitches.push(options!.frequency!);
      }
    };
    Object.assign(globalThis, { pitches });
  });
  // splice(0) empties the list while reading it, so each call gives just the tones since the last
  // one.
  const sounds = () => alice.evaluate(() => (globalThis as any).pitches.splice(0).join(' '));
  /** The colleague answers, and ends. */
  const talk = async () => {
    // The key stays down until the strip names Alice, and the tones are read after it shows "On
    // duty" again, so that those of both speakers are in the list.
    await alice.keyboard.down('F9');
    await strip(alice, 'Alice').waitFor();
    await alice.keyboard.up('F9');
    await strip(alice, 'Bob').waitFor();
    await strip(alice, 'On duty').waitFor();
    return sounds();
  };

  await openDevice(alice, /^Push-to-Talk/, /^Push-to-Talk Buttons/, /^Manage Bluetooth/, /^Talk button/);
  await notice(alice, 'Successfully paired with Talk button (F9)');
  await alice.getByText('Waiting for button press').waitFor();
  await alice.keyboard.press('F9');
  await press(alice, 'Add Button');
  await button(alice, /^Talk button/).waitFor();
  expect(await talk()).toBe('660 880 880 660 440');

  await press(alice, 'Back', /^Tones/);
  await alice.getByRole('group', { name: 'Received New Broadcast' }).getByRole('switch', { name: 'Sound' }).tap();
  // One 880 fewer than before: four of the five tones are left, in the same order.
  expect(await talk()).toBe('660 880 660 440');
});

test('the screen stays awake as long as that is wanted, also after a restart, but not after a log-out', async () => {
  const bob = await openApp(browser, server, 'bob');
  // Keeps every lock that is granted; the screen counts as awake while at least one of them is
  // unreleased. The function runs inside the page, so it can't use variables of the test.
  const watch = () => {
    const locks: WakeLockSentinel[] = [];
    const request = WakeLock.prototype.request;
    WakeLock.prototype.request = async function (type) {
      const lock = await request.call(this, type);
      locks.push(lock);
      return lock;
    };
    Object.assign(globalThis, { isAwake: () => locks.some(({ released }) => !released) });
  };
  const untilAwake = (awake: boolean) => bob.waitForFunction((wanted) => (globalThis as any).isAwake() === wanted, awake);
  // evaluate covers the page that is open now, the init script each page loaded later. Without the
  // second, isAwake would be missing after a reload.
  await bob.evaluate(watch);
  await bob.addInitScript(watch);
  await openDevice(bob, /^Screen Settings/);
  await bob.getByRole('switch', { name: 'Keep screen on always' }).tap();
  await untilAwake(true);

  await bob.reload();
  await mainScreen(bob);
  await untilAwake(true);
  await openDevice(bob, /^Screen Settings/);
  await isOn(bob, 'Keep screen on always');
  await bob.getByRole('switch', { name: 'Keep screen on always' }).tap();
  await untilAwake(false);

  // Switched on again, so that the log-out has a lock to release.
  await bob.getByRole('switch', { name: 'Keep screen on always' }).tap();
  await untilAwake(true);
  await bob.reload();
  await mainScreen(bob);
  await untilAwake(true);
  await press(bob, 'Options', 'Log out', 'Logout and forget me');
  await untilAwake(false);
});

test('where a browser tells its devices late, people sign in without them, and choose among those that it names once one is used', async () => {
  const context = await openPhone(browser);
  await context.addInitScript(() => {
    const { enumerateDevices, getUserMedia } = MediaDevices.prototype;
    let isUsed = false;
    MediaDevices.prototype.getUserMedia = async function (wanted) {
      isUsed = true;
      return getUserMedia.call(this, wanted);
    };
    // Firefox waits for the window to have the focus.
    MediaDevices.prototype.enumerateDevices = async function () {
      // A call made before isFocused exists stays pending for good, even when the flag is set
      // later. Sign-in must therefore get by without an answer.
      if (!('isFocused' in globalThis)) await new Promise(() => {});
      const devices = await enumerateDevices.call(this);
      // Until a microphone has been asked for, kinds are given but ids and names are blank.
      return isUsed ? devices : devices.map(({ kind }) => ({ kind, deviceId: '', label: '' }) as MediaDeviceInfo);
    };
  });
  const alice = await signIn(context, server, 'alice');
  await mainScreen(alice);
  await alice.evaluate(() => Object.assign(globalThis, { isFocused: true }));
  await openDevice(alice, /^Audio/, /^Preferred/, /^Fake Audio Input 2/);
});

test('a live stream records with the microphone that was chosen, also after a loudspeaker was chosen and a restart', async () => {
  const alice = await openApp(browser, server, 'alice');
  await openDevice(alice, /^Audio/, /^Preferred/, /^Fake Audio Input 2/, /^Fake Audio Output 2/);
  // Added before the reload, so that it is in place when the app starts again. Each call
  // overwrites the label, so the latest stream counts.
  await alice.addInitScript(() => {
    const open = MediaDevices.prototype.getUserMedia;
    MediaDevices.prototype.getUserMedia = async function (wanted) {
      const stream = await open.call(this, wanted);
      Object.assign(globalThis, { microphone: stream.getAudioTracks()[0]?.label });
      return stream;
    };
  });
  await alice.reload();
  await mainScreen(alice);
  await press(alice, 'Alpha Team');
  await strip(alice, 'Alpha Team').tap();
  await press(alice, 'Stream', 'Broadcast');
  await alice.waitForFunction(() => (globalThis as any).microphone === 'Fake Audio Input 2');
});

test('a language is there at once and after a restart, and Arabic turns the screen round', async () => {
  const frank = await openApp(browser, server, 'frank');
  await openDevice(frank, /^Language/, /^German/);
  await frank.getByRole('heading', { name: 'Sprache' }).waitFor();

  await frank.reload();
  await frank.getByRole('button', { name: /, Verbunden$/ }).tap();
  await press(frank, 'Einstellungen', /^Gerät/, /^Sprache/, /^Arabisch/);
  await frank.getByText('Diese Änderung erfordert einen Neustart').waitFor();
  await press(frank, 'Bestätigen Sie');
  // Direction and words are checked together: the translated button has to lie inside an element
  // that runs from right to left.
  await frank
    .locator('[dir=rtl]')
    .getByRole('button', { name: /, متصل$/ })
    .waitFor();
});
