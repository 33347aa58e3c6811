/*
 * Sends, opens and saves files on a simulated phone, including cases in which storage is full, a
 * connection breaks off or the app is swiped away. The device object is the lever for this: its
 * fields decide how large a file may get, whether there is room and which downloads fail. Other
 * apps are played by choose, which answers the app's request for a file or a place, or yields what
 * the app has handed over. Each fault is taken back before the step that has to succeed.
 */
import { readFileSync } from 'node:fs';
import { closePhones, mainScreen, openApp, type Phone } from '../../scripts/testing/phone/phone';
import { startServer, type TestServer } from '../../scripts/testing/server';
import { until } from '../../scripts/testing/until';

let server: TestServer;

beforeAll(async () => void (server = await startServer()));
afterEach(closePhones);
afterAll(() => server.stop());

/** What another app gets to see when this one hands it a file. */
const shownElsewhere = async (phone: Phone) => {
  // Called without an argument, choose gives what the app has handed over. If that held no data,
  // new URL('') would throw and the test would fail there.
  const { data = '', type } = await phone.choose();
  // Read as latin1, each byte becomes one character, so the length of the text is the size of the
  // file even for pictures and films.
  return { type, content: readFileSync(new URL(data).pathname, 'latin1') };
};

test('a photo and a document of the phone are sent, and open again', async () => {
  const grace = await openApp(server, 'grace');
  // Somebody in a hurry presses before the camera is open.
  let open = () => {};
  // The executor runs at once, so open is already the resolve function when the next line is
  // reached. The camera stays closed until it is called.
  grace.device.cameraOpens = new Promise((resolve) => (open = resolve));
  // Capture is pressed while the camera is still opening, and the press must not be lost.
  await grace.press(/^Files/, 'Camera', 'Capture');
  open();
  await grace.write('Filename', 'Quay at night');
  await grace.press('Submit');
  await grace.press('Quay at night.jpg', 'Back');

  // The app that keeps it does not know how long it is.
  const notes = grace.device.share('Notes of the night.txt', 'Written on a phone', { isStreamed: true });
  await grace.press('Upload');
  await grace.choose(notes);
  await grace.press('Submit', 'Notes of the night.txt');
  expect(await shownElsewhere(grace)).toEqual({ type: 'text/plain', content: 'Written on a phone' });
});

test('the folder that was left open leads to what is new in another one', async () => {
  // Alice has no phone here, only a session with the server, through which she publishes.
  const [carol, alice] = await Promise.all([openApp(server, 'carol'), server.signIn('alice')]);
  await carol.press('Back', 'Alpha Team', 'Files', 'Plans', 'Buildings', 'Map');
  const item = '<item><object xmlns="ostrevan"><name>New plans</name><type>folder</type></object></item>';
  await alice.post('/api/objects/publish', { set: 'g1@group.localhost', container: 'share', item });
  // The mark has to be on each step of the way, from the tab through the group to the folder
  // itself.
  await carol.press('Files, New Content', 'Alpha Team, New Content', 'New plans, New Content');
  // Once the folder has been opened, the mark has to be gone everywhere.
  await carol.miss(/, New Content$/);
});

test('a file is saved whole over a longer one', async () => {
  const grace = await openApp(server, 'grace');
  await grace.press(/^Files/, 'Shift handbook.pdf', 'Download');
  // A million characters, meant to be longer than the handbook. If the file were not cut when
  // written, the text would still end in x.
  const place = grace.device.share('Handbook.pdf', 'x'.repeat(1_000_000));
  await grace.choose(place);
  await grace.see(/^Downloaded/);
  // A PDF may end with a line break after %%EOF, which is cut off so that the last five characters
  // can be compared.
  const saved = readFileSync(grace.device.shared.get(place)!.path, 'latin1').trimEnd();
  expect([saved.slice(0, 5), saved.slice(-5)]).toEqual(['%PDF-', '%%EOF']);
});

