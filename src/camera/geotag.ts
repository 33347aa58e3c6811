export const HAS_LOCATION_MAPPED = 'hasLocationMapped';
export const HAS_LOCATION_NOT_MAPPED = 'hasLocationNotMapped';
export const DO_NOT_INCLUDE_LOCATION = 'doNotIncludeLocation';
/** Only shown: the device does not know where it is. */
export const NO_LOCATION = 'noLocation';

/** Where a new file comes from, and whether the map shows it there. */
export type Geotag = { coords: { lon: number; lat: number } | null; mappable: boolean };

export const NO_GEOTAG: Geotag = { coords: null, mappable: false };

export const getGeotagParams = (setting: string, { lon, lat }: { lon: number; lat: number }): Geotag => {
  if (setting !== HAS_LOCATION_MAPPED && setting !== HAS_LOCATION_NOT_MAPPED) return NO_GEOTAG;
  return { coords: { lon, lat }, mappable: setting === HAS_LOCATION_MAPPED };
};
