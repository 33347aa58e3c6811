/*
 * Holds what the store knows of the lifecycle of sets: department policies, the status of groups
 * and incidents, their events, and the queue of panels to show. Policies and statuses arrive
 * inside set records with the UPDATE_ actions, while extensions and events arrive as pending,
 * fulfilled and rejected reports of requests. Policies and statuses are filed under the bare JID,
 * but events and the loading and error flags of requests under entityKey. CLEAR_STATE empties all
 * four slices.
 */
import { combineReducers } from 'redux';
import { readDate } from '../../core/dates';
import { slice, type Slice } from '../../store/slice';
import type { IncomingSets } from './types';

/** A department's policy for sets in which nothing happens, as the server describes it. */
export type LifecyclePolicy = {
  lifecycle_policy_enabled?: boolean;
  archive_capability_enabled?: boolean;
  inactive_extend_days?: number;
  [field: string]: any;
};
export type GroupLifecycleStatus = {
  /** "active" or "inactive" while the set exists. */
  state?: string;
  last_activity_at?: string;
  /**
   * An extension sets this too, to null when the new end is no valid date.
   */
  days_remaining_to_delete?: number | null;
  extensions_remaining?: number;
  [field: string]: any;
};
export type LifecycleEvent = {
  event_type: string;
  actor_username?: string;
  occurred_at: string;
  metadata?: Record<string, any> | null;
};
export type ExtensionReply = { extensions_remaining?: number; extended_until?: string };

/** By entity key. */
type Requests = { loading: Record<string, boolean>; errors: Record<string, string | null> };
export type Extended = { id: string; type?: string };
export type Entity = { type?: string; jid: string };

/** What a request reports: that it began, and how it ended. `at` is the time of the report. */
type Report<T extends string, A, R> =
  | { type: `${T}/pending`; meta: { arg: A; at: number } }
  | { type: `${T}/fulfilled`; meta: { arg: A; at: number }; payload: R }
  | { type: `${T}/rejected`; meta: { arg: A; at: number }; error: { message?: string } };

/**
 * The argument of the request comes back in meta.arg with each report, so the reducers can find
 * the right flags even after a failure, which has no payload.
 */
export type StatusReport = Report<'lifecycleStatus/extendInactivity', Extended, { id: string; status: ExtensionReply }>;
export type EventsReport = Report<'lifecycleEvents/fetchEntityEvents', Entity, { entityKey: string; events?: LifecycleEvent[] }>;

type SetAction =
  | { type: 'UPDATE_DEPTS'; depts?: IncomingSets }
  | { type: 'UPDATE_GROUPS'; groups?: IncomingSets }
  | { type: 'UPDATE_INCIDENTS'; incidents?: IncomingSets };

type PendingAction =
  { type: 'lifecyclePendingActions/add' | 'lifecyclePendingActions/remove'; payload: string } | { type: 'lifecyclePendingActions/clear' };

/**
 * A group g1@h gives "group:g1@h". The type is part of the key, so flags and events are found only
 * with the same type that the request was given.
 */
export const entityKey = ({ type, jid }: Entity) => `${type}:${jid}`;

const DAY = 24 * 60 * 60 * 1000;
/**
 * Local midnight, so the time of day does not count: 23:50 and 00:10 the next morning are one day
 * apart.
 */
const startOfDay = (date: Date) => new Date(date.getFullYear(), date.getMonth(), date.getDate()).getTime();

/** Calendar days between two dates; none when one of them is no date. Days of 23 and 25 hours count as days too. */
export const daysBetween = (from: Date, until: Date) => {
  // Where the clocks change, the quotient is 23/24 or 25/24 instead of 1, and rounding evens that
  // out. The result is negative when until lies before from.
  const days = Math.round((startOfDay(until) - startOfDay(from)) / DAY);
  return Number.isNaN(days) ? null : days;
};

/**
 * Gives local midnight of the day that lies so many days on. Date carries a day past the end of
 * the month over: 30 January plus 5 is day 35 of January, which is 4 February.
 */
export const inDays = (days: number, from = new Date()) => new Date(from.getFullYear(), from.getMonth(), from.getDate() + days);

/** Lays what the given sets say under `field` over what is known; a set that says nothing changes nothing. */
const learned = <T>(known: Record<string, T>, sets: IncomingSets = {}, field: 'lifecyclePolicy' | 'lifecycleStatus'): Record<string, T> => {
  const told = Object.keys(sets).filter((jid) => sets[jid][field]);
  // What is told replaces the earlier value whole; its fields are not merged. When nothing is
  // told, the same object comes back, and callers compare it by identity to see that nothing has
  // changed.
  return told.length ? { ...known, ...Object.fromEntries(told.map((jid) => [jid, sets[jid][field] as T])) } : known;
};

type Policy = {
  loading: Record<string, boolean>;
  effective: Record<string, LifecyclePolicy>;
  errors: Record<string, string | null>;
  sitePolicy: LifecyclePolicy | null;
  saving: Record<string, boolean>;
  saveError: string | null;
};

const NO_POLICY: Policy = { loading: {}, effective: {}, errors: {}, sitePolicy: null, saving: {}, saveError: null };

const policy = slice<Policy, SetAction>(NO_POLICY, {
  UPDATE_DEPTS: (current, { depts }) => {
    const effective = learned(current.effective, depts, 'lifecyclePolicy');
    // Most updates of departments need not carry a policy; keeping the old state then spares its
    // readers a needless change.
    return effective === current.effective ? current : { ...current, effective };
  },
  CLEAR_STATE: () => NO_POLICY,
});

