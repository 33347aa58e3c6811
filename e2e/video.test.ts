/*
 * Runs a video call between three browser pages and follows it through changes of broadcaster,
 * removal, lost connections, a second sign-in and logging out. Pages are patched before they enter
 * the stream, so that cameras, peer connections and sockets left open can be counted. Picture and
 * sound are judged from the decoded stream itself. It is one long test, in which every step builds
 * on who is in the call after the last.
 */
import type { Browser, Page } from 'playwright-core';
import { io } from 'socket.io-client';
import { openApp, signIn } from '../scripts/testing/app';
import { launchChromium } from '../scripts/testing/chromium';
import { startServer, type TestServer } from '../scripts/testing/server';

let browser: Browser;
let server: TestServer;

beforeAll(async () => void ([browser, server] = await Promise.all([launchChromium(), startServer()])));
afterAll(() => Promise.all([browser.close(), server.stop()]));

const ALPHA = 'g1@group.localhost';
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).first();
const press = (page: Page, name: string) => button(page, name).click();

/** Runs in a page: tells at any time what is still in use. */
const watchDevices = () => {
  const tracks: MediaStreamTrack[] = [];
  const links = new Set<RTCPeerConnection>();
  const sockets = new Set<WebSocket>();
  for (const name of ['getUserMedia', 'getDisplayMedia'] as const) {
    const open = MediaDevices.prototype[name];
    MediaDevices.prototype[name] = async function (wanted) {
      const stream = await open.call(this, wanted);
      tracks.push(...stream.getTracks());
      return stream;
    };
  }
  // A connection is noted once it sets its local description, and a socket once it sends. That
  // also catches sockets opened before the patch, and the sets count each one once.
  const { setLocalDescription } = RTCPeerConnection.prototype;
  RTCPeerConnection.prototype.setLocalDescription = function (...given: unknown[]) {
    links.add(this);
    return setLocalDescription.apply(this, given as never);
  };
  const { send } = WebSocket.prototype;
  WebSocket.prototype.send = function (data) {
    sockets.add(this);
    send.call(this, data as string);
  };
  Object.assign(globalThis, {
    inUse: () => ({
      tracks: tracks.filter(({ readyState }) => readyState === 'live').map(({ kind }) => kind),
      links: [...links].filter(({ signalingState }) => signalingState !== 'closed').length,
      sockets: [...sockets].filter(({ readyState }) => readyState !== WebSocket.CLOSED).length,
    }),
  });
};
/**
 * Compares text, so the wanted object must name its keys in the order tracks, links, sockets.
 */
const untilInUse = (page: Page, wanted: object) =>
  page.waitForFunction((text) => JSON.stringify((globalThis as any).inUse()) === text, JSON.stringify(wanted));

/** Somebody else's stream is there that was not there before. */
const untilNewStream = (page: Page) =>
  page.waitForFunction(() => {
    const video = document.querySelector('video');
    // The last stream seen is kept in the page's global object, so it lasts from one call to the
    // next. A rejoined call passes only with another stream object.
    const page = globalThis as { seen?: unknown };
    // One's own is muted.
    if (!video?.videoWidth || video.muted || video.srcObject === page.seen) return false;
    page.seen = video.srcObject;
    return true;
  });

const seesAndHears = async (page: Page) => {
  await untilNewStream(page);
  await page.evaluate(async () => {
    const until = async (test: () => boolean) => {
      while (!test()) await new Promise(requestAnimationFrame);
    };
    const video = document.querySelector('video')!;
    const context = document.createElement('canvas').getContext('2d', { willReadFrequently: true })!;
    // Gives all pixels as one string. The picture has to change between two looks, so a frozen
    // first frame is not enough.
    const look = () => {
      context.drawImage(video, 0, 0, 300, 150);
      return context.getImageData(0, 0, 300, 150).data.join();
    };
    const before = look();
    await until(() => look() !== before);

    const audio = new AudioContext();
    const level = audio.createAnalyser();
    audio.createMediaStreamSource(video.srcObject as MediaStream).connect(level);
    // Silence lies at 128 in these samples. A sample of 133 still counts as silence, while 134 or
    // 122 counts as sound.
    const samples = new Uint8Array(level.fftSize);
    await until(() => {
      level.getByteTimeDomainData(samples);
      return samples.some((sample) => Math.abs(sample - 128) > 5);
    });
    await audio.close();
  });
};

