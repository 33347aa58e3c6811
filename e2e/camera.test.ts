/*
 * Takes photos, films and voices in one user's page and checks what becomes of them when they are
 * sent, refused, broken off or covered by something else. Pages come from open, which sets up the
 * picture of four colours before a camera is used; what arrives is judged in the same page or in
 * that of a second user. The list named tracks in the page tells whether camera and microphone
 * have ended. Some tests replace functions of the browser inside a page to bring about a failure,
 * and this has to happen before the step that calls them. Browser and server are shared by the
 * tests, so changes to the server have to be taken back.
 */
import type { Browser, Page } from 'playwright-core';
import { mainScreen, openApp, signIn } from '../scripts/testing/app';
import { showQuarters } from '../scripts/testing/camera';
import { closePages, launchChromium } from '../scripts/testing/chromium';
import { readPicture } from '../scripts/testing/pictures';
import { startServer, type TestServer } from '../scripts/testing/server';
import { button } from '../scripts/testing/steps';

let browser: Browser;
let server: TestServer;

beforeAll(async () => void ([browser, server] = await Promise.all([launchChromium(), startServer()])));
afterEach(() => closePages(browser));
afterAll(() => Promise.all([browser.close(), server.stop()]));

/**
 * Only the start of the name is compared, since a tab with news has ", New Content" after it.
 */
const tab = (page: Page, name: string) => page.getByRole('tab', { name: new RegExp(`^${name}`) }).click();
const open = async (username: string, name: string) => {
  const page = await openApp(browser, server, username);
  // These values come back in the expectations: red and lime above blue and white are read as
  // "RG/BW", and photos and films measure 360 by 640.
  await page.evaluate(showQuarters, { colours: ['red', 'lime', 'blue', 'white'], width: 360, height: 640 });
  await button(page, /^Alpha Team/).click();
  await tab(page, name);
  return page;
};

/** Waits until a recording is at least so many seconds long: each number is there for one second only. */
const hasRun = (page: Page, seconds: number) =>
  page
    .getByRole('timer')
    .filter({ hasText: new RegExp(`:(0[${seconds}-9]|[1-5]\\d)$`) })
    .waitFor();
/** Gives how long it was at most, in seconds. */
const record = async (page: Page, stop: string) => {
  // The clock runs from before the first click until after the last, so slow steps in between can
  // only raise the limit, never make a good recording look too long.
  const begin = Date.now();
  // The button that opens a recorder can have the same name as the one that starts it, which comes
  // later in the page.
  await button(page, 'Record').last().click();
  // With 2 the timer may end in :02 to :09 or :10 to :59, so a busy machine that misses the second
  // itself still gets on.
  await hasRun(page, 2);
  await button(page, stop).click();
  return (Date.now() - begin) / 1000;
};
/** Once the form shows that, the file can go. */
const submit = async (page: Page, shown: string) => {
  await page.getByText(shown).waitFor();
  await button(page, 'Submit').click();
};

/** Neither a camera nor a microphone is on any more. */
const allOff = (page: Page) => page.waitForFunction(() => tracks.length > 0 && tracks.every(({ readyState }) => readyState === 'ended'));

/** What a player says of its film or sound. */
const played = async (page: Page) => {
  // Without a player the duration is undefined, before its data are read it is NaN, and for a
  // recording of unknown length it can be Infinity. None of these is finite, so the wait goes on.
  // Sound is looked for in a video element, too.
  const player = await page.waitForFunction(() => {
    const { duration, videoWidth: width, videoHeight: height } = document.querySelector('video') ?? {};
    return Number.isFinite(duration) && { seconds: duration!, width, height };
  });
  // The type names only the seconds, but width and height are in the object as well, and
  // toMatchObject sees them.
  return (await player.jsonValue()) as { seconds: number };
};

