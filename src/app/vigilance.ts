/*
 * Builds a slice that starts from null, which CLEAR_STATE yields again.
 */
import { slice } from './store/slice';

export const vigilance = slice<any>(null, { CLEAR_STATE: () => null });
