import { randomUUID } from 'node:crypto';
import { mkdirSync, writeFileSync } from 'node:fs';
import type { App } from '../app';
import type { StandIn } from '../expoBridge';
import { createPhoto } from './pictures';

const SIZE = { width: 64, height: 48 };

/** The camera's view. It takes nothing before the camera is open, and never answers who asks for it then. */
export const camera = ({ device, activity, appearing, toView }: App): Record<string, StandIn> => {
  const open = new Set<number>();
  appearing.set('ViewManagerAdapter_ExpoCamera', async ({ tag }) => {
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
          mkdirSync(new URL('Camera', device.caches), { recursive: true });
          const uri = `${device.caches}Camera/${randomUUID()}.jpg`;
          writeFileSync(new URL(uri), createPhoto(SIZE));
          return { uri, ...SIZE };
        },
        resumePreview: () => {},
        pausePreview: () => {},
      },
    },
  };
};
