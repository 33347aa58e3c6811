/*
 * Runs the live camera and turns what it takes into a Capture. CameraRecorder settles the mode,
 * the device and the permissions, and draws LiveCamera only when there is a device and the camera
 * is granted; otherwise it shows a spinner, a text or a request. LiveCamera picks a format and
 * sends the trigger to takePhoto, record or stopRecording. Both ways of taking end in handOn,
 * which gives the capture to the caller or, if the screen has closed meanwhile, to heldCaptures.
 * Flash, resolution, mode, lens and sound are kept in the store.
 */
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { flashMessage, flashRefusal } from '../core/flashMessage';
import { CameraPosition, FLASH_OFF, IMAGE, VIDEO } from '../data/camera/enums';
import { Camera as Settings, type CameraSettings } from '../data/camera/settings';
import { failureText } from '../data/transfers/failure';
import { setHideStatusBar } from '../data/view/slices';
import { Camera, useCameraDevice, type CameraDevice, type CameraHandle } from '../platform/camera';
import { CrashReporter } from '../platform/crash';
import { dispatch, state } from '../store/access';
import { useSelect } from '../store/hooks';
import { BackArrow } from '../ui/BackArrow';
import { useBackKey } from '../ui/backKey';
import { Buttons } from '../ui/Buttons';
import { Hooks } from '../ui/Hooks';
import { Spinner } from '../ui/Spinner';
import { absMiddle, cover, font } from '../ui/styles';
import { useBelowTalk } from '../ui/talkButton';
import { useIsOpen } from '../ui/useIsOpen';
import { AccessCard } from './AccessCard';
import { BottomControlBar } from './BottomControlBar';
import { CameraZoom } from './CameraZoom';
import { heldCaptures, photoCapture, videoCapture, type Capture } from './capture';
import { TopControlBar } from './TopControlBar';
import { useCameraAccess } from './useCameraAccess';

const RATIO = 16 / 9;

const chooseFlash = (mode: CameraSettings['flashMode']) => dispatch(Settings.setFlashMode(mode));
const chooseResolution = (resolution: CameraSettings['resolution']) => dispatch(Settings.setResolution(resolution));
/**
 * A press on the mode that is already set also ends here, and then nothing is dispatched.
 */
const chooseMode = (mode: CameraSettings['mode']) => {
  if (mode !== state().camera.mode) dispatch(Settings.setMode(mode));
};
const otherSide = (position: CameraSettings['cameraPosition']) =>
  position === CameraPosition.BACK ? CameraPosition.FRONT : CameraPosition.BACK;
/**
 * Reads the side from the store when pressed, so the function needs no properties and stays the
 * same between renders.
 */
const swapCamera = () => dispatch(Settings.setCameraPosition(otherSide(state().camera.cameraPosition)));

/** Takes the back key, so that no recording is left by it. */
const Locked = () => {
  useBackKey();
  return null;
};

type LiveProperties = {
  device: CameraDevice;
  mode: CameraSettings['mode'];
  /** The user may choose to film. */
  video: boolean;
  /** Whether videos have sound; null until that is decided. */
  audio: boolean | null;
  onToggleAudio: () => void;
  onCaptureComplete: (capture: Capture) => void;
  onCancel: () => void;
};

/**
 * Expects a device and a granted camera, both of which CameraRecorder checks before it draws this.
 */
