/*
 * Stands in for Expo's camera module. A view that appears with the permission granted counts as
 * open once the device's camera has opened, and is told so by an event. Pictures and films become
 * files in the cache folder, and the app gets their addresses.
 */
import { randomUUID } from 'node:crypto';
import { mkdirSync, writeFileSync } from 'node:fs';
import type { App } from '../app';
import type { StandIn } from '../expoBridge';
import { createPhoto } from './pictures';

const SIZE = { width: 64, height: 48 };
const FILM = Buffer.alloc(100_000, 'film');

/** The camera's view. It takes nothing before the camera is open, and never answers who asks for it then. */
export const camera = ({ device, activity, appearing, toView }: App): Record<string, StandIn> => {
  const open = new Set<number>();
  // Each recording puts its own resolver here, so the film is written only when the app stops it.
  // Until then stopping does nothing.
  let stop = () => {};
  const write = (ending: string, content: Uint8Array) => {
    mkdirSync(new URL('Camera', device.caches), { recursive: true });
    const uri = `${device.caches}Camera/${randomUUID()}.${ending}`;
    writeFileSync(new URL(uri), content);
    return uri;
  };
  appearing.set('ViewManagerAdapter_ExpoCamera', async ({ tag }) => {
    // The grant is looked up once, as the view appears: one given later does not open this view.
    if (device.grants.get('android.permission.CAMERA') !== 'granted') return;
    await device.cameraOpens;
    open.add(tag);
    toView(tag, 'topCameraReady');
  });
  activity.changes.add(() => {
    for (const tag of open) if (activity.isSeen()) toView(tag, 'topCameraReady');
  });
  return {
    ExpoCamera: {
      isModernBarcodeScannerAvailable: true,
      toggleRecordingAsyncAvailable: true,
      ExpoCameraView: {
        takePicture: (tag: number) => {
          if (!open.has(tag)) return new Promise(() => {});
          return { uri: write('jpg', createPhoto(SIZE)), ...SIZE };
        },
        /** Answers when it ends. */
        record: () => new Promise((resolve) => (stop = () => resolve({ uri: write('mp4', FILM) }))),
        stopRecording: () => stop(),
        resumePreview: () => {},
        pausePreview: () => {},
      },
    },
  };
};