test('a photo, a film and a voice reach the folder of the others as they were taken', async () => {
  const [alice, frank] = await Promise.all([open('alice', 'Files'), open('frank', 'Files')]);

  // Nobody awaits this yet: Frank's page may load the photo as soon as it arrives, so listening
  // has to begin before it is taken.
  const photo = frank.waitForResponse((response) => response.headers()['content-type'] === 'image/jpeg');
  await button(alice, 'Camera').click();
  await button(alice, 'Capture').click();
  await submit(alice, '90°');
  // The place is taken out and checked by itself, as only the letters for north and east are
  // expected of it and not an exact position.
  const { GPS, ...seen } = readPicture(await (await photo).body());
  expect(seen).toMatchObject({ quarters: 'RG/BW', width: 360, height: 640, orientation: 1 });
  expect(Object.values(GPS)).toEqual(expect.arrayContaining(['N', 'E']));

  await button(alice, 'Camera').click();
  await alice.getByRole('radio', { name: 'VIDEO' }).click();
  const filmed = await record(alice, 'Stop');
  await submit(alice, 'video/webm');
  await button(frank, /^Alice-\d+.webm/).click();
  const film = await played(frank);
  expect(film).toMatchObject({ width: 360, height: 640 });
  await button(frank, 'Back').click();

  await button(alice, 'Record').click();
  const spoken = await record(alice, 'Done');
  await submit(alice, 'audio/wav');
  await button(frank, /^voice-\d{8}-\d{6}.wav/).click();
  const voice = await played(frank);
  // If record gave 3.2, the length must lie between 1.5 and 3.7 seconds. The lower limit is below
  // the 2 seconds that the timer has shown, and the upper one leaves half a second to spare.
  for (const [{ seconds }, most] of [
    [film, filmed],
    [voice, spoken],
  ] as const) {
    expect(seconds).toBeGreaterThan(1.5);
    expect(seconds).toBeLessThan(most + 0.5);
  }
  await allOff(alice);
});

test('a browser that writes no WebM films all the same, and others can play it', async () => {
  const [alice, frank] = await Promise.all([open('alice', 'Files'), open('frank', 'Files')]);
  // Every type with "webm" in it is now refused and every other one accepted, so the app has to
  // settle on another. This changes Alice's page alone; Frank's browser plays the film as it is.
  await alice.evaluate(() => (MediaRecorder.isTypeSupported = (type) => !type.includes('webm')));
  await button(alice, 'Camera').click();
  await alice.getByRole('radio', { name: 'VIDEO' }).click();
  await record(alice, 'Stop');
  await submit(alice, 'video/mp4');
  await button(frank, /^Alice-\d+.mp4/).click();
  expect(await played(frank)).toMatchObject({ width: 360, height: 640 });
});

test('a photo straight from the camera goes out with the text that was written before', async () => {
  const [alice, frank] = await Promise.all([open('alice', 'Messages'), open('frank', 'Messages')]);
  // Percent sign, ampersand and hash have meanings of their own in addresses and markup, so the
  // text arrives whole only if it is encoded properly on the way.
  await alice.getByRole('textbox').fill('50 % open & rising #3');
  await button(alice, 'Attach').click();
  await button(alice, 'Capture Photo').click();
  await button(alice, 'Capture').click();
  await submit(alice, '90°');
  // Either state will do, as the photo may be ready before anyone looks. The camera has to be off
  // although the message has not been sent.
  await alice.getByText(/Processing|Ready to send/).waitFor();
  await allOff(alice);
  const photo = frank.waitForResponse((response) => response.headers()['content-type'] === 'image/jpeg');
  await button(alice, 'Send').click();
  const row = (page: Page) => page.getByRole('article').filter({ hasText: '50 % open & rising #3' });
  await row(frank)
    .getByRole('button', { name: /^Alice-\d+.jpg/ })
    .waitFor();
  expect(readPicture(await (await photo).body())).toMatchObject({ quarters: 'RG/BW' });
  await row(alice).filter({ hasNotText: 'Upload Pending' }).waitFor();
  // count() does not wait. It comes after both rows are known to be there, and finds a copy that
  // was left beside the sent message.
  expect([await row(alice).count(), await row(frank).count()]).toEqual([1, 1]);
});

