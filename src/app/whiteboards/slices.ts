/*
 * Builds five slices from empty objects; CLEAR_STATE has a handler in each but iconPalettes, which
 * has none at all.
 */
import { slice } from '../store/slice';

export const featureLayers = slice<any>({}, { CLEAR_STATE: () => ({}) });
export const activeWhiteBoard = slice<any>({}, { CLEAR_STATE: () => ({}) });
export const whiteboards = slice<any>({}, { CLEAR_STATE: () => ({}) });
export const iconPalettes = slice<any>({}, {});
export const whiteboardViews = slice<any>({}, { CLEAR_STATE: () => ({}) });
