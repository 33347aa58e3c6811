import { useEffect, useState } from 'react';
import { IMAGE } from '../data/camera/enums';
import { goBack } from '../data/view/navigation';
import { readRoute } from '../data/view/route';
import { CrashReporter } from '../platform/crash';
import { Files } from '../platform/files';
import { state } from '../store/access';
import { CameraRecorder } from './CameraRecorder';
import { heldVideos, type Capture } from './capture';
import type { HandedFile } from './destination';
import { UploadFile } from './UploadFile';
import { UploadImage } from './UploadImage';

const remove = ({ uri }: Capture) => void Files.delete(uri).catch(CrashReporter.report);

type Properties = {
  /** Inside a window, which has no route of its own. */
  modal?: boolean;
  /** Whether videos can be taken too, unless the route says so. */
  video?: boolean;
  /** Gets a photo that is not uploaded. */
  handleFileSelect?: (picture: HandedFile) => void;
  onRequestClose?: () => void;
};

/** Takes one photo or video, and hands it to where it is named and sent. For whom it is stands in the route. */
export const CameraView = ({ modal, video = false, handleFileSelect, onRequestClose = goBack }: Properties) => {
  const [{ query }] = useState(() => readRoute(state().route));
  const films = query.video === undefined ? video : query.video === 'true';
  const [capture, setCapture] = useState<Capture | undefined>(() => (films ? heldVideos.find() : undefined));
  useEffect(() => {
    if (films) heldVideos.drop();
  }, [films]);
  // What is sent is a copy of the photo.
  useEffect(() => (capture?.mode === IMAGE ? () => remove(capture) : undefined), [capture]);

  if (!capture) return <CameraRecorder video={films} onCaptureComplete={setCapture} onCancel={onRequestClose} />;
  const close = () => setCapture(undefined);
  if (capture.mode === IMAGE) {
    return <UploadImage imageData={capture} closeUploadScreen={close} {...{ modal, handleFileSelect }} />;
  }
  const discard = () => {
    remove(capture);
    close();
  };
  return <UploadFile file={capture} onRequestClose={discard} />;
};

/** The same as a screen. */
export const CameraScreen = () => <CameraView />;
