import { bareJid } from '../../core/jid';
import { runAt } from '../../core/runAt';
import { isRecord, mapValues, noop, pickBy, uuid } from '../../core/utils';
import { LocalDatabase } from '../../net/database';
import { ApiEndpoints } from '../../net/endpoints';
import { createQuestions } from '../../net/question';
import { fetchWrapper, post } from '../../net/request';
import { buildEndpoint } from '../../net/servers';
import { AppState } from '../../platform/appState';
import { CrashReporter } from '../../platform/crash';
import { dispatch, type State, type Thunk } from '../../store/access';
import type { Pushes } from '../pushes';
import { isPlace, LocationUtils, SUBSCRIPTION_TYPE, type LocationRecord } from './records';
import { batchUpdateResources, myFullJid, updateMyLocation } from './resources';
import { endLocationTrails, updateIntegrationResources, updateMetadata, type ResourceRecord, type ResourceUpdate } from './slices';

/** What to be told about: "presence", "location", "ext_loc_metadata" or "integration:ID:location_external" → of which sets or records. */
export type SubscriptionSet = Record<string, string[]>;

type PushedLocation = LocationRecord & { is_emergency?: boolean };
type Current = {
  presence?: Record<string, object>;
  location?: Record<string, PushedLocation>;
  ext_loc_metadata?: { id: string }[];
  [integration: string]: any;
};
type Reply = { current?: Current; subscriptions?: unknown; expires_seconds?: unknown };

/** Keeps a view's subscription until `unsubscribe`; the server hears of the end with the next refresh. */
export type Subscription = { unsubscribe: () => void };

const DEFAULT_EXPIRY = 600;

const settings = () => LocalDatabase.getTable('settings');
const registered = new Map<string, SubscriptionSet>();
let active = false;
/** Nobody looks at what a phone in a pocket would be sent for a whole shift: until it is opened, the server is asked for nothing. */
const isSeen = () => AppState.current() !== 'background';
/** Counts the closings: what was asked before one changes nothing after it. */
let closings = 0;
/** In a row: each next try waits a second longer. */
let failures = 0;
let cancelRefresh = noop;

const refreshAfter = (ms: number) => {
  cancelRefresh();
  cancelRefresh = runAt(Date.now() + ms, () => void dispatch(update(true)));
};

const union = () => {
  const all: Record<string, Set<string>> = {};
  for (const set of registered.values()) {
    for (const [category, values] of Object.entries(set)) for (const value of values) (all[category] ??= new Set()).add(value);
  }
  return Object.fromEntries(Object.entries(all).map(([category, values]) => [category, [...values]]));
};

export const SubscriptionApi = {
  subscribe: (wanted: Record<string, unknown>) =>
    fetchWrapper<Reply>(buildEndpoint(ApiEndpoints.SUBSCRIBE), post(undefined, { body: JSON.stringify(wanted) })),
};

/** The known devices of those who belong to these sets. Of another department no members are listed. */
const devicesOf = ({ affiliations, resources, users }: State, sets: string[] = []) => {
  const members = new Set(sets.flatMap((set) => affiliations[set] ?? []).map(({ user }) => user));
  const isThere = (user: string) => members.has(user) || sets.includes(users[user]?.defaultDept ?? '');
  return new Set(Object.keys(resources).filter((id) => isThere(bareJid(id))));
};

const byId = (records: unknown): Record<string, any> =>
  Object.fromEntries((Array.isArray(records) ? records : []).flatMap((record) => (record?.id ? [[record.id, record]] : [])));

/** My position may have been set elsewhere, but the phone itself may know a newer one. */
const isNewer = (location: LocationRecord, stored?: LocationRecord) =>
  !stored?.timestamp || Date.parse(location.timestamp ?? '') >= Date.parse(stored.timestamp);

type Feed = State['integrations'][string];

/** What an outside service reports of these groups, together with what it has ended to report. */
const feedChanges = (reported: Feed, groups: string[] = [], stored: Feed = {}): Feed => {
  const isGone = ({ feed_ids = [] }: Feed[string], id: string) =>
    !(id in reported) && feed_ids.some((group: unknown) => groups.includes(String(group)));
  return { ...mapValues(pickBy(stored, isGone), (record) => ({ ...record, retract: true })), ...reported };
};

/** What was wanted, how things stood then, and which fields of which devices have been pushed since. */
type Question = { wanted: SubscriptionSet; before: State; absent: Set<string>; pushed: ReadonlySet<string>; mine?: LocationRecord };

/** Told of by device and field, also where the store already held the same. */
const positions = createQuestions();

export const notePushed = (push: Pushes['resource']) => {
  const fields = 'retracted' in push ? ['lat'] : Object.keys(push.resource);
  positions.tell(...fields.map((field) => `${push.id} ${field}`));
};

