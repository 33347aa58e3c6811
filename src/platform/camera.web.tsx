import jsQR from 'jsqr';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { View } from 'react-native';
import { createDevices, within, type CameraDevice, type CameraPosition, type CameraProps } from './cameraTypes';
import { CrashReporter } from './crash';

export type { CameraDevice, CameraFormat, CameraPosition, CameraProps } from './cameraTypes';

// Browsers that zoom a camera are few, so the picture itself is enlarged.
const devices = createDevices(4);

/** The camera on that side of the device, nothing when there is none. Until that is known, there is one. */
export const useCameraDevice = (position: CameraPosition): CameraDevice | undefined => {
  const [missing, setMissing] = useState(!globalThis.navigator?.mediaDevices);
  useEffect(() => {
    navigator.mediaDevices?.enumerateDevices().then(
      (found) => setMissing(!found.some(({ kind }) => kind === 'videoinput')),
      () => undefined,
    );
  }, []);
  // A computer's only camera serves for both sides.
  return missing ? undefined : devices[position];
};

const readEveryMs = 200;
const mostPixels = 640;

/** The QR code in the middle of the picture, as far as it is shown. */
const readCode = (video: HTMLVideoElement, context: CanvasRenderingContext2D, zoom: number) => {
  const { videoWidth, videoHeight } = video;
  const shown = Math.min(videoWidth, videoHeight) / zoom;
  const size = Math.round(Math.min(shown, mostPixels));
  if (!size) return undefined;
  Object.assign(context.canvas, { width: size, height: size });
  context.drawImage(video, (videoWidth - shown) / 2, (videoHeight - shown) / 2, shown, shown, 0, 0, size, size);
  return jsQR(context.getImageData(0, 0, size, size).data, size, size, { inversionAttempts: 'dontInvert' })?.data;
};

const openCamera = (position: CameraPosition) =>
  navigator.mediaDevices.getUserMedia({
    video: { facingMode: position === 'back' ? 'environment' : 'user', width: { ideal: 1920 }, height: { ideal: 1080 } },
  });

/** The live picture of a camera. */
export const Camera = ({ device, zoom, onCodesRead, style }: CameraProps) => {
  const video = useRef<HTMLVideoElement>(null);
  const factor = useRef(device.neutralZoom);

  useEffect(() => {
    const id = zoom?.addListener(({ value }) => {
      factor.current = within(value, device);
      if (video.current) video.current.style.transform = `scale(${factor.current})`;
    });
    return () => {
      if (id) zoom?.removeListener(id);
    };
  }, [zoom, device]);

  const look = useEffectEvent((context: CanvasRenderingContext2D) => {
    const value = onCodesRead && video.current && readCode(video.current, context, factor.current);
    if (value) onCodesRead([{ value }]);
  });

  useEffect(() => {
    const context = document.createElement('canvas').getContext('2d', { willReadFrequently: true })!;
    const looking = setInterval(() => look(context), readEveryMs);
    const stream = openCamera(device.position);
    let open = true;
    stream.then((started) => {
      if (open && video.current) video.current.srcObject = started;
    }, CrashReporter.report);
    return () => {
      open = false;
      clearInterval(looking);
      stream.then(
        (started) => started.getTracks().forEach((track) => track.stop()),
        () => undefined,
      );
    };
  }, [device.position]);

  return (
    <View style={[style, { overflow: 'hidden' }]}>
      <video ref={video} autoPlay muted playsInline style={{ width: '100%', height: '100%', objectFit: 'cover' }} />
    </View>
  );
};
