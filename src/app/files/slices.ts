/*
 * Keeps file state in separate slices. CLEAR_STATE empties files, newFiles, fileManagerNav and
 * downloads; the name count, sort type, geotag settings and carousel declare no handler for it.
 */
import { slice } from '../store/slice';

export const files = slice<any>({}, { CLEAR_STATE: () => ({}) });
export const newFiles = slice<any>({}, { CLEAR_STATE: () => ({}) });
export const fileNameCount = slice<any>(0, {});
export const geotagSettings = slice<any>({}, {});
export const fileSortType = slice<any>(0, {});
export const carousel = slice<any>({}, {});
export const fileManagerNav = slice<any>({}, { CLEAR_STATE: () => ({}) });
export const downloads = slice<any>({}, { CLEAR_STATE: () => ({}) });
