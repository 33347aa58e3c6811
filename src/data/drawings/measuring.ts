import { getDistance } from 'ol/sphere';
import { toLonLat, type ProjectionLike } from 'ol/proj';
import { round } from '../../core/numbers';

/** How many of a system's units of length one metre is. */
export const METERS_PER_UNIT = { metric: 1, US: 3.28084 } as const;

const FEET_IN = { ft: 1, yd: 3, mi: 5280 } as const;

const inUSUnits = (metres: number) => {
  const unit = metres < 152.4 ? 'ft' : metres < 1371.6 ? 'yd' : 'mi';
  return `${round((metres * METERS_PER_UNIT.US) / FEET_IN[unit], unit === 'mi' ? 1 : 0)} ${unit}`;
};

type Line = { getCoordinates(): number[][] };

/** How long a line is on the ground, as people say it. */
export const getFormattedLineLength = (geometry: Line, projection: ProjectionLike, units?: string) => {
  const places = geometry.getCoordinates().map((position) => toLonLat(position, projection));
  const metres = places.slice(1).reduce((length, place, index) => length + getDistance(places[index], place), 0);
  if (units === 'US') return inUSUnits(metres);
  return metres > 2000 ? `${round(metres / 1000, 1)} km` : `${round(metres, 1)} m`;
};
