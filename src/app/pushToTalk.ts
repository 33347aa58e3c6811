/*
 * Push-to-talk state in a single slice, emptied by CLEAR_STATE.
 */
import { slice } from './store/slice';

export const pushToTalk = slice<any>({}, { CLEAR_STATE: () => ({}) });
