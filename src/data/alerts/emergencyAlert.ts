import { pickBy } from '../../core/utils';
import { without } from '../../core/without';
import { slice } from '../../store/slice';

/**
 * While `alert` is set, its overlay covers every screen. `events` says who raised the alarm in which set, and since when it is known here.
 * A call may come by several ways, and more than once: `known` are those that have alarmed on this phone, each with its time, and `begun`
 * is when this account first signed in on it.
 */
type Emergencies = {
  alert: string | null;
  events: Record<string, { target: string; since: number }>;
  known: Record<string, number>;
  begun: number | null;
};
/** `calling` are my own calls that have not gone out yet. */
export type EmergencyAlert = Emergencies & { enabled: boolean; calling: string[] };

type EmergencyAction =
  | { type: 'EMERGENCY_ALERT/ENABLE' | 'EMERGENCY_ALERT/DISABLE' | 'EMERGENCY_ALERT/ALERT_RESPOND' }
  | { type: 'EMERGENCY_ALERT/CALL_WAITS' | 'EMERGENCY_ALERT/CALL_OVER'; id: string }
  | { type: 'EMERGENCY_ALERT/ALERT'; set: string; target: string; call: Emergencies['known']; since: number }
  | ({ type: 'EMERGENCY_ALERT/RESTORE' } & Emergencies)
  | { type: 'EMERGENCY_ALERT/ALERT_CLEAR'; set?: string };

const START: EmergencyAlert = { enabled: false, alert: null, events: {}, known: {}, begun: null, calling: [] };

export const emergencyAlert = slice<EmergencyAlert, EmergencyAction>(START, {
  'EMERGENCY_ALERT/ENABLE': (current) => ({ ...current, enabled: true }),
  'EMERGENCY_ALERT/DISABLE': (current) => ({ ...current, enabled: false }),
  'EMERGENCY_ALERT/ALERT': (current, { set, target, call, since }) => ({
    ...current,
    alert: set,
    events: { ...current.events, [set]: { target, since } },
    known: { ...current.known, ...call },
  }),
  'EMERGENCY_ALERT/RESTORE': (current, { type: _, ...kept }) => ({ ...current, ...kept }),
  'EMERGENCY_ALERT/ALERT_RESPOND': (current) => ({ ...current, alert: null }),
  'EMERGENCY_ALERT/ALERT_CLEAR': (current, { set }) => ({
    ...current,
    alert: null,
    events: without(current.events, set ?? current.alert ?? ''),
  }),
  'EMERGENCY_ALERT/CALL_WAITS': (current, { id }) => ({ ...current, calling: [...current.calling, id] }),
  'EMERGENCY_ALERT/CALL_OVER': (current, { id }) => ({ ...current, calling: current.calling.filter((other) => other !== id) }),
  CLEAR_STATE: () => START,
});

/** So long a call for help is remembered. */
const DAY = 24 * 60 * 60_000;

const action = <A extends EmergencyAction>(record: A) => record;

export const EmergencyAlertActions = {
  enable: () => action({ type: 'EMERGENCY_ALERT/ENABLE' }),
  disable: () => action({ type: 'EMERGENCY_ALERT/DISABLE' }),
  /** `target` is the device that raised the alarm. */
  alert: (set: string, target: string, call: Emergencies['known'] = {}) =>
    action({ type: 'EMERGENCY_ALERT/ALERT', set, target, call, since: Date.now() }),
  /** What stood, and was known, when the app was closed. An earlier version kept less, and a full phone still has it so. */
  restore: ({ alert, events, known = {}, begun = null }: Emergencies) => {
    const isRecent = (since: number) => since > Date.now() - DAY;
    const recent = pickBy(events, ({ since }) => isRecent(since));
    return action({
      type: 'EMERGENCY_ALERT/RESTORE',
      alert: alert && alert in recent ? alert : null,
      events: recent,
      known: pickBy(known, isRecent),
      begun,
    });
  },
  alertResponse: () => action({ type: 'EMERGENCY_ALERT/ALERT_RESPOND' }),
  callWaits: (id: string) => action({ type: 'EMERGENCY_ALERT/CALL_WAITS', id }),
  callOver: (id: string) => action({ type: 'EMERGENCY_ALERT/CALL_OVER', id }),
  alertClear: (set?: string) => action({ type: 'EMERGENCY_ALERT/ALERT_CLEAR', set }),
};
