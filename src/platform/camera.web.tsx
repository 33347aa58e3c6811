/*
 * Shows a camera's stream in a video element and takes photos, films and QR codes from that
 * element. An effect opens the stream while the page is in sight and puts it into the element's
 * `srcObject`, where the light and the format find its track. The zoom lives in a ref and only
 * stretches the element by a style, so whatever reads the picture has to apply the factor again.
 * What an opened camera can do goes into `devices`, which the hook hands on to the components that
 * use it.
 */
import jsQR from 'jsqr';
import { useEffect, useEffectEvent, useImperativeHandle, useRef, useState, useSyncExternalStore } from 'react';
import { View } from 'react-native';
import { AppState } from './appState';
import { canvasFor, fileFor, film, paint } from './browserFilm';
import { createDevice, within, type CameraDevice, type CameraFormat, type CameraPosition, type CameraProps } from './cameraTypes';
import { CrashReporter } from './crash';
import { Files } from './files';
import { createListeners } from './subscription';
import { stopStream } from './webrtc';

export type { CameraDevice, CameraFormat, CameraHandle, CameraPosition, CameraProps, Photo, Video } from './cameraTypes';

// Browsers that zoom a camera are few, so the picture itself is enlarged.
const MAX_ZOOM = 4;
const devices = { back: createDevice('back', MAX_ZOOM, false), front: createDevice('front', MAX_ZOOM, false) };
const learned = createListeners<void>();

/** What a camera can do is known once it has been opened. */
const learn = (position: CameraPosition, track: MediaStreamTrack) => {
  const { width, height, torch } = (track.getCapabilities?.() ?? {}) as MediaTrackCapabilities & { torch?: boolean };
  const device = createDevice(position, MAX_ZOOM, !!torch);
  // Sorted, so that it does not matter which way round the camera names its sides; an unknown side
  // sets no limit. With 1280 and 720 as the most, the sizes 1280x720 and 854x480 remain.
  const [short, long] = [width?.max ?? Infinity, height?.max ?? Infinity].sort((a, b) => a - b);
  const formats = device.formats.filter((format) => format.photoWidth <= long && format.photoHeight <= short);
  // A new object takes the old one's place, because the hook's store compares by identity and
  // would miss a change made inside it. If no size fits, the smallest stays, so the list is never
  // empty.
  devices[position] = { ...device, formats: formats.length > 0 ? formats : device.formats.slice(-1) };
  learned.emit();
};

/** The camera on that side of the device, nothing when there is none. Until that is known, there is one. */
export const useCameraDevice = (position: CameraPosition): CameraDevice | undefined => {
  // Without `mediaDevices` the answer is no camera from the first drawing on, and the effect below
  // has nothing to ask.
  const [missing, setMissing] = useState(!globalThis.navigator?.mediaDevices);
  useEffect(() => {
    const media = navigator.mediaDevices;
    const look = () =>
      media?.enumerateDevices().then(
        (found) => setMissing(!found.some(({ kind }) => kind === 'videoinput')),
        () => undefined,
      );
    void look();
    media?.addEventListener('devicechange', look);
    return () => media?.removeEventListener('devicechange', look);
  }, []);
  const device = useSyncExternalStore(
    (listener) => learned.add(listener).remove,
    () => devices[position],
  );
  // A computer's only camera serves for both sides.
  return missing ? undefined : device;
};

const readEveryMs = 200;
const mostPixels = 640;

/** The QR code in the middle of the picture, as far as it is shown. */
const readCode = (video: HTMLVideoElement, context: CanvasRenderingContext2D, zoom: number) => {
  const { videoWidth, videoHeight } = video;
  // The side of the middle square in the video's own pixels. A picture of 1920x1080 at zoom 2
  // gives 540, cut out from 690, 270; at zoom 1 it gives 1080, which is drawn smaller, at 640.
  const shown = Math.min(videoWidth, videoHeight) / zoom;
  const size = Math.round(Math.min(shown, mostPixels));
  // Before the first picture the video measures 0, and a canvas without a size has no pixels to
  // read.
  if (!size) return undefined;
  Object.assign(context.canvas, { width: size, height: size });
  context.drawImage(video, (videoWidth - shown) / 2, (videoHeight - shown) / 2, shown, shown, 0, 0, size, size);
  return jsQR(context.getImageData(0, 0, size, size).data, size, size, { inversionAttempts: 'dontInvert' })?.data;
};

/** The nearest that the camera has. Otherwise the browser would cut its picture to that shape, which loses most of it when it is upright. */
const sizeOf = (format?: CameraFormat) => ({
  width: { ideal: format?.photoWidth ?? 1920 },
  height: { ideal: format?.photoHeight ?? 1080 },
  resizeMode: 'none',
});
const openCamera = (position: CameraPosition, format?: CameraFormat) =>
  navigator.mediaDevices.getUserMedia({ video: { facingMode: position === 'back' ? 'environment' : 'user', ...sizeOf(format) } });

/**
 * Does nothing while no stream is attached. A refusal is reported but not thrown, so a photo is
 * still taken when the light fails.
 */
