/*
 * Runs createCall against a made-up room and phone, so that the order of wishes, answers and
 * events is in the test's hands. start opens the call and collects what it asks of the room and
 * what the phone gave. A test presses buttons, answers the phone's questions with decide, and
 * compares the requests, the state and the tracks. settled has to run before requests can reach
 * the room, as the call gets its controller only after an await.
 */
import { ServiceRegistry } from '../data/services';
import type { TamsioVisionController } from '../data/video/controller';
import type { StreamListeners } from '../data/video/types';
import { createCall, isSharing, StreamRole } from './call';

class Track extends EventTarget {
  enabled = true;
  readyState = 'live';
  constructor(readonly kind: string) {
    super();
  }
  /**
   * Like a browser's track, it fires no ended event when it is stopped from code; endByItself does
   * that.
   */
  stop = () => void (this.readyState = 'ended');
  getSettings = () => ({ deviceId: this.kind });
  endByItself() {
    this.stop();
    this.dispatchEvent(new Event('ended'));
  }
}
class Stream {
  readonly tracks: Track[];
  constructor(...kinds: string[]) {
    this.tracks = kinds.map((kind) => new Track(kind));
  }
  addTrack = (track: Track) => void this.tracks.push(track);
  getTracks = () => this.tracks;
  getAudioTracks = () => this.tracks.filter(({ kind }) => kind === 'audio');
  getVideoTracks = () => this.tracks.filter(({ kind }) => kind === 'video');
  isOff = () => this.tracks.every(({ readyState }) => readyState === 'ended');
}
const real = (stream: Stream) => stream as unknown as MediaStream;

/** A room and a phone that do what the test says. */
const start = () => {
  const asked: string[] = [];
  let listeners: StreamListeners = {};
  // Notes the request, and for a new stream plays the room's part by handing it back as the
  // current one.
  const note = (name: string) => (given?: unknown) => {
    asked.push(name);
    if (name === 'broadcast' || name === 'replaceStream') listeners.onStreamUpdate?.(given as MediaStream);
  };
  const names = ['watch', 'broadcast', 'replaceStream', 'lobby', 'close'];
  const controller = Object.fromEntries(names.map((name) => [name, note(name)])) as unknown as TamsioVisionController;
  // The listeners fire before join returns, so the call is connected and has its limit of 3 even
  // before it has a controller.
  jest.spyOn(ServiceRegistry.VideoStream, 'join').mockImplementation((_, given) => {
    listeners = given;
    listeners.onConnectionState?.('connected', 'me');
    listeners.onLimitUpdate?.(3);
    return controller;
  });
  const opened: Stream[] = [];
  // Each question to the phone replaces this, so decide answers the latest one; before the first
  // it does nothing.
  let answer = (_allowed = true) => {};
  const open = (...kinds: string[]) =>
    new Promise((resolve, reject) => {
      answer = (allowed = true) => {
        if (!allowed) return reject(new Error('NotAllowedError'));
        opened.push(new Stream(...kinds));
        resolve(opened.at(-1));
      };
    });
  const mediaDevices = {
    getUserMedia: ({ video }: MediaStreamConstraints) => open(...(video ? ['audio', 'video'] : ['audio'])),
    getDisplayMedia: () => open('video'),
  };
  // Configurable, so that the next test can put its own phone here.
  Object.defineProperty(globalThis, 'navigator', { value: { mediaDevices }, configurable: true });
  const call = createCall('g1@group.quelm.test');
  const close = call.open();
  /** The person at the phone answers its question. */
  const decide = async (allowed?: boolean) => {
    answer(allowed);
    await settled();
  };
  return { call, close, asked, opened, decide, listeners: () => listeners };
};
/**
 * setImmediate comes after the promise steps that are ready, so the call has gone as far as it
 * can.
 */
const settled = () => new Promise(setImmediate);

// Four streams are opened: two by the camera, then voice and screen, as sharing asks twice. The
// second press in a row asks for nothing, because the same wish is still pending.
test('a camera that opens after a removal, after the screen has closed, or after another wish, is switched off again', async () => {
  const { call, close, asked, opened, decide, listeners } = start();
  await settled();
  call.toggleCamera();
  call.toggleCamera();
  call.watch();
  await decide();
  call.toggleCamera();
  listeners().onKicked?.();
  await decide();
  call.togglePresent();
  await decide();
  close();
  await decide();
  expect(opened.length).toBe(4);
  expect(opened.every((stream) => stream.isOff())).toBe(true);
  expect(asked).toEqual(['watch', 'close']);
});

test('who does not share the screen after all keeps his place, and his microphone is off', async () => {
  const { call, opened, decide } = start();
  await settled();
  call.togglePresent();
  await decide();
  // The first answer gave the microphone; refusing the screen has to stop that one too.
  await decide(false);
  expect(opened[0].isOff()).toBe(true);
  expect(call.getState()).toMatchObject({ role: StreamRole.LOBBY, opening: null, notification: { message: 'stream:unableToAccess' } });
});

test('when the system ends the sharing, nobody looks at a frozen picture', async () => {
  const { call, asked, opened, decide } = start();
  await settled();
  // There is no stream yet, so the wish is kept in the state and applied to the tracks that open
  // later.
  call.toggleMicrophone();
  call.toggleCamera();
  await decide();
  call.togglePresent();
  await decide();
  await decide();
  expect(isSharing(call.getState())).toBe(true);
  const screen = opened.at(-1)!;
  expect(screen.getAudioTracks().map(({ enabled }) => enabled)).toEqual([false]);
  // The screen is still the call's own stream, so the end of its picture makes the broadcaster a
  // watcher.
  screen.getVideoTracks()[0].endByItself();
  expect(asked).toEqual(['broadcast', 'replaceStream', 'watch']);
  expect(call.getState().role).toBe(StreamRole.WATCHER);
});

test('the sound stays off for whoever broadcasts next', async () => {
  // Needs no settled: the listeners are taken while start opens the call, and no request goes to
  // the room.
  const { call, listeners } = start();
  const [first, second] = [new Stream('audio', 'video'), new Stream('audio', 'video')];
  listeners().onStreamUpdate?.(real(first));
  call.toggleSound();
  listeners().onStreamUpdate?.(real(second));
  expect([first, second].map((stream) => stream.getAudioTracks()[0].enabled)).toEqual([false, false]);
});
