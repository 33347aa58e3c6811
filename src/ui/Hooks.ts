/*
 * Gathers hooks for audio devices, camera formats, deep links and earlier values in one object,
 * next to some that are only passed on from other modules. Those that subscribe do so in an effect
 * and end the subscription in its cleanup. The camera hooks only memoize what the functions of
 * `cameraFormats` choose.
 */
import { useEffect, useMemo, useState } from 'react';
import { IMAGE } from '../data/camera/enums';
import type { DeepLinkEvent } from '../data/links/service';
import { deepLinks } from '../data/links/service';
import { AudioDeviceManager, SyncAction, type AudioDevice, type AudioDeviceEvent } from '../platform/audioDevices';
import { dispatch } from '../store/access';
import { chooseFormat, chooseFormats, pickFormat, type CameraFormat, type FormatKind } from './cameraFormats';
import { useTimer } from './useTimer';

type AudioDevices = Record<string, AudioDevice>;

/**
 * The name is not part of the key, so a device reported again under a new name replaces its old
 * entry. The same address as sink and as source gives two entries.
 */
const keyOf = ({ type, address, isSink, isSource }: AudioDevice) => [type, address, isSink, isSource].join(':');

/**
 * Works on a copy, because React would ignore a state object that is changed in place. Adding a
 * device twice or removing an unknown one does no harm to the rest.
 */
const applyChange = (devices: AudioDevices, { type, payload }: AudioDeviceEvent) => {
  const changed = { ...devices };
  for (const device of payload) {
    if (type === SyncAction.AUDIO_DEVICES_ADDED) changed[keyOf(device)] = device;
    if (type === SyncAction.AUDIO_DEVICES_REMOVED) delete changed[keyOf(device)];
  }
  return changed;
};

/** The audio devices that are there now; none while it is not enabled. */
const useAudioDevices = (enabled = true) => {
  const [devices, setDevices] = useState<AudioDevices>({});
  useEffect(() => {
    if (!enabled) return;
    // The updater form lets several events in a row build on each other's result and not on the
    // list of an old render.
    void AudioDeviceManager.startSync((event) => setDevices((current) => applyChange(current, event)));
    return () => {
      void AudioDeviceManager.stopSync();
      setDevices({});
    };
  }, [enabled]);
  return devices;
};

type Device<F> = { formats: readonly F[] };

const useCameraFormat = <F extends CameraFormat>(device: Device<F> | undefined, target: number, ratio: number, kind: FormatKind) =>
  useMemo(() => device && chooseFormat(device.formats, target, ratio, kind), [device, target, ratio, kind]);

const useDeviceFormats = <F extends CameraFormat>(device: Device<F> | undefined, mode: string, ratio: number) => {
  // Every mode other than `IMAGE` counts as video.
  const kind = mode === IMAGE ? 'photo' : 'video';
  return useMemo(() => chooseFormats(device, ratio, kind), [device, ratio, kind]);
};

/**
 * A listener written in place subscribes anew on each render, so callers should pass a stable one.
 * `unsubscribe` is handed over detached from its object and must work without `this`.
 */
const useDeepLink = (listener: (event: DeepLinkEvent) => void) => {
  useEffect(() => deepLinks.observable.subscribe(listener).unsubscribe, [listener]);
};

/** What the value was before it last changed. */
const usePrevious = <T>(value: T) => {
  // For the values 1, 1, 2 this returns undefined, undefined, 1. Setting state while rendering
  // makes React render again at once, and the `Object.is` check ends that loop.
  const [[previous, current], setValues] = useState<[T | undefined, T]>([undefined, value]);
  if (Object.is(current, value)) return previous;
  setValues([current, value]);
  return current;
};

/** Small functions that several screens call while they render. */
export const Hooks = {
  useAppDispatch: () => dispatch,
  useAudioDevices,
  useCameraFormat,
  useDeepLink,
  useDeviceFormat: pickFormat,
  useDeviceFormats,
  usePrevious,
  useTimer,
};