const setTorch = async (video: HTMLVideoElement, torch: boolean) => {
  const [track] = (video.srcObject as MediaStream | null)?.getVideoTracks() ?? [];
  await track?.applyConstraints({ advanced: [{ torch } as MediaTrackConstraintSet] }).catch(CrashReporter.report);
};
/** A camera takes a moment to get used to its own light. */
const LIT_MS = 300;

const takePhoto = async (video: HTMLVideoElement, zoom: number) => {
  const context = canvasFor(video);
  paint(context, video, zoom);
  const { canvas } = context;
  const { width, height } = canvas;
  const content = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg', 1));
  if (!content) throw new Error('The browser gave no picture');
  const path = fileFor('jpg');
  await Files.write(path, content);
  return { path, width, height };
};

/** Whether the page can be seen: nobody is filmed behind it. */
const useInSight = () =>
  useSyncExternalStore(
    (listener) => AppState.add(listener).remove,
    () => AppState.current() === 'active',
  );

/** The live picture of a camera, and what it takes. */
export const Camera = ({ ref, device, format, flash = 'off', audio, zoom, onCodesRead, style }: CameraProps) => {
  const video = useRef<HTMLVideoElement>(null);
  // A ref and not a state: the zoom can change with every move of a finger, and nothing has to be
  // drawn anew for it.
  const factor = useRef(device.neutralZoom);
  const stopFilm = useRef<() => void>(undefined);
  const { position, hasTorch } = device;
  const inSight = useInSight();

  useEffect(() => {
    const id = zoom?.addListener(({ value }) => {
      factor.current = within(value, device);
      if (video.current) video.current.style.transform = `scale(${factor.current})`;
    });
    return () => {
      if (id) zoom?.removeListener(id);
    };
  }, [zoom, device]);

  // Sees the latest `onCodesRead` at each look, so an owner that passes a new function with every
  // drawing does not restart the timer; only whether there is one counts for the effect.
  const look = useEffectEvent((context: CanvasRenderingContext2D) => {
    const value = onCodesRead && video.current && readCode(video.current, context, factor.current);
    if (value) onCodesRead([{ value }]);
  });
  const reads = !!onCodesRead;
  useEffect(() => {
    if (!reads) return;
    const context = document.createElement('canvas').getContext('2d', { willReadFrequently: true })!;
    const looking = setInterval(() => look(context), readEveryMs);
    return () => clearInterval(looking);
  }, [reads]);

  // The format is read when the camera opens but is no reason to open it again; a later change
  // goes to the running track in the effect further down.
  const open = useEffectEvent(() => openCamera(position, format));
  // Depends on the position and not on the whole device: `learn` replaces the device after each
  // opening, and with that as a dependency the camera would be opened over and over.
  useEffect(() => {
    if (!inSight) return;
    const element = video.current!;
    const stream = open();
    let isOpen = true;
    stream.then((started) => {
      // The browser may answer after this effect has been cleaned up; such a late stream must not
      // take the place of a newer one.
      if (!isOpen) return;
      element.srcObject = started;
      const [track] = started.getVideoTracks();
      // It was unplugged, or taken away: what has been filmed stays.
      track.onended = () => stopFilm.current?.();
      learn(position, track);
    }, CrashReporter.report);
    return () => {
      isOpen = false;
      stopFilm.current?.();
      // Goes through the promise, so that a stream which is still being opened is stopped as well
      // as soon as it arrives. Otherwise the camera would stay on with nobody holding it.
      stream.then(stopStream, () => undefined);
      element.srcObject = null;
    };
  }, [position, inSight]);
  useEffect(() => {
    const [track] = (video.current?.srcObject as MediaStream | null)?.getVideoTracks() ?? [];
    void track?.applyConstraints(sizeOf(format)).catch(CrashReporter.report);
  }, [format]);

  // Made anew with each drawing, as there is no list of dependencies, so the methods use the
  // current flash, sound and device.
  useImperativeHandle(ref, () => ({
    async takePhoto() {
      const element = video.current!;
      // `auto` lights the picture just as `on` does, since nothing here measures how bright it is.
      const isLit = hasTorch && flash !== 'off';
      if (isLit) await setTorch(element, true);
      if (isLit) await new Promise((resolve) => setTimeout(resolve, LIT_MS));
      try {
        return await takePhoto(element, factor.current);
      } finally {
        if (isLit) await setTorch(element, false);
      }
    },
    startRecording({ torch, onRecordingStarted, onRecordingFinished, onRecordingError }) {
      // Kept for the whole film: its end may come after the view has gone, when the ref is empty.
      const element = video.current!;
      const end = () => {
        stopFilm.current = undefined;
        if (torch) void setTorch(element, false);
      };
      if (torch) void setTorch(element, true);
      // The zoom is handed over as a function, so that a film which is drawn picture by picture
      // follows it while it runs.
      stopFilm.current = film(
        { video: element, zoom: () => factor.current, audio },
        {
          onRecordingStarted,
          onRecordingFinished: (taken) => {
            end();
            onRecordingFinished(taken);
          },
          onRecordingError: (error) => {
            end();
            onRecordingError(error);
          },
        },
      );
    },
    stopRecording: () => stopFilm.current?.(),
  }));

  return (
    <View style={[style, { overflow: 'hidden' }]}>
      <video ref={video} autoPlay muted playsInline style={{ width: '100%', height: '100%', objectFit: format ? 'contain' : 'cover' }} />
    </View>
  );
};
