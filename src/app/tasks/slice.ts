/*
 * Builds a slice from an empty object, which CLEAR_STATE yields again.
 */
import { slice } from '../store/slice';

export const tasks = slice<any>({}, { CLEAR_STATE: () => ({}) });
