import { bareJid, isDeptJid, isIncidentJid, isUserJid } from '../../core/jid';
import { LocalDatabase } from '../../net/database';
import { getServerTime } from '../../net/xmpp/time';
import { CrashReporter } from '../../platform/crash';
import type { State, Thunk } from '../../store/access';
import type { MessageRecord } from '../chat/message';
import type { ContainerEntry } from '../sets/itemQuery';
import { myGroups } from '../sets/selectors';
import { DAY, EmergencyAlertActions } from './emergencyAlert';

/** An older call that has been missed stays a mark. */
const RECENT = 15 * 60_000;
/** Stands beside the calls: this account has been on this phone since then. */
const BEGUN = 'begun';

/** A call by its sender and time → when it was. */
const table = () => LocalDatabase.getTable('alarms');
let known = new Set<string>();
let begun: number | undefined;

const keyOf = ({ from, delay }: MessageRecord) => `${from.split('/').find(isUserJid) ?? from} ${delay}`;

const remember = (call: MessageRecord) => {
  known.add(keyOf(call));
  table().set(keyOf(call), call.delay).catch(CrashReporter.report);
};

/** Reads what has alarmed on this phone before: a call may come by several ways, and more than once. */
export const loadAlarms = async () => {
  known = new Set();
  const { [BEGUN]: since, ...calls } = await table().getDict<string>();
  begun = since === undefined ? undefined : Date.parse(since);
  for (const [key, delay] of Object.entries(calls)) {
    if (Date.parse(delay) < Date.now() - DAY) table().delete(key).catch(CrashReporter.report);
    else known.add(key);
  }
};

/** From then on a call that was missed still alarms. */
export const recentTime = () => getServerTime() - RECENT;
export const isRecent = ({ delay }: MessageRecord) => !(Date.parse(delay) < recentTime());
export const isFromThisDevice = ({ from }: MessageRecord, { me, myResource }: State) => from.endsWith(`${me}/${myResource}`);

export const hasAlarmed = (call: MessageRecord) => known.has(keyOf(call));

/** Nobody works in a department, nor in an incident of which only a group is theirs: that group stands in, or the own workspace. */
const workspaceFor = (state: State, set: string) => {
  const mine = myGroups(state);
  if (set in mine || !(isDeptJid(set) || isIncidentJid(set))) return set;
  return Object.values(mine).find(({ incident }) => incident === set)?.jid ?? state.me;
};

/** Alarms for a call for help, unless this phone has done so. */
export const alarmFor =
  (call: MessageRecord, conversation: string): Thunk =>
  (dispatch, getState) => {
    if (hasAlarmed(call)) return;
    remember(call);
    // Without a place to go to, nobody could respond, and the alarm would never end.
    const place = workspaceFor(getState(), call.to || conversation);
    dispatch(EmergencyAlertActions.alert(place, call.from.split('/').slice(-2).join('/')));
  };

/** The calls of others in the store that have not been hidden since, in their order. */
const callsIn = (state: State) =>
  Object.entries(state.chat)
    .flatMap(([conversation, messages]) => {
      const all = Object.values(messages);
      const isHidden = ({ id, from }: MessageRecord) =>
        all.some((other) => other.type === 'hide' && other.targetMessageId === id && bareJid(other.from) === bareJid(from));
      const calls = all.filter((message) => message.type === 'emergency' && !isFromThisDevice(message, state) && !isHidden(message));
      return calls.map((call) => ({ call, conversation }));
    })
    .sort((a, b) => Date.parse(a.call.delay) - Date.parse(b.call.delay));

/** Alarms for every call that came while nothing could be pushed, and has been read back now. */
export const alarmForMissedCalls = (): Thunk => (dispatch, getState) => {
  if (begun === undefined || !getState().emergencyAlert.enabled) return;
  for (const { call, conversation } of callsIn(getState())) {
    // A call tells whole seconds.
    if (isRecent(call) && Date.parse(call.delay) > begun - 1000) dispatch(alarmFor(call, conversation));
  }
};

const timesOf = (texts: (string | undefined)[]) => texts.map((text = '') => Date.parse(text)).filter(Number.isFinite);

/**
 * At the first log-in on this phone: what `storeHistories` brings is no news, nor what is older than the last message that the server
 * names. What has been pushed since the socket opened is.
 */
export const beginAlarms =
  (containers: ContainerEntry[], storeHistories: Thunk): Thunk =>
  (dispatch, getState) => {
    if (begun !== undefined) return void dispatch(storeHistories);
    const pushed = callsIn(getState()).map(({ call }) => call);
    dispatch(storeHistories);
    const newest = Math.max(0, ...timesOf(containers.map(({ notificationTimestamps }) => notificationTimestamps?.chat)));
    begun = Math.min(newest, ...timesOf(pushed.map(({ delay }) => delay)));
    table().set(BEGUN, new Date(begun).toISOString()).catch(CrashReporter.report);
    for (const { call } of callsIn(getState())) if (!pushed.some(({ id }) => id === call.id)) remember(call);
  };
