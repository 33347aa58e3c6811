/*
 * Holds the objects by JID, beside container and loading state; CLEAR_STATE empties all three
 * slices.
 */
import { slice } from '../store/slice';

export const containerState = slice<any>({}, { CLEAR_STATE: () => ({}) });
export const objects = slice<any>({}, { CLEAR_STATE: () => ({}) });
export const objectsLoading = slice<any>({}, { CLEAR_STATE: () => ({}) });
