import { transformExtent, type ProjectionLike } from 'ol/proj';
import { stringToLonLat } from './coordinates';
import { rule } from './validators';

type Extent = number[];

export const configuredProjection = (projection?: ProjectionLike | null, extent?: Extent | null) =>
  rule(() => projection && extent, 'validators:invalidProj');

export const withinProjection = (projection?: ProjectionLike | null, extent?: Extent | null) =>
  rule((text) => {
    const place = stringToLonLat(text);
    if (typeof place === 'boolean' || !projection || !extent) return place === true;
    const [west, south, east, north] = transformExtent(extent, projection, 'EPSG:4326');
    const { latitude, longitude } = place;
    return west <= longitude && longitude <= east && south <= latitude && latitude <= north;
  }, 'validators:oobCoord');
