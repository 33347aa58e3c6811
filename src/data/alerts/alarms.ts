import { bareJid, isDeptJid, isIncidentJid, senderOf } from '../../core/jid';
import { getServerTime } from '../../net/xmpp/time';
import type { State, Thunk } from '../../store/access';
import type { MessageRecord } from '../chat/message';
import type { ContainerEntry } from '../sets/itemQuery';
import { myGroups } from '../sets/selectors';
import { EmergencyAlertActions } from './emergencyAlert';

/** An older call that has been missed stays a mark. */
const RECENT = 15 * 60_000;
/** By its sender and time. */
const keyOf = ({ from, delay }: MessageRecord) => `${bareJid(senderOf(from))} ${delay}`;

/** A caller's clock may be days ahead: until then the call would pass for a new one. */
const knownAs = (call: MessageRecord) => ({ [keyOf(call)]: Math.max(Date.now(), Date.parse(call.delay) || 0) });

/** From then on a call that was missed still alarms. */
export const recentTime = () => getServerTime() - RECENT;
export const isRecent = ({ delay }: MessageRecord) => !(Date.parse(delay) < recentTime());
export const isFromThisDevice = ({ from }: MessageRecord, { me, myResource }: State) => senderOf(from) === `${me}/${myResource}`;

export const hasAlarmed = ({ emergencyAlert }: State, call: MessageRecord) => keyOf(call) in emergencyAlert.known;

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
    if (hasAlarmed(getState(), call)) return;
    // Without a place to go to, nobody could respond, and the alarm would never end.
    const place = workspaceFor(getState(), call.to || conversation);
    dispatch(EmergencyAlertActions.alert(place, senderOf(call.from), knownAs(call)));
  };

/** The calls of others in the store that have not been hidden since, in their order. */
const callsIn = (state: State) =>
  Object.entries(state.chat)
    .flatMap(([conversation, messages]) => {
      const all = Object.values(messages);
      const isHidden = ({ id, from }: MessageRecord) =>
        all.some((other) => other.type === 'hide' && other.targetMessageId === id && bareJid(other.from) === bareJid(from));
      const calls = all.filter((message) => message.type === 'emergency' && !isFromThisDevice(message, state));
      // A browser may have sent one twice, and only one of the two can be hidden.
      const hidden = new Set(calls.filter(isHidden).map(keyOf));
      return calls.flatMap((call) => (hidden.has(keyOf(call)) ? [] : { call, conversation }));
    })
    .sort((a, b) => Date.parse(a.call.delay) - Date.parse(b.call.delay));

/**
 * Alarms for every call that came while nothing could be pushed, and has been read back now. Of those that were `pushed` also the old
 * ones count: their senders had no connection until then.
 */
export const alarmForMissedCalls =
  (pushed: ReadonlySet<string> = new Set()): Thunk =>
  (dispatch, getState) => {
    const { enabled, begun } = getState().emergencyAlert;
    if (begun === null || !enabled) return;
    for (const { call, conversation } of callsIn(getState())) {
      // A call tells whole seconds.
      const isMissed = isRecent(call) && Date.parse(call.delay) > begun - 1000;
      if (isMissed || pushed.has(call.id)) dispatch(alarmFor(call, conversation));
    }
  };

export const timesOf = (texts: (string | undefined)[]) => texts.map((text = '') => Date.parse(text)).filter(Number.isFinite);

/**
 * At the first log-in on this phone: what `storeHistories` brings is no news, nor what is older than the last message that the server
 * names. What has been pushed since the socket opened is.
 */
export const beginAlarms =
  (containers: ContainerEntry[], storeHistories: Thunk): Thunk =>
  (dispatch, getState) => {
    const { emergencyAlert } = getState();
    if (emergencyAlert.begun !== null) return void dispatch(storeHistories);
    const pushed = callsIn(getState()).map(({ call }) => call);
    dispatch(storeHistories);
    const newest = Math.max(0, ...timesOf(containers.map(({ notificationTimestamps }) => notificationTimestamps?.chat)));
    const begun = Math.min(newest, ...timesOf(pushed.map(({ delay }) => delay)));
    const read = callsIn(getState()).filter(({ call }) => !pushed.some(({ id }) => id === call.id));
    const known = Object.assign({}, emergencyAlert.known, ...read.map(({ call }) => knownAs(call)));
    dispatch(EmergencyAlertActions.restore({ ...emergencyAlert, known, begun }));
  };
