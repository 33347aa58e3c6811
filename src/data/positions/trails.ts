/*
 * Turns position updates into trails for the maps screen. trailResources keeps the updates of
 * devices that some whiteboard view lists under trackingTrails, skips those without a place or a
 * time, and passes the points, grouped by device id, to storeLocations. Both thunks look at the
 * state when they run, so what comes in while the map is out of sight leaves no point.
 */
import type { State, Thunk } from '../../store/access';
import { isAt, ROUTES } from '../view/route';
import { hasPlace } from './records';
import type { ResourceRecord, ResourceUpdate, TrailPoint } from './slices';

type Trails = Record<string, TrailPoint[]>;
type Position = Pick<ResourceRecord, 'lat' | 'lon' | 'timestamp'>;

export const isValidLocation = <R extends Position>(record?: R): record is R & { timestamp: string } =>
  !!record && hasPlace(record) && !!record.timestamp;

const mapIsSeen = ({ appInForeground, route }: State) => appInForeground && isAt(route, ROUTES.maps);

/** Trails grow only while somebody looks at the map. */
export const storeLocations =
  (locations: Trails): Thunk =>
  (dispatch, getState) => {
    if (mapIsSeen(getState())) dispatch({ type: 'STORE_LOCATIONS', locations });
  };

const followed = ({ whiteboardViews }: State) =>
  new Set(Object.values(whiteboardViews).flatMap((view) => Object.keys(view.trackingTrails ?? {})));

/** Adds the new positions of the devices that a map follows to their trails. */
export const trailResources =
  (updates: ResourceUpdate[]): Thunk =>
  (dispatch, getState) => {
    if (!mapIsSeen(getState())) return;
    const { resources } = getState();
    const trailed = followed(getState());
    const trails: Trails = {};
    for (const { id, resource } of updates) {
      if (!trailed.has(id) || !isValidLocation(resource)) continue;
      // An update may come without presence; then the stored record decides. If neither knows it,
      // the device counts as not online and its point closes the trail.
      const online = (resource.presence ?? resources[id]?.presence) === 'online';
      const point = { lat: Number(resource.lat), lon: Number(resource.lon), timestamp: resource.timestamp };
      (trails[id] ??= []).push(online ? point : { ...point, trailEnd: true });
    }
    if (Object.keys(trails).length > 0) dispatch(storeLocations(trails));
  };
