import { openAndClose } from './browserDevices';
import { checkPermission, Permissions } from './permissions';
import { createAudioSettings, microphone, speaker, SyncAction, type AudioDevice, type AudioDeviceEvent } from './audioTypes';

export { SyncAction, type AudioConfig, type AudioDevice, type AudioDeviceEvent } from './audioTypes';

const toAudioDevice = ({ kind, deviceId, label }: MediaDeviceInfo): AudioDevice => {
  const builtIn = kind === 'audioinput' ? microphone : speaker;
  // A browser names its devices only to a page that may use the microphone.
  return { ...builtIn, name: label || builtIn.name, address: deviceId === 'default' ? '' : deviceId };
};

const findDevices = async () => {
  const devices = (await globalThis.navigator?.mediaDevices?.enumerateDevices()) ?? [];
  return devices.filter(({ kind }) => kind !== 'videoinput');
};

let hasOpened = false;
/** Firefox tells them apart only for a page that has used the microphone since it was loaded. */
const areHidden = async (devices: MediaDeviceInfo[]) =>
  !hasOpened && devices.some(({ deviceId }) => !deviceId) && (await checkPermission(Permissions.RECORD_AUDIO)) === 'granted';

const listDevices = async () => {
  let devices = await findDevices();
  if (await areHidden(devices)) {
    hasOpened = true;
    await openAndClose({ audio: true }).catch(() => undefined);
    devices = await findDevices();
  }
  return devices.map(toAudioDevice);
};

const missingIn = (others: AudioDevice[]) => (device: AudioDevice) =>
  !others.some(({ type, address, name }) => type === device.type && address === device.address && name === device.name);

let stop: (() => void) | undefined;

type Player = { setSinkId?: (id: string) => Promise<void> };
const players = new Set<Player>();
let loudspeaker = '';
// A device that has been unplugged is refused, and the sound stays where it is.
const lead = (player: Player) => void player.setSinkId?.(loudspeaker).catch(() => undefined);

export const AudioDeviceManager = {
  ...createAudioSettings(({ output }) => {
    loudspeaker = output.address;
    players.forEach(lead);
  }),

  /** Sends a player's sound to the chosen device, until the function that this gives is called. */
  carry: (player: object) => {
    players.add(player as Player);
    if (loudspeaker) lead(player as Player);
    return () => void players.delete(player as Player);
  },

  /** Tells about the devices that are there, and then about every change. */
  async startSync(listener: (event: AudioDeviceEvent) => void) {
    AudioDeviceManager.stopSync();
    let known: AudioDevice[] = [];
    let open = true;
    const update = async () => {
      const devices = await listDevices().catch(() => known);
      if (!open) return;
      const removed = known.filter(missingIn(devices));
      const added = devices.filter(missingIn(known));
      known = devices;
      if (removed.length) listener({ type: SyncAction.AUDIO_DEVICES_REMOVED, payload: removed });
      if (added.length) listener({ type: SyncAction.AUDIO_DEVICES_ADDED, payload: added });
    };
    const source = globalThis.navigator?.mediaDevices;
    source?.addEventListener('devicechange', update);
    stop = () => {
      open = false;
      source?.removeEventListener('devicechange', update);
    };
    await update();
  },

  async stopSync() {
    stop?.();
    stop = undefined;
  },
};
