/*
 * Holds the language as one string, which CLEAR_STATE puts back to its initial value.
 */
import { slice } from './store/slice';

export const language = slice<any>('', { CLEAR_STATE: () => '' });
