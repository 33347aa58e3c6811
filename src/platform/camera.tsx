import { CameraView } from 'expo-camera';
import { hasPlatformFeatureAsync } from 'expo-device';
import { useEffect, useImperativeHandle, useRef, useState } from 'react';
import { DeviceEventEmitter, Image } from 'react-native';
import { createDevice, within, type CameraDevice, type CameraPosition, type CameraProps } from './cameraTypes';
import { CrashReporter } from './crash';

export type { CameraDevice, CameraFormat, CameraHandle, CameraPosition, CameraProps, Photo, Video } from './cameraTypes';

// The system does not tell how near a camera gets; most reach this.
const MAX_ZOOM = 8;
// On each side the system picks the camera that stands for all lenses there. Its light is at the back.
const devices = { back: createDevice('back', MAX_ZOOM, true), front: createDevice('front', MAX_ZOOM, false) };
const withoutLight = createDevice('back', MAX_ZOOM, false);
const features = { back: 'android.hardware.camera', front: 'android.hardware.camera.front' };

const isMissing = async (feature: string) => !(await hasPlatformFeatureAsync(feature));

/** The camera on that side of the device, nothing when there is none. Until that is known, there is one. */
export const useCameraDevice = (position: CameraPosition): CameraDevice | undefined => {
  const [missing, setMissing] = useState<{ camera?: CameraPosition; light?: boolean }>({});
  useEffect(() => {
    Promise.all([isMissing(features[position]), isMissing('android.hardware.camera.flash')]).then(
      ([camera, light]) => setMissing({ camera: camera ? position : undefined, light }),
      () => undefined,
    );
  }, [position]);
  if (missing.camera === position) return undefined;
  return missing.light && position === 'back' ? withoutLight : devices[position];
};

/** Counts the turns of the device. From one side onto the other the window keeps its shape, so that does not tell. */
const useTurns = () => {
  const [turns, setTurns] = useState(0);
  useEffect(() => {
    const handle = DeviceEventEmitter.addListener('namedOrientationDidChange', () => setTurns((count) => count + 1));
    return () => handle.remove();
  }, []);
  return turns;
};

const qualities = { 2160: '2160p', 1080: '1080p', 720: '720p', 480: '480p' } as const;

const createOpening = () => {
  let tell = () => {};
  const over = new Promise<void>((resolve) => (tell = resolve));
  return { over, tell };
};

/** The live picture of a camera, and what it takes. In the background the system switches it off. */
export const Camera = ({ ref, device, mode = 'image', format, flash, audio = false, zoom, onCodesRead, style }: CameraProps) => {
  const view = useRef<CameraView>(null);
  const [opening] = useState(createOpening);
  const [torch, setTorch] = useState(false);
  const [factor, setFactor] = useState(device.neutralZoom);
  useEffect(() => {
    const id = zoom?.addListener(({ value }) => setFactor(value));
    return () => {
      if (id) zoom?.removeListener(id);
    };
  }, [zoom]);

  const isFilm = mode === 'video';
  const [isRecording, setRecording] = useState(false);
  const turns = useTurns();
  const known = useRef(turns);
  // A video keeps the turn that the phone had when its camera was opened, so it is opened anew after a turn, but not while it records.
  useEffect(() => {
    if (isRecording || known.current === turns) return;
    known.current = turns;
    // A second view in place of this one would lose the camera again as soon as this one goes.
    if (isFilm) view.current?.resumePreview().catch(CrashReporter.report);
  }, [isFilm, isRecording, turns]);

  useImperativeHandle(ref, () => ({
    async takePhoto() {
      // Before that the system takes none, and never answers.
      await opening.over;
      // The camera's own file is the fastest, and keeps everything that it knows about the picture.
      const photo = await view.current!.takePictureAsync({ quality: 1, skipProcessing: true, shutterSound: false });
      const size = photo.width > 0 && photo.height > 0 ? photo : await Image.getSize(photo.uri);
      return { path: photo.uri, width: size.width, height: size.height };
    },
    startRecording({ torch: light, onRecordingStarted, onRecordingFinished, onRecordingError }) {
      const end = () => {
        setTorch(false);
        setRecording(false);
      };
      const recording = view.current!.recordAsync();
      setTorch(light);
      setRecording(true);
      onRecordingStarted();
      recording.then(
        (video) => {
          end();
          if (video) onRecordingFinished({ path: video.uri, isTempFile: true });
          else onRecordingError(new Error('The camera has gone'));
        },
        (error) => {
          end();
          onRecordingError(error);
        },
      );
    },
    stopRecording: () => view.current?.stopRecording(),
  }));

  return (
    <CameraView
      ref={view}
      style={style}
      facing={device.position}
      mode={isFilm ? 'video' : 'picture'}
      ratio={format && '16:9'}
      pictureSize={format && `${format.photoWidth}x${format.photoHeight}`}
      videoQuality={format && qualities[format.videoHeight as keyof typeof qualities]}
      flash={flash}
      mute={!audio}
      enableTorch={torch}
      animateShutter={false}
      onCameraReady={opening.tell}
      zoom={factor > device.neutralZoom ? within(factor, device) / device.maxZoom : 0}
      barcodeScannerSettings={{ barcodeTypes: ['qr'] }}
      onBarcodeScanned={onCodesRead && (({ data }) => onCodesRead([{ value: data }]))}
    />
  );
};
