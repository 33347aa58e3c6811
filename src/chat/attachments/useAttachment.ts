import type { RefObject } from 'react';
import { clearPendingAttachment, setMessageDraft, updatePendingAttachment } from '../../data/chat/slices';
import { ServiceRegistry } from '../../data/services';
import { setByJid } from '../../data/sets/selectors';
import { failureText, flashUploadFailure } from '../../data/transfers/failure';
import { queueNewFile } from '../../data/transfers/newFile';
import type { AudioRecording } from '../../platform/audioRecorder';
import { CrashReporter } from '../../platform/crash';
import { dispatch, state, type Thunk } from '../../store/access';
import { useSelect } from '../../store/hooks';
import { heldClips } from '../../ui/media/useAudioRecorder';
import { hasModal } from '../../ui/modalRegistry';
import type { ComposerHandle } from '../ChatComposer';
import type { Recipient } from '../recipients';
import { canAttach, sendAttachment } from './sendAttachment';

/** The text has been sent from a composer that was left meanwhile. */
const clearDraft =
  (jid: string, sent: string): Thunk =>
  (dispatch, getState) => {
    if (getState().messageDrafts[jid] === sent) dispatch(setMessageDraft(jid, ''));
  };

/** The file that waits to go out with the next message to somebody. */
export const useAttachment = (recipient: Recipient, composer: RefObject<ComposerHandle | null>) => {
  const { jid } = recipient;
  const attachment = useSelect(({ pendingAttachments }) => pendingAttachments[jid]?.[0]);
  const canPublish = useSelect(() => hasModal('FileModal') && canAttach(jid));

  /** Until the file is there, somebody else may have been chosen and other words written: only what has gone out is cleared. */
  const send = async (text: string) => {
    if (!attachment) return;
    const { attachmentId } = attachment;
    const mark = (isSending: boolean) => dispatch(updatePendingAttachment(jid, attachmentId, { isSending }));
    mark(true);
    const isSent = await sendAttachment(recipient, text, attachment).catch((error) => {
      CrashReporter.report(error);
      flashUploadFailure(attachment.name, failureText(error));
    });
    if (!isSent) return void mark(false);
    dispatch(clearPendingAttachment(jid, attachmentId));
    if (composer.current?.jid !== jid) dispatch(clearDraft(jid, text));
    else if (composer.current.value === text) composer.current.clear();
  };
  const cancel = (attachmentId: string, uploadId?: string | null) => {
    if (uploadId) ServiceRegistry.Upload.cancel(uploadId).catch(CrashReporter.report);
    dispatch(clearPendingAttachment(jid, attachmentId));
  };
  /** It waits for the send button like any other file. */
  const attachRecording = (recording: AudioRecording) => {
    const { name, uri, size, type, isTempFile } = recording;
    const { me } = state();
    const set = setByJid(state(), jid);
    if (!set) return;
    const takeBack = () => heldClips.keep(me, recording);
    queueNewFile({ file: { name, uri, size, type }, setJid: jid, parentNode: set.rootNodeId, isTempFile, recipient: jid, takeBack });
  };
  return { attachment, canPublish, isSending: !!attachment?.isSending, send, cancel, attachRecording };
};