test('files open in other apps, also after this one was swiped away behind one of them', async () => {
  const grace = await openApp(server, 'grace');
  await grace.press(/^Files/, 'Shift handbook.pdf', 'Open');
  // Waits until the other app is in front, since swiping earlier would not leave this one behind
  // it.
  await until(() => grace.app().activity.visit());
  grace.swipeAway();
  grace.open();
  await mainScreen(grace);
  await grace.press(/^Files/, 'Shift handbook.pdf', 'Open');
  expect(await shownElsewhere(grace)).toMatchObject({ type: 'application/pdf' });
});

test('a file that does not fit, or whose connection broke off, is not shown as a whole one, and is fetched again', async () => {
  const grace = await openApp(server, 'grace');
  grace.device.isFull = true;
  await grace.press(/^Files/, 'Shift handbook.pdf');
  await grace.see('There is no room left on this device.');
  grace.device.isFull = false;
  // Room is back, but now the downloads break off, so the second attempt fails for another reason
  // than the first.
  grace.device.breaksOff = (url) => url.includes('/dl/');
  await grace.press('Back', 'Shift handbook.pdf');
  await grace.see(/Unable to reach/);
  grace.device.breaksOff = () => false;
  await grace.press('Back', 'Shift handbook.pdf', 'Open');
  // A file that was cut short or left empty by the failed attempts would not have this length.
  expect((await shownElsewhere(grace)).content.length).toBeGreaterThan(1000);
});

test('a film that has left no room for a second one is sent, and what cannot even be queued waits where it was recorded', async () => {
  const grace = await openApp(server, 'grace');
  const { device } = grace;
  const isWhole = async () => expect((await shownElsewhere(grace)).content).toHaveLength(100_000);
  // Far below the 100,000 bytes of the film, so no second file of that size can be written while
  // it is being sent.
  device.largestFile = 1000;
  await grace.press('Alpha Team', 'Files', 'Camera', 'VIDEO', 'Record', 'Stop');
  await grace.write('Name', 'Fire.mp4');
  await grace.press('Submit', 'Fire.mp4');
  // Lifted before the film is opened, as it now has to come back in full.
  device.largestFile = Infinity;
  await grace.press('Open');
  await isWhole();

  device.isFull = true;
  await grace.press('Back', 'Camera', 'Record', 'Stop', 'Submit');
  // The message has two lines, and a dot does not match a line break, hence the \n in the pattern.
  // The name tells which recording failed.
  await grace.see(/^Failed.*Grace.*\n.*no room/);
  await grace.press('Record', 'Record', 'Done', 'Submit');
  await grace.see(/^Failed.*voice.*\n.*no room/);
  await grace.press('Messages', 'Capture Audio', 'Stop');
  await grace.see(/^Failed.*recording.*\n.*no room/);
  device.isFull = false;
  // Nothing is recorded this time: Submit is offered at once because the failed recording has been
  // kept.
  await grace.press('Attach', 'Capture Audio', 'Submit');
  await grace.see(/^recording/);
  await grace.see('Ready to send');
  // The voice recording and the film are sent the same way, without being made again, and the film
  // must still be whole.
  await grace.press('Files', 'Record', 'Submit', /^voice/, 'Back', 'Camera', 'Submit', /^Grace/, 'Open');
  await isWhole();
});

test('a photo that was left in the camera goes with whoever is forgotten here, and leaves it free', async () => {
  const grace = await openApp(server, 'grace');
  await grace.press('Alpha Team', 'Files', 'Camera', 'Capture');
  await grace.see('Submit');
  // Leaves the camera with the photo taken but not submitted.
  grace.back();
  await grace.press(/^Groups/, 'Options', 'Log out', 'Logout and forget me');
  await grace.write('Username', 'grace');
  await grace.write('Password', 'password');
  // Capture can be pressed only if the camera no longer holds the photo from before; otherwise it
  // would offer Submit.
  await grace.press('Login', 'Alpha Team', /^Files/, 'Camera', 'Capture');
});
