/*
 * Map presentation state in a single slice, emptied by CLEAR_STATE.
 */
import { slice } from './store/slice';

export const mapPresentation = slice<any>({}, { CLEAR_STATE: () => ({}) });