const enterStream = async (page: Page) => {
  const strip = page.getByRole('button', { name: /, Connected$/ });
  await strip.filter({ hasText: 'Alpha Team' }).click();
  await press(page, 'Stream');
};
const openStream = async (username: string) => {
  const page = await openApp(browser, server, username);
  await page.evaluate(watchDevices);
  await press(page, 'Alpha Team');
  await enterStream(page);
  return page;
};

/** Takes a place in the call with a device that shares no code with the app. */
const takePlace = async (username: string) => {
  const colleague = await server.signIn(username);
  const { uri, token } = (await colleague.get('/settings')).reply.external_integrations.signaling[0].extra;
  const socket = io(uri, { transports: ['websocket'], auth: { token } });
  // The client keeps events back until it is connected, so there is no need to wait for the
  // connection.
  for (const event of ['lobby', 'call_join', 'watcher']) socket.emit(event, ALPHA);
  return socket;
};

test('three people meet: one broadcasts and the others see and hear it, whoever it is and whatever happens to the connection', async () => {
  const [alice, bob, grace] = await Promise.all(['alice', 'bob', 'grace'].map(openStream));
  await press(bob, 'Join');
  await press(grace, 'Join');
  await press(alice, 'Broadcast');
  await Promise.all([bob, grace].map(seesAndHears));

  // The watchers stay while the camera gives way to the screen.
  await press(alice, 'Present');
  await alice.getByText('Your screen is currently being shared.').waitFor();
  // For the screen a new stream is enough; neither movement nor sound is asked for.
  await Promise.all([bob, grace].map(untilNewStream));
  await press(alice, 'Broadcast');
  await Promise.all([bob, grace].map(seesAndHears));

  await press(bob, 'Broadcast');
  await Promise.all([alice, grace].map(seesAndHears));
  // Alice has become a watcher: her camera and microphone must be released, with one connection
  // left for Bob's stream.
  await untilInUse(alice, { tracks: [], links: 1, sockets: 2 });

  await press(alice, 'Members');
  await press(alice, 'Disconnect: Grace');
  await grace.getByText('You have been removed from the call').waitFor();
  // Frank takes the place that Grace lost. She can join again after his socket is closed.
  const frank = await takePlace('frank');
  await grace.getByText('The call is currently full.').waitFor();
  frank.close();
  await press(grace, 'Join');
  await seesAndHears(grace);

  // This hits Grace alone, so Bob goes on broadcasting and she just has to join again.
  await server.control('drop', { user: 'grace' });
  await grace.getByText('Reconnecting').waitFor();
  await press(grace, 'Join');
  await seesAndHears(grace);

  // This hits everybody, so Bob has to broadcast anew before Grace can see him.
  await server.control('unreachable', { unreachable: true });
  await bob.getByText('Reconnecting').waitFor();
  await server.control('unreachable', { unreachable: false });
  await press(bob, 'Broadcast');
  await press(grace, 'Join');
  await seesAndHears(grace);

  // Signs Bob in a second time in the same browser context. His first page, which "bob" still
  // means, must let go of everything until he continues there.
  await signIn(bob.context(), server, 'bob');
  await grace.getByText('No Broadcaster').waitFor();
  await untilInUse(bob, { tracks: [], links: 0, sockets: 0 });
  await press(bob, 'Continue here');
  await press(bob, 'Broadcast');
  await seesAndHears(grace);

  await press(bob, 'Close');
  await grace.getByText('No Broadcaster').waitFor();
  for (const name of ['Options', 'Log out', 'Logout and forget me']) await press(bob, name);
  await untilInUse(bob, { tracks: [], links: 0, sockets: 0 });
});
