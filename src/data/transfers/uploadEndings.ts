import { Files } from '../../platform/files';
import { dispatch } from '../../store/access';
import { addChatMessages, chatAttachmentError } from '../chat/actions';
import type { MessageRecord } from '../chat/message';
import { clearPendingAttachment, updatePendingAttachment } from '../chat/slices';
import { removePlaceholder } from '../files/actions';
import type { PublishRecord } from '../files/requests';
import { pendingChatSubmits } from './pendingChatSubmits';
import type { UploadBundle } from './uploadBundle';

type Publication = { publish: { object: PublishRecord }; message?: MessageRecord };

/** What is to be published once the server has the file, if anything is by then. */
export type Publish = (bundle: UploadBundle, uri: string) => Promise<Publication | undefined>;

const objectOf = ({ id, props: { message, ...object }, file }: UploadBundle, uri: string): PublishRecord => ({
  ...object,
  name: file.name,
  uri,
  placeholder: id,
});

export const toFolder: Publish = async (bundle, uri) => ({ publish: { object: objectOf(bundle, uri) } });

/** The file goes with a message: with the one that has been sent already, or with the one that is still being written. */
export const toChat: Publish = async (bundle, uri) => {
  const object = { ...objectOf(bundle, uri), uploadId: null };
  const { to, attachmentId } = bundle.props.message!;
  // From here on the chat publishes the file itself, with the message that it sends.
  dispatch(updatePendingAttachment(to, attachmentId, object));
  const message = await pendingChatSubmits.peek(bundle.id);
  // An earlier try may have failed, and has marked it.
  if (message) dispatch(addChatMessages(to, [{ ...message, pending: true }]));
  return message && { publish: { object }, message: bundle.attach ? message : undefined };
};

type Sent = Pick<UploadBundle, 'id' | 'props'>;

/** Tells the writer of a message that waits for this file, where the message stands. */
export const markMessage = async ({ id, props }: Sent) => {
  const message = props.message && (await pendingChatSubmits.peek(id));
  if (message?.id) dispatch(chatAttachmentError(props.message!.to, message.id, props.name));
};

/** The file will not come: nothing stands in for it or waits for it any more. */
export const abandon = async (upload: Sent) => {
  const { id, props } = upload;
  dispatch(removePlaceholder(id));
  if (!props.message) return;
  await markMessage(upload);
  dispatch(clearPendingAttachment(props.message.to, props.message.attachmentId));
};

/** For a file of which nothing has been sent yet. */
export const discard = async (bundle: UploadBundle) => {
  await abandon(bundle);
  await pendingChatSubmits.cancel(bundle.id);
  await Promise.allSettled(bundle.copies.map(Files.delete));
};
