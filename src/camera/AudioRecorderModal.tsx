/*
 * Shows either the recorder or, once there is a clip, the form that names and sends it. The clip
 * lives in two places: in the component's state, which decides what is drawn, and in heldClips,
 * which outlasts the window. hold and drop change both together. Closing the window touches
 * neither, so the next one finds the clip again, while sending or discarding takes it out.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { flashMessage } from '../core/flashMessage';
import type { NodeId } from '../data/files/types';
import { ownerOf, queueNewFile } from '../data/transfers/newFile';
import type { AudioRecording } from '../platform/audioRecorder';
import { CrashReporter } from '../platform/crash';
import { Files } from '../platform/files';
import { state } from '../store/access';
import { useSelect } from '../store/hooks';
import { askToDelete } from '../ui/media/askToDelete';
import { heldClips } from '../ui/media/useAudioRecorder';
import { ModalWindow } from '../ui/ModalWindow';
import { PageHeader } from '../ui/PageHeader';
import { AudioRecorderPanel } from './AudioRecorderPanel';
import { defaultName } from './names';
import { Upload, type Submission } from './Upload';

type Properties = {
  onClose: () => void;
  /** The folder that gets the clip; in a chat that of the recipient. */
  nodeId?: NodeId;
  containerType?: string;
  /** To whom the clip goes with the next message. */
  chatRecipient?: string;
};

const Recorder = ({ onClose, nodeId, containerType, chatRecipient }: Properties) => {
  const { t } = useTranslation();
  const theme = useSelect((current) => current.theme);
  // A finished clip waits for its owner, however this window was closed.
  const [recording, setRecording] = useState(heldClips.find);

  const hold = (next: AudioRecording) => {
    heldClips.keep(state().me, next);
    setRecording(next);
  };
  // Forgets the clip but leaves its file alone, because a queued upload still needs it; only
  // discard deletes the file.
  const drop = () => {
    if (recording) heldClips.drop(recording);
    setRecording(undefined);
  };
  const handleSubmit = ({ fileName, fileExtension, uri, size, contentType, coords, mappable, isTempFile }: Submission) => {
    if (!chatRecipient) flashMessage(t('mobile:queuingUpload'));
    // Read now and not inside takeBack, so that a clip that comes back goes to whoever sent it,
    // even if state().me has changed by then.
    const owner = state().me;
    queueNewFile({
      file: { name: fileName || defaultName(state(), fileExtension), uri, size, type: contentType },
      setJid: ownerOf(nodeId),
      coords: coords ? { ...coords, mappable } : undefined,
      containerType,
      parentNode: nodeId,
      isTempFile,
      recipient: chatRecipient,
      takeBack: recording && (() => heldClips.keep(owner, recording)),
    });
    // Comes after queueNewFile, which has been given the way to take the clip back.
    drop();
    onClose();
  };

  if (recording) {
    // The clip is dropped without waiting for the deletion, whose failure is only reported.
    const discard = () => {
      Files.delete(recording.uri).catch(CrashReporter.report);
      drop();
    };
    // The key gives another clip a fresh form. onBack keeps the clip for later, while onClose asks
    // before it is deleted.
    return <Upload key={recording.uri} file={recording} onSubmit={handleSubmit} onClose={() => askToDelete(discard)} onBack={onClose} />;
  }
  return (
    <>
      <PageHeader title={t('common:nouns:audioRecorder')} theme={theme} onBack={onClose} />
      <AudioRecorderPanel onRecordingComplete={hold} />
    </>
  );
};

/** Records a voice clip for a folder or a conversation. */
export const AudioRecorderModal = ({ visible = true, ...recorder }: Properties & { visible?: boolean }) => {
  const { t } = useTranslation();
  return (
    <ModalWindow visible={visible} onRequestClose={recorder.onClose} accessibilityLabel={t('common:nouns:audioRecorder')}>
      <Recorder {...recorder} />
    </ModalWindow>
  );
};
