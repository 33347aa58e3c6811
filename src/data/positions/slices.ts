import { mapValues, pickBy } from '../../core/utils';
import { slice } from '../../store/slice';

export const TRACKING_AUTO = 'TRACKING_AUTO';
export const TRACKING_TACTICAL = 'TRACKING_TACTICAL';
export const TRACKING_MANUAL = 'TRACKING_MANUAL';
export const TRACKING_INCOGNITO = 'TRACKING_INCOGNITO';
export type TrackingMode = typeof TRACKING_AUTO | typeof TRACKING_TACTICAL | typeof TRACKING_MANUAL | typeof TRACKING_INCOGNITO;

type Measured = number | string | null;

/** One connected device of a user, with its last position. Pushed numbers may stay texts. */
export type ResourceRecord = {
  full_jid: string;
  presence?: string;
  dept?: string;
  timestamp?: string;
  mode?: string;
  source?: string;
  lat?: Measured;
  lon?: Measured;
  accuracy?: Measured;
  speed?: Measured;
  bearing?: Measured;
  altitude?: Measured;
  isEmergency?: boolean;
};
export type ResourceUpdate = { id: string; resource: Partial<ResourceRecord> };

/** A point that ends a line; the map draws the points after it as a new one. */
export type TrailPoint = { lat: number; lon: number; timestamp: string; trailEnd?: true };
type Trails = Record<string, TrailPoint[]>;
/** A record with a true `retract` takes the stored one away. */
export type IntegrationResource = { retract?: boolean; [field: string]: any };

type ResourceAction =
  | { type: 'FORGET_LAST_ACCOUNT' }
  | { type: 'UPDATE_RESOURCE'; id: string; resource: Partial<ResourceRecord> }
  | { type: 'BATCH_UPDATE_RESOURCES'; resources: ResourceUpdate[] }
  | { type: 'CLEAR_LOCATION'; id: string }
  | { type: 'SET_RESOURCE'; resource: string }
  | { type: 'SET_ALIAS'; alias: string }
  | { type: 'SET_TRACKING_MODE'; mode: TrackingMode }
  | { type: 'SET_TACTICAL_MODE'; mode: boolean }
  | { type: 'STORE_LOCATIONS'; locations: Trails }
  | { type: 'END_LOCATION_TRAIL'; id: string }
  | { type: 'END_LOCATION_TRAILS' }
  | { type: 'CLEAR_LOCATIONS'; jid: string; byResource: boolean }
  | { type: 'UNSYNC_STATE'; data?: { timestamp: string } }
  | { type: 'UPDATE_INTEGRATION_RESOURCES'; integrationId: string; integrationResources: Record<string, IntegrationResource> }
  | { type: 'UPDATE_METADATA'; payload: Record<string, any> };

const empty = () => ({});

/** Full JID → device. */
export const resources = slice<Record<string, ResourceRecord>, ResourceAction>(
  {},
  {
    UPDATE_RESOURCE: (current, { id, resource }) => ({ ...current, [id]: { ...current[id], ...resource } }),
    BATCH_UPDATE_RESOURCES: (current, { resources: updates }) => {
      const next = { ...current };
      for (const { id, resource } of updates) {
        if (resource.presence === 'offline') delete next[id];
        else next[id] = { ...next[id], ...resource };
      }
      return next;
    },
    CLEAR_LOCATION: (current, { id }) => {
      if (!current[id]) return current;
      const { lat, lon, speed, bearing, timestamp, source, accuracy, ...rest } = current[id];
      return { ...current, [id]: rest };
    },
    CLEAR_STATE: empty,
  },
);