const applyCurrent =
  (
    { presence: told, location: places, ext_loc_metadata: metadata, ...others }: Current,
    { wanted, before, absent, pushed, mine }: Question,
  ): Thunk =>
  (dispatch, getState) => {
    const { resources, integrations } = getState();
    const presence = pickBy<object>(told, isRecord);
    const location = places && pickBy<PushedLocation>(places, isPlace);
    // What has changed since the question is newer than the answer, which can be long on its way.
    const isAsBefore = (id: string, ...fields: (keyof ResourceRecord)[]) =>
      fields.every((field) => !pushed.has(`${id} ${field}`) && resources[id]?.[field] === before.resources[id]?.[field]);
    const hasGone = (id: string) => pushed.has(`${id} presence`) && !resources[id];
    const updates = new Map<string, ResourceUpdate['resource']>();
    // Who is there without a place has withdrawn it.
    for (const id of location ? devicesOf(before, wanted.location) : []) {
      if (id in presence && !(id in location!) && id !== myFullJid(getState()) && isAsBefore(id, 'lat', 'lon'))
        updates.set(id, { ...LocationUtils.createLocation({}), full_jid: id });
    }
    for (const [id, { is_emergency: isEmergency, ...fields }] of Object.entries(location ?? {})) {
      if (id === myFullJid(getState())) {
        if (isNewer(fields, mine)) dispatch(updateMyLocation(fields));
      } else if (isAsBefore(id, 'lat', 'lon') && !hasGone(id)) {
        updates.set(id, { ...LocationUtils.createLocation({ ...fields, isEmergency }), full_jid: id });
      }
    }
    for (const [id, fields] of Object.entries(presence)) {
      if (isAsBefore(id, 'presence')) updates.set(id, { ...updates.get(id), ...fields, full_jid: id });
      absent.delete(id);
    }
    for (const id of absent) if (isAsBefore(id, 'presence')) updates.set(id, { presence: 'offline', full_jid: id, isEmergency: false });
    dispatch(batchUpdateResources([...updates].map(([id, resource]) => ({ id, resource }))));

    for (const [category, feed] of Object.entries(others)) {
      const [kind, integration, type, ...rest] = category.split(':');
      if (!kind.startsWith('integration') || type !== SUBSCRIPTION_TYPE || rest.length > 0) continue;
      const [now, then] = [integrations[integration], before.integrations[integration]];
      const changes = pickBy(feedChanges(byId(feed), wanted[category], now), (_, id) => now?.[id] === then?.[id]);
      dispatch(updateIntegrationResources(integration, changes));
    }
    const known = getState().metadata;
    if (metadata) dispatch(updateMetadata(pickBy(byId(metadata), (_, id) => known[id] === before.metadata[id])));
  };

const howThingsStand = async (wanted: Record<string, unknown>) => {
  const { body } = await SubscriptionApi.subscribe(wanted);
  // The phone may have moved on meanwhile.
  const mine = await settings()
    .get('location')
    .catch(() => undefined);
  return { ...body, mine };
};

/** Tells the server everything that is wanted, and takes over how things stand. Initially, whom the answer lacks is offline. */
const update = (initial: boolean): Thunk<Promise<void>> => {
  const wanted = union();
  return async (dispatch, getState) => {
    if (Object.keys(wanted).length === 0 || !isSeen()) return;
    CrashReporter.breadcrumb('Updating subscriptions', { subscription: wanted, initial });
    const before = getState();
    const absent = initial ? devicesOf(before, wanted.presence) : new Set<string>();
    const began = closings;
    try {
      const { answer, newer: pushed } = await positions.ask(howThingsStand({ ...wanted, initial }));
      const { current, subscriptions, expires_seconds: expiry, mine } = answer;
      if (closings !== began) return;
      failures = 0;
      refreshAfter((typeof expiry === 'number' && expiry > 0 ? expiry : DEFAULT_EXPIRY) * 500);
      dispatch({ type: 'SUBSCRIBE', subscriptions });
      dispatch(applyCurrent(current ?? {}, { wanted, before, absent, pushed, mine }));
    } catch (error) {
      if (!active || closings !== began) return;
      failures += 1;
      refreshAfter(failures * 1000);
      CrashReporter.report(error);
    }
  };
};

/** Called when the socket opens and when the app comes to the foreground. */
export const openSubscriptions = () => {
  if (active || !isSeen()) return;
  active = true;
  void dispatch(update(true));
};

export const closeSubscriptions = () => {
  active = false;
  closings += 1;
  cancelRefresh();
  dispatch(endLocationTrails());
};

export const Subscriptions = {
  /** Dispatch the result: it gives the handle. Under an id that is taken, the new subscription replaces the old one. */
  subscribe: (set: SubscriptionSet, initial = false, id = uuid()): Thunk<Subscription> => {
    // A copy tells this registration from a later one under the same id.
    const own = { ...set };
    registered.set(id, own);
    const posted = update(initial);
    return (dispatch) => {
      void dispatch(posted);
      return {
        unsubscribe: () => {
          if (registered.get(id) === own) registered.delete(id);
        },
      };
    };
  },

  /** For the log-out. */
  terminate: async () => {
    closeSubscriptions();
    registered.clear();
  },
};