const LiveCamera = ({ device, mode, video, audio, onToggleAudio, onCaptureComplete, onCancel }: LiveProperties) => {
  const { t } = useTranslation();
  const { cameraPosition, flashMode, resolution: wanted } = useSelect(({ camera }) => camera);
  const formats = Hooks.useDeviceFormats(device, mode, RATIO);
  // The resolution that comes back, and not the wanted one, is what the top bar shows. Without a
  // format no camera is drawn, and a card tells why.
  const { format, resolution } = Hooks.useDeviceFormat(wanted, formats);
  const [zoom] = useState(() => new Animated.Value(device.neutralZoom));
  // The position is watched as well, because two lenses can share a neutral zoom. If both have 1
  // and the user stands at 3, changing the lens still brings the zoom back to 1.
  useEffect(() => zoom.setValue(device.neutralZoom), [zoom, device.neutralZoom, device.position]);

  const camera = useRef<CameraHandle>(null);
  const [isRecording, setRecording] = useState(false);
  const [startTime, setStartTime] = useState<number>();
  // A ref and not state, since it has to count at once, before the next render. Photos and
  // recordings share it, so neither can begin during the other.
  const isBusy = useRef(false);
  const isOpen = useIsOpen();
  const [barHeight, setBarHeight] = useState<number>();
  useBelowTalk(barHeight);

  // The owner is passed in by the caller, who read it before the wait, so a late capture is kept
  // for whoever took it.
  const handOn = (owner: string, capture: Capture) => {
    if (isOpen()) onCaptureComplete(capture);
    else heldCaptures.keep(owner, capture);
  };
  const takePhoto = async () => {
    // The second tap of a hurried hand takes no second photo.
    if (isBusy.current) return;
    // Released in finally, so a failed photo does not block the next one.
    isBusy.current = true;
    const owner = state().me;
    try {
      handOn(owner, photoCapture(await camera.current!.takePhoto()));
    } catch (error) {
      CrashReporter.report(error);
      // The error is reported either way, but a message about it appears only while the screen is
      // open.
      if (isOpen()) flashMessage(t('mobile:errorTakingPicture'));
    } finally {
      isBusy.current = false;
    }
  };
  // Returns at once; the result comes through the callbacks. isBusy stays set from the tap until
  // the recording has ended or failed, unlike isRecording, which is only for drawing.
  const record = () => {
    const owner = state().me;
    let hasBegun = false;
    // The lock is released even when the screen has closed; the state is left alone then.
    const end = () => {
      isBusy.current = false;
      if (!isOpen()) return;
      setRecording(false);
      setStartTime(undefined);
    };
    // Before the start a failure matters only to an open screen. Once filming has begun something
    // may be lost, so the refusal is shown even after the screen has closed.
    const fail = (error: unknown) => {
      CrashReporter.report(error);
      end();
      if (hasBegun) flashRefusal(t('audioRecorder:error:failedToStop'), failureText(error));
      else if (isOpen()) flashMessage(t('audioRecorder:error:failedToStart'));
    };
    if (isBusy.current) return;
    isBusy.current = true;
    // Set before the camera answers, so the bars change and the back key is taken from the tap on.
    setRecording(true);
    try {
      camera.current!.startRecording({
        torch: device.hasTorch && flashMode !== FLASH_OFF,
        onRecordingStarted: () => {
          hasBegun = true;
          // The clock begins when the camera reports the start, not at the tap, so the time it
          // needs to get going is not counted.
          setStartTime(Date.now());
        },
        onRecordingFinished: (taken) => {
          // Resets the recording state before the capture is handed on, since the caller may then
          // replace this screen.
          end();
          handOn(owner, videoCapture(taken));
        },
        onRecordingError: fail,
      });
    } catch (error) {
      // Covers what startRecording throws directly; later errors reach the same function through
      // onRecordingError.
      fail(error);
    }
  };
  // Stopping comes first and does not look at isBusy, which is set for the whole recording. It
  // only asks the camera to stop; the video arrives in onRecordingFinished.
  const handleCapture = () => {
    if (isRecording) camera.current?.stopRecording();
    else if (mode === VIDEO) record();
    else void takePhoto();
  };

  return (
    <>
      {format && (
        <Camera
          ref={camera}
          device={device}
          mode={mode}
          format={format}
          flash={device.hasFlash || device.hasTorch ? flashMode : FLASH_OFF}
          audio={audio ?? undefined}
          zoom={zoom}
          style={cover}
        />
      )}
      {isRecording && <Locked />}
      <TopControlBar
        mode={mode}
        cameraPosition={cameraPosition}
        flashMode={flashMode}
        resolution={resolution}
        audio={audio}
        isRecording={isRecording}
        onCancel={onCancel}
        onToggleAudio={onToggleAudio}
        resolutions={Object.keys(formats) as CameraSettings['resolution'][]}
        recordingStartTime={startTime}
        hasFlash={device.hasFlash}
        hasTorch={device.hasTorch}
        handleFlashSet={chooseFlash}
        handleResolutionSet={chooseResolution}
      />
      <CameraZoom key={device.position} device={device} zoom={zoom}>
        {!format && <AccessCard text={t('camera:err:unsupportedConfiguration')} />}
      </CameraZoom>
      <View onLayout={({ nativeEvent }) => setBarHeight(nativeEvent.layout.height)}>
        <BottomControlBar
          mode={mode}
          isRecording={isRecording}
          handleCapture={handleCapture}
          noOptions={!video}
          handleModeChange={chooseMode}
          handleCameraSwap={swapCamera}
        />
      </View>
    </>
  );
};