test('a voice note goes out with the next message', async () => {
  const [alice, frank] = await Promise.all([open('alice', 'Messages'), open('frank', 'Messages')]);
  await button(alice, 'Capture Audio').click();
  await hasRun(alice, 2);
  await button(alice, 'Stop').click();
  await alice.getByRole('textbox').fill('Listen to this');
  // Nothing waits for the note between Stop and Send, so it may still be in the making when the
  // message is sent, and must go with it all the same.
  await button(alice, 'Send').click();
  await allOff(alice);
  const row = frank.getByRole('article').filter({ hasText: 'Listen to this' });
  await row.getByRole('button', { name: 'Play' }).click();
  expect((await played(frank)).seconds).toBeGreaterThan(1.5);
});

test('what is on its way, or recorded and not sent yet, arrives once, also when another window is opened meanwhile', async () => {
  const [alice, frank] = await Promise.all([open('alice', 'Messages'), open('frank', 'Messages')]);
  const speak = async () => {
    await button(alice, 'Capture Audio').click();
    await hasRun(alice, 1);
    await button(alice, 'Stop').click();
  };
  const send = async (text: string) => {
    await alice.getByRole('textbox').fill(text);
    await button(alice, 'Send').click();
  };
  // The slow pace is set before anything is sent and lifted only when the second window has the
  // session. At that moment one note is under way, a second is recorded but not sent, and a photo
  // waits in its form.
  await server.control('pace', { milliseconds: 60_000 });
  await speak();
  await send('On its way');
  await speak();
  await tab(alice, 'Files');
  await button(alice, 'Camera').click();
  await button(alice, 'Capture').click();
  await alice.getByText('90°').waitFor();
  const second = await signIn(alice.context(), server, 'alice');
  await alice.getByText('open in another window').waitFor();
  await server.control('pace', { milliseconds: 0 });
  // Counts the buttons and not the messages, so a doubled note shows up as well as a doubled
  // message.
  const notes = (text: string) => frank.getByRole('article').filter({ hasText: text }).getByRole('button', { name: 'Play' });
  await notes('On its way').waitFor();
  await mainScreen(second);

  await button(alice, 'Continue here').click();
  await alice.getByRole('textbox').fill('Two windows');
  // The form is still open from before the change of windows. The text typed into it becomes the
  // name of the file, which Frank looks for at the end.
  await submit(alice, '90°');
  await tab(alice, 'Messages');
  // This message takes along the second note, which was recorded before the other window was
  // opened.
  await send('Still here');
  await notes('Still here').waitFor();
  expect([await notes('On its way').count(), await notes('Still here').count()]).toEqual([1, 1]);
  await tab(frank, 'Files');
  await button(frank, /^Two windows.jpg/).waitFor();
});

// In the first case there are devices but no permission, so a question leads to the settings. In
// the second the permission is there and the device is not, so no question may appear.
test.each([
  { state: 'denied', devices: true, says: 'Quelmira does not have access to your camera or microphone', settings: true },
  { state: 'granted', devices: false, says: 'No camera found', settings: false },
] as const)('a camera that is $state, and there: $devices, says "$says"', async ({ state, devices, says, settings }) => {
  const alice = await open('alice', 'Files');
  // The function runs in the page and sees nothing of this test's variables, so both values are
  // handed over. It has to run before the camera is opened, which is when the app asks.
  await alice.evaluate(
    ([answer, isThere]) => {
      navigator.permissions.query = async () => ({ state: answer }) as PermissionStatus;
      if (!isThere) navigator.mediaDevices.enumerateDevices = async () => [];
    },
    [state, devices] as const,
  );
  await button(alice, 'Camera').click();
  await alice.getByText(says).waitFor();
  const question = alice.getByRole('alertdialog');
  if (settings) {
    await question.getByRole('button', { name: 'No Thanks' }).click();
    await alice.evaluate(() => {
      navigator.permissions.query = async () => ({ state: 'granted' }) as PermissionStatus;
    });
    // The permission has changed while the screen was open, and this button alone must bring up
    // the camera, without going back.
    await button(alice, 'Request Access').click();
    await button(alice, 'Capture').waitFor();
  }
  expect(await question.count()).toBe(0);
  await button(alice, 'Back').click();
  await button(alice, 'Record').waitFor();
});

