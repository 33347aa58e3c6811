import { DeviceEventEmitter } from 'react-native';
import InCallManager from 'react-native-incall-manager';
import { createAudioSettings, microphone, speaker, SyncAction, type AudioDevice, type AudioDeviceEvent } from './audioTypes';
import { CrashReporter } from './crash';
import { renewScreenLock } from './screenLock';
import type { Subscription } from './subscription';

export { SyncAction, type AudioConfig, type AudioDevice, type AudioDeviceEvent } from './audioTypes';

const both = { address: '', isSink: true, isSource: true };

/** By the names that the system's routes have; the numbers are Android's. */
const ROUTES: Record<string, AudioDevice> = {
  SPEAKER_PHONE: speaker,
  EARPIECE: { ...speaker, name: 'Earpiece', type: 1 },
  WIRED_HEADSET: { ...both, name: 'Headset', type: 3 },
  BLUETOOTH: { ...both, name: 'Bluetooth', type: 7 },
};

let route = 'SPEAKER_PHONE';
let holders = 0;
const choose = () => void (holders > 0 && InCallManager.chooseAudioRoute(route).catch(CrashReporter.report));

/** The system keeps to a route only while there is a conversation. */
const hold = () => {
  holders += 1;
  // Unless it looks after the routes by itself it knows none, and lets none be chosen; for a video it begins with the speaker.
  if (holders === 1) InCallManager.start({ media: 'video', auto: true });
  choose();
  let isOver = false;
  return () => {
    if (isOver) return;
    isOver = true;
    holders -= 1;
    if (holders > 0) return;
    InCallManager.stop();
    // It keeps the screen on for as long as it runs, and lets it go dark then.
    renewScreenLock().catch(CrashReporter.report);
  };
};

let changes: Subscription | undefined;
let release = () => {};

export const AudioDeviceManager = {
  ...createAudioSettings(({ output }) => {
    route = Object.keys(ROUTES).find((name) => ROUTES[name].type === output.type) ?? 'SPEAKER_PHONE';
    choose();
  }),

  /** Sends a player's sound to the chosen device, until the function that this gives is called. */
  carry: (player: object) => hold(),

  /** Tells about the devices that are there, and then about every change. */
  async startSync(listener: (event: AudioDeviceEvent) => void) {
    await AudioDeviceManager.stopSync();
    let known: AudioDevice[] = [speaker, microphone];
    listener({ type: SyncAction.AUDIO_DEVICES_ADDED, payload: known });
    changes = DeviceEventEmitter.addListener('onAudioDeviceChanged', ({ availableAudioDeviceList = '[]' }) => {
      const names: string[] = JSON.parse(availableAudioDeviceList);
      const present = [microphone, ...names.flatMap((name) => ROUTES[name] ?? [])];
      listener({ type: SyncAction.AUDIO_DEVICES_REMOVED, payload: known.filter((device) => !present.includes(device)) });
      listener({ type: SyncAction.AUDIO_DEVICES_ADDED, payload: present });
      known = present;
    });
    release = hold();
  },

  async stopSync() {
    changes?.remove();
    changes = undefined;
    release();
    release = () => {};
  },
};