type Properties = {
  /** Whether videos can be taken too. */
  video: boolean;
  onCaptureComplete: (capture: Capture) => void;
  onCancel: () => void;
};

/** The live camera, or why there is none. */
export const CameraRecorder = ({ video, onCaptureComplete, onCancel }: Properties) => {
  const { t } = useTranslation();
  const { mode: chosen, cameraPosition, audioMode } = useSelect(({ camera }) => camera);
  // Where only photos are wanted, the mode chosen in the store is overruled here but not changed.
  const mode = video ? chosen : IMAGE;
  const chosenDevice = useCameraDevice(cameraPosition);
  const otherDevice = useCameraDevice(otherSide(cameraPosition));
  // A device's only camera serves for both sides: the choice is remembered, and with no camera there would be no way back from it.
  const device = chosenDevice ?? otherDevice;
  const { camera, microphone, request } = useCameraAccess(mode);
  // The status bar is hidden for as long as this component is mounted, also while it shows a
  // spinner or a request.
  useEffect(() => {
    dispatch(setHideStatusBar(true));
    return () => void dispatch(setHideStatusBar(false));
  }, []);

  // Whoever has filmed with sound before can film without it when the microphone is refused.
  const audio = microphone && microphone !== 'granted' ? false : audioMode;
  // With a granted microphone this switches the sound. Otherwise it asks for access and leaves
  // audioMode as it is, so a remembered choice of sound holds again once access is given.
  const onToggleAudio = () => {
    if (microphone === 'granted') dispatch(Settings.setAudioMode(!audioMode));
    else void request();
  };
  if (camera === 'granted' && device)
    return (
      <View style={styles.screen}>
        <LiveCamera
          device={device}
          mode={mode}
          video={video}
          audio={audio}
          onToggleAudio={onToggleAudio}
          onCaptureComplete={onCaptureComplete}
          onCancel={onCancel}
        />
      </View>
    );
  // Three cases remain: a spinner while the permission is unknown, a text when neither side has a
  // camera, and the request for access when there is one. The back arrow is there in all three.
  return (
    <View style={styles.screen}>
      <BackArrow onPress={onCancel} style={styles.back} />
      <View style={absMiddle}>
        {!camera && <Spinner color="#fff" />}
        {camera && !device && <Text style={styles.text}>{t('common:msg:cameraNotFound')}</Text>}
        {camera && device && (
          <AccessCard text={t('common:msg:noAccessCameraMic')}>
            <Buttons.Default title={t('common:actions:requestAccess')} onPress={request} />
          </AccessCard>
        )}
      </View>
    </View>
  );
};

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: '#000' },
  back: { alignSelf: 'flex-start', width: 60, height: 50 },
  text: { color: '#fff', ...font.REGULAR, fontSize: 18, lineHeight: 25, textAlign: 'center' },
});
