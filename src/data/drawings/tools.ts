import { FeatureType } from './featureTypes';

const { TEXT, ICON, CIRCLE, COORD, MEASURE, PEN, RECT, GRID, QVBX, LINE_STRING } = FeatureType;

/** What a finger on a map or an image does. A name may carry a purpose behind a point: "coord.home". */
export const TOOL_TYPE = {
  ...{ TEXT, ICON, CIRCLE, COORD, MEASURE, PEN, RECT, GRID, QVBX, LINE_STRING },
  PAN: 'pan',
  TRANSFORM: 'transform',
  SELECT: 'select',
  SEARCH_ADDRESS: 'searchAddress',
  NAVIGATION: 'navMenu',
} as const;

/** A tool's name without its purpose. */
export const toolOf = (name: string) => name.split('.', 1)[0];
