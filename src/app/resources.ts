/*
 * Keeps resources, my own resource and alias, the tracking modes, integrations, locations and
 * metadata in separate slices. CLEAR_STATE has a handler in each of them except locations.
 */
import { slice } from './store/slice';

export const resources = slice<any>({}, { CLEAR_STATE: () => ({}) });
export const myResource = slice<any>('myResource', { CLEAR_STATE: () => '' });
export const myAlias = slice<any>('myAlias', { CLEAR_STATE: () => '' });
export const trackingMode = slice<any>('', { CLEAR_STATE: () => '' });
export const trackingModeTactical = slice<any>(false, { CLEAR_STATE: () => false });
export const integrations = slice<any>({}, { CLEAR_STATE: () => ({}) });
export const locations = slice<any>({}, {});
export const metadata = slice<any>({}, { CLEAR_STATE: () => ({}) });
