/*
 * Holds the capabilities, of which fetchLayers reads Objects.FeatureData before loading layers;
 * CLEAR_STATE empties them.
 */
import { slice } from './store/slice';

export const capabilities = slice<any>({}, { CLEAR_STATE: () => ({}) });