test('without the microphone there are still films, though nothing is heard', async () => {
  const alice = await open('alice', 'Files');
  await button(alice, 'Camera').click();
  await alice.getByRole('radio', { name: 'VIDEO' }).click();
  // The microphone is on at first, so the next visit to the camera starts from that choice and
  // meets the refusal.
  await alice.getByRole('button', { name: 'Microphone', pressed: true }).waitFor();
  await button(alice, 'Back').click();
  await alice.evaluate(() => {
    const { mediaDevices, permissions } = navigator;
    // Both functions are bound because the browser refuses to run them without the object to which
    // they belong.
    const [open, query] = [mediaDevices.getUserMedia.bind(mediaDevices), permissions.query.bind(permissions)];
    mediaDevices.getUserMedia = async (wanted) => {
      // A request for picture and sound together fails as a whole, so there is a film only if the
      // app then asks for the picture alone.
      if (wanted?.audio) throw new DOMException('', 'NotAllowedError');
      return open(wanted);
    };
    permissions.query = async (wanted) => (wanted.name === 'microphone' ? ({ state: 'denied' } as PermissionStatus) : query(wanted));
  });
  await button(alice, 'Camera').click();
  await alice.getByRole('alertdialog').getByRole('button', { name: 'No Thanks' }).click();
  await record(alice, 'Stop');
  await alice.getByText('video/webm').waitFor();
});

test('whatever closes a recorder switches it off, and what was recorded is there again', async () => {
  const alice = await open('alice', 'Files');
  await button(alice, 'Record').click();
  // The second tap of a hurried hand starts no second recording.
  await button(alice, 'Record').last().dblclick();
  await hasRun(alice, 1);
  await alice.keyboard.press('Escape');
  await allOff(alice);
  // One track means that the microphone was opened once, in spite of the two taps.
  expect(await alice.evaluate(() => tracks.length)).toBe(1);
  // The same button now leads to the form of the recording that Escape broke off, and not to an
  // empty recorder.
  await button(alice, 'Record').click();
  await alice.getByText('audio/wav').waitFor();

  // The back key leaves it where it is; the cross deletes it, and asks.
  await alice.keyboard.press('Escape');
  await button(alice, 'Record').click();
  await button(alice, 'Close').click();
  await button(alice, 'Cancel').click();
  await alice.getByText('audio/wav').waitFor();
  // The first time the question was answered with Cancel and the recording stayed; only Confirm
  // deletes it, after which an empty recorder is there.
  await button(alice, 'Close').click();
  await button(alice, 'Confirm').click();
  await button(alice, 'Record').last().waitFor();
  expect(await alice.getByText('audio/wav').count()).toBe(0);
});

/** Somebody calls for help, and the camera's screen goes. */
const answer = async (page: Page, user: string) => {
  await server.control('emergency', { user, set: 'g1@group.localhost' });
  await button(page, 'Respond').click();
  // Going back to the files has to wait until everything is off, or a camera opened next would
  // hide one that was left on.
  await allOff(page);
  await page.getByRole('tab', { name: /^Files/ }).click();
};

test('a photo that a call for help covers is there again afterwards, and goes out once it has been sent', async () => {
  const alice = await open('alice', 'Files');
  await button(alice, 'Camera').click();
  await button(alice, 'Capture').click();
  await button(alice, '90°').waitFor();
  await alice.keyboard.press('Escape');
  await allOff(alice);
  await button(alice, 'Camera').click();
  await button(alice, '90°').waitFor();
  await answer(alice, 'bob');
  await button(alice, 'Camera').click();
  await button(alice, '90°').waitFor();
  await alice.getByRole('textbox').fill('Quay fire');
  // Holds back the next message to any worker until the event "draw". The old function is put back
  // at once, so later messages pass. The outer function must not be an arrow, as it needs the
  // worker as its "this"; the inner arrow then uses the same one.
  await alice.evaluate(() => {
    const { prototype } = Worker;
    const post = prototype.postMessage;
    prototype.postMessage = function (plan: unknown) {
      prototype.postMessage = post;
      addEventListener('draw', () => this.postMessage(plan), { once: true });
    };
  });
  await submit(alice, '90°');
  // What has been sent goes out, though its copy is made only now.
  await answer(alice, 'frank');
  // And it is not offered a second time meanwhile.
  await button(alice, 'Camera').click();
  // An empty camera, and not the form with 90°, shows that the photo counts as sent although its
  // copy still waits for "draw".
  await button(alice, 'Capture').waitFor();
  await button(alice, 'Back').click();
  await alice.evaluate(() => dispatchEvent(new Event('draw')));
  await button(alice, 'Quay fire.jpg').waitFor();
});

