/*
 * Permissions by set JID, then by area, where each right is a key.
 */
import { slice } from '../store/slice';

export const permissions = slice<any>({}, { CLEAR_STATE: () => ({}) });
