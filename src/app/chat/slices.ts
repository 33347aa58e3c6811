/*
 * Keeps chat state in four slices; CLEAR_STATE empties them except messageDrafts, which declares
 * no handler for it.
 */
import { slice } from '../store/slice';

export const chat = slice<any>({}, { CLEAR_STATE: () => ({}) });
export const newMessages = slice<any>({}, { CLEAR_STATE: () => ({}) });
export const messageDrafts = slice<any>({}, {});
export const pendingAttachments = slice<any>({}, { CLEAR_STATE: () => ({}) });
