/*
 * Camera state in a single slice, set back to an empty object by CLEAR_STATE.
 */
import { slice } from './store/slice';

export const camera = slice<any>({}, { CLEAR_STATE: () => ({}) });