/**
 * Sets both flags for one key and leaves the others alone. As error defaults to null, a new try
 * and a success both wipe the failure of an earlier try.
 */
const reported = <S extends Requests>(current: S, key: string, loading: boolean, error: string | null = null): S => ({
  ...current,
  loading: { ...current.loading, [key]: loading },
  errors: { ...current.errors, [key]: error },
});
/**
 * An empty message is replaced as well, so a failure never leaves an empty string that would read
 * as no error.
 */
const reason = ({ message }: { message?: string }) => message || 'Unknown error';

type Status = Requests & { byGroupId: Record<string, GroupLifecycleStatus> };

const NO_STATUS: Status = { byGroupId: {}, loading: {}, errors: {} };

/**
 * Shared by groups and incidents, whose statuses lie together in byGroupId.
 */
const withStatus = (current: Status, sets?: IncomingSets) => {
  const byGroupId = learned(current.byGroupId, sets, 'lifecycleStatus');
  return byGroupId === current.byGroupId ? current : { ...current, byGroupId };
};
/**
 * The argument of an extension names the set id, where an Entity has jid.
 */
const keyOf = ({ meta }: StatusReport) => entityKey({ type: meta.arg.type, jid: meta.arg.id });

const status = slice<Status, SetAction | StatusReport>(NO_STATUS, {
  'lifecycleStatus/extendInactivity/pending': (current, action) => reported(current, keyOf(action), true),
  'lifecycleStatus/extendInactivity/fulfilled': (current, action) => {
    const { id, status: reply } = action.payload;
    // Undefined when no status has been told for this set; the spread below then adds nothing, and
    // the new status holds just the two fields from the reply.
    const known = current.byGroupId[id];
    // Somebody has used it since, and it has no deadline any more.
    if (known?.state === 'active') return reported(current, keyOf(action), false);
    // Days are counted from the time of the report, not from the clock, so the same action gives
    // the same state: reported on 1 March and extended until 15 March, 14 days remain.
    const extended: GroupLifecycleStatus = {
      ...known,
      extensions_remaining: reply.extensions_remaining,
      days_remaining_to_delete: daysBetween(new Date(action.meta.at), readDate(reply.extended_until)),
    };
    // Deadline and flags change in one step, so no reader sees the new deadline while loading is
    // still true.
    return reported({ ...current, byGroupId: { ...current.byGroupId, [id]: extended } }, keyOf(action), false);
  },
  'lifecycleStatus/extendInactivity/rejected': (current, action) => reported(current, keyOf(action), false, reason(action.error)),
  UPDATE_GROUPS: (current, { groups }) => withStatus(current, groups),
  UPDATE_INCIDENTS: (current, { incidents }) => withStatus(current, incidents),
  CLEAR_STATE: () => NO_STATUS,
});

type Events = Requests & { byEntityKey: Record<string, LifecycleEvent[] | undefined> };

const NO_EVENTS: Events = { byEntityKey: {}, loading: {}, errors: {} };

/**
 * Events fetched earlier stay in place while a new request runs, and also when it fails.
 */
const events = slice<Events, EventsReport>(NO_EVENTS, {
  'lifecycleEvents/fetchEntityEvents/pending': (current, { meta }) => reported(current, entityKey(meta.arg), true),
  'lifecycleEvents/fetchEntityEvents/fulfilled': (current, { meta, payload }) => {
    // The new list replaces the old one. It is filed under the key in the payload but the flags
    // under the key of the argument, so the two must agree for a reader to find both.
    const byEntityKey = { ...current.byEntityKey, [payload.entityKey]: payload.events };
    return reported({ ...current, byEntityKey }, entityKey(meta.arg), false);
  },
  'lifecycleEvents/fetchEntityEvents/rejected': (current, { meta, error }) => reported(current, entityKey(meta.arg), false, reason(error)),
  CLEAR_STATE: () => NO_EVENTS,
});

/** The sets whose lifecycle panel waits to be shown; the first is. */
const pendingActions = slice<string[], PendingAction>([], {
  'lifecyclePendingActions/add': (current, { payload }) => (current.includes(payload) ? current : [...current, payload]),
  'lifecyclePendingActions/remove': (current, { payload }) =>
    current.includes(payload) ? current.filter((jid) => jid !== payload) : current,
  'lifecyclePendingActions/clear': () => [],
  CLEAR_STATE: () => [],
});

type LifecycleState = { policy: Policy; status: Status; events: Events; pendingActions: string[] };

export const lifecycle: Slice<LifecycleState, SetAction | StatusReport | EventsReport | PendingAction> = combineReducers({
  policy,
  status,
  events,
  pendingActions,
});

/**
 * Returns its argument as it is; it serves the type check, by which a misspelt action type does
 * not compile.
 */
const action = <A extends PendingAction>(record: A) => record;

/**
 * A set that already waits keeps its place in the queue and is not added twice.
 */
export const addPendingAction = (jid: string) => action({ type: 'lifecyclePendingActions/add', payload: jid });
export const removePendingAction = (jid: string) => action({ type: 'lifecyclePendingActions/remove', payload: jid });
export const clearPendingActions = () => action({ type: 'lifecyclePendingActions/clear' });
