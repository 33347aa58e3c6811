import { LocalDatabase } from '../../net/database';
import type { MessageRecord } from '../chat/message';

const table = () => LocalDatabase.getTable('pendingChatSubmits');

/** Messages that have been sent before their file was uploaded, by the upload's id. They outlive a restart, as the upload does. */
export const pendingChatSubmits = {
  submit: async (uploadId: string, message: MessageRecord): Promise<void> => void (await table().set(uploadId, message)),
  cancel: async (uploadId: string): Promise<void> => table().delete(uploadId),
  all: (): Promise<Record<string, MessageRecord>> => table().getDict(),
  peek: (uploadId: string): Promise<MessageRecord | undefined> => table().get(uploadId),
};