export const myResource = slice<string, ResourceAction>('myResource', {
  SET_RESOURCE: (_, { resource }) => resource,
  CLEAR_STATE: () => '',
});
export const myAlias = slice<string, ResourceAction>('myAlias', { SET_ALIAS: (_, { alias }) => alias, CLEAR_STATE: () => '' });
export const trackingMode = slice<TrackingMode, ResourceAction>(TRACKING_AUTO, {
  SET_TRACKING_MODE: (_, { mode }) => mode,
  CLEAR_STATE: () => TRACKING_AUTO,
});
export const trackingModeTactical = slice<boolean, ResourceAction>(false, {
  SET_TACTICAL_MODE: (_, { mode }) => mode,
  CLEAR_STATE: () => false,
});

const isOpen = (trail?: TrailPoint[]) => !!trail?.length && !trail[trail.length - 1].trailEnd;
const ended = (trail: TrailPoint[]): TrailPoint => ({ ...trail[trail.length - 1], trailEnd: true });

const endOne = (trails: Trails, { id }: { id: string }) =>
  isOpen(trails[id]) ? { ...trails, [id]: [...trails[id].slice(0, -1), ended(trails[id])] } : trails;
const endAll = (trails: Trails) =>
  Object.values(trails).some(isOpen) ? mapValues(trails, (trail) => (isOpen(trail) ? [...trail, ended(trail)] : trail)) : trails;

/** Full JID → the way that this device has gone, for the devices that a map follows. */
export const locations = slice<Trails, ResourceAction>(
  {},
  {
    STORE_LOCATIONS: (current, action) => {
      const next = { ...current };
      for (const [id, points] of Object.entries(action.locations)) next[id] = [...(current[id] ?? []), ...points];
      return next;
    },
    END_LOCATION_TRAIL: endOne,
    CLEAR_LOCATION: endOne,
    END_LOCATION_TRAILS: endAll,
    UNSYNC_STATE: endAll,
    CLEAR_LOCATIONS: (current, { jid, byResource }) => pickBy(current, (_, id) => (byResource ? id !== jid : !id.startsWith(`${jid}/`))),
    FORGET_LAST_ACCOUNT: empty,
  },
);

/** Integration → what its feed has published. */
export const integrations = slice<Record<string, Record<string, IntegrationResource>>, ResourceAction>(
  {},
  {
    UPDATE_INTEGRATION_RESOURCES: (current, { integrationId, integrationResources }) => {
      const feed = { ...current[integrationId] };
      for (const [id, resource] of Object.entries(integrationResources)) {
        if (resource.retract) delete feed[id];
        else feed[id] = resource;
      }
      return { ...current, [integrationId]: feed };
    },
    CLEAR_STATE: empty,
  },
);

export const metadata = slice<Record<string, any>, ResourceAction>(
  {},
  { UPDATE_METADATA: (current, { payload }) => ({ ...current, ...payload }), CLEAR_STATE: empty },
);

const action = <A extends ResourceAction>(record: A) => record;

export const setResource = (resource: string) => action({ type: 'SET_RESOURCE', resource });
export const setAlias = (alias: string) => action({ type: 'SET_ALIAS', alias });
export const clearLocation = (id: string) => action({ type: 'CLEAR_LOCATION', id });
export const endLocationTrail = (id: string) => action({ type: 'END_LOCATION_TRAIL', id });
export const endLocationTrails = () => action({ type: 'END_LOCATION_TRAILS' });
/** Forgets the trails of a user's devices, or that of one device alone. */
export const clearLocations = (jid: string, byResource = false) => action({ type: 'CLEAR_LOCATIONS', jid, byResource });
export const updateMetadata = (payload: Record<string, any>) => action({ type: 'UPDATE_METADATA', payload });

/** Outside services tell places as numbers or as texts. */
const withNumbers = (resource: IntegrationResource) => {
  const { latitude, longitude } = resource;
  return latitude && longitude ? { ...resource, latitude: Number(latitude), longitude: Number(longitude) } : resource;
};
export const updateIntegrationResources = (integrationId: string, resources: Record<string, IntegrationResource>) =>
  action({ type: 'UPDATE_INTEGRATION_RESOURCES', integrationId, integrationResources: mapValues(resources, withNumbers) });
