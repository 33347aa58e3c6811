import { DRAWN, FeatureType } from './kinds';

/** What a finger on a map or an image does. A name may carry a purpose behind a point: "coord.home". */
export const TOOL_TYPE = {
  ...DRAWN,
  COORD: FeatureType.COORD,
  PAN: 'pan',
  TRANSFORM: 'transform',
  SELECT: 'select',
  SEARCH_ADDRESS: 'searchAddress',
  NAVIGATION: 'navMenu',
} as const;

/** A tool's name without its purpose. */
export const toolOf = (name: string) => name.split('.', 1)[0];
