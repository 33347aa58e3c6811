/*
 * Keeps sitreps with their templates and types; rightsOf looks up form_type in sitrepTypes.
 * CLEAR_STATE empties all three.
 */
import { slice } from './store/slice';

export const sitrepTypes = slice<any>({}, { CLEAR_STATE: () => ({}) });
export const sitreps = slice<any>({}, { CLEAR_STATE: () => ({}) });
export const sitrepTemplates = slice<any>({}, { CLEAR_STATE: () => ({}) });
