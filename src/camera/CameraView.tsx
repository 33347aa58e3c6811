import { useState } from 'react';
import { IMAGE } from '../data/camera/enums';
import type { HandedFile } from '../data/transfers/newFile';
import { goBack } from '../data/view/navigation';
import { readRoute } from '../data/view/route';
import { CrashReporter } from '../platform/crash';
import { Files } from '../platform/files';
import { state } from '../store/access';
import { askToDelete } from '../ui/media/askToDelete';
import { CameraRecorder } from './CameraRecorder';
import { heldCaptures, type Capture } from './capture';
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
  const [capture, setCapture] = useState(() => heldCaptures.find(films));

  const take = (taken: Capture) => {
    heldCaptures.keep(state().me, taken);
    setCapture(taken);
  };
  if (!capture) return <CameraRecorder video={films} onCaptureComplete={take} onCancel={onRequestClose} />;
  const discard = () => {
    heldCaptures.drop(capture);
    remove(capture);
    setCapture(undefined);
  };
  /** From now on the camera is free, even while the photo is still being made ready. */
  const send = () => {
    const owner = state().me;
    heldCaptures.drop(capture);
    return () => heldCaptures.keep(owner, capture);
  };
  const finish = () => {
    const owner = state().me;
    heldCaptures.drop(capture);
    // What is sent is a copy of the photo.
    if (capture.mode === IMAGE) remove(capture);
    return (uri: string) => heldCaptures.keep(owner, { ...capture, uri });
  };
  if (capture.mode === IMAGE) {
    return (
      <UploadImage
        imageData={capture}
        closeUploadScreen={discard}
        onBack={onRequestClose}
        onSending={send}
        onSent={finish}
        modal={modal}
        handleFileSelect={handleFileSelect}
      />
    );
  }
  return <UploadFile file={capture} onRequestClose={() => askToDelete(discard)} onBack={onRequestClose} onSent={finish} />;
};

/** The same as a screen. */
export const CameraScreen = () => <CameraView />;