test('a film that a call for help breaks off or covers is there again afterwards, until it is sent', async () => {
  const alice = await open('alice', 'Files');
  await button(alice, 'Camera').click();
  await alice.getByRole('radio', { name: 'VIDEO' }).click();
  await button(alice, 'Record').click();
  await hasRun(alice, 2);
  // Nobody has pressed Stop: the call itself ends the film, and what was taken until then must be
  // kept. The second call finds it finished, in its form.
  await answer(alice, 'carol');
  await button(alice, 'Camera').click();
  await alice.getByText('video/webm').waitFor();
  await answer(alice, 'grace');
  await button(alice, 'Camera').click();
  await alice.getByText('video/webm').waitFor();
  await alice.getByRole('textbox').click();
  await alice.getByRole('textbox').fill('Quay film.webm');
  await submit(alice, 'video/webm');
  await button(alice, /^Quay film.webm/).waitFor();
  await button(alice, 'Camera').click();
  await button(alice, 'Record').waitFor();
});

test('a voice for which the device has no room is not lost', async () => {
  const alice = await open('alice', 'Files');
  await button(alice, 'Record').click();
  await button(alice, 'Record').last().click();
  await hasRun(alice, 1);
  // Only a key with "/Audio/" in it fails, and only once: the old function is back before the
  // error is thrown, so the second Done can store the voice.
  await alice.evaluate(() => {
    const put = IDBObjectStore.prototype.put;
    IDBObjectStore.prototype.put = function (value, key) {
      if (!String(key).includes('/Audio/')) return put.call(this, value, key);
      IDBObjectStore.prototype.put = put;
      throw new DOMException('', 'QuotaExceededError');
    };
  });
  await button(alice, 'Done').click();
  await alice.getByText('Failed to stop recording').waitFor();
  await allOff(alice);
  // The tracks have ended and cannot be used again, so going on needs the microphone anew. That is
  // why allOff is asked once more at the end.
  await button(alice, 'Resume').click();
  await hasRun(alice, 3);
  await button(alice, 'Done').click();
  await alice.getByText('audio/wav').waitFor();
  await allOff(alice);
});

test.each([
  { when: 'in the middle of a film', isAsked: false },
  { when: 'while the browser still asks for the microphone', isAsked: true },
])('a session that ends $when leaves neither camera nor microphone on', async ({ isAsked }) => {
  const grace = await open('grace', 'Files');
  await button(grace, 'Camera').click();
  await grace.getByRole('radio', { name: 'VIDEO' }).click();
  await button(grace, 'Record').waitFor();
  // The camera's picture is already there, so only the request that Record makes is affected. If
  // isAsked is true, it hangs until the event "answer", like a question that the user has not
  // answered yet.
  await grace.evaluate((waits) => {
    const { mediaDevices } = navigator;
    const ask = mediaDevices.getUserMedia.bind(mediaDevices);
    const answered = new Promise((resolve) => addEventListener('answer', resolve));
    mediaDevices.getUserMedia = async (wanted) => {
      if (waits) await answered;
      return ask(wanted);
    };
  }, isAsked);
  await button(grace, 'Record').click();
  if (!isAsked) await hasRun(grace, 1);

  // Without a department there is nothing left to do here.
  const membership = { user: 'grace', set: 'd1@agency.localhost' };
  await server.control('join', { ...membership, affiliation: 'none' });
  await button(grace, 'Log in as grace').waitFor();
  // In the second case the microphone is granted only now, when the session is over. In the first
  // nobody waits for the event and it changes nothing.
  await grace.evaluate(() => dispatchEvent(new Event('answer')));
  // Without this wait allOff could be content with the ended camera, before the late microphone
  // has been opened at all.
  await grace.waitForFunction(() => tracks.some(({ kind }) => kind === 'audio'));
  await allOff(grace);
  // The other tests share the server, so Grace gets her department back.
  await server.control('join', { ...membership, affiliation: 'member' });
});
