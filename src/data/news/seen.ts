import { isGroupJid, isIncidentJid } from '../../core/jid';
import { mapValues, pickBy } from '../../core/utils';
import { XmppClient } from '../../net/xmpp/client';
import { getServerTime, serverLag } from '../../net/xmpp/time';
import type { State } from '../../store/access';
import { hasConnection } from '../account/slices';
import { LOAD_COMPLETED } from '../files/objectSlices';
import type { ContainerState } from '../files/types';
import { myGroups } from '../sets/selectors';
import { incidentsAbove } from './conversations';
import { isNewSince, readingOf } from './messages';

const LONG_AGO = new Date(0).toISOString();

/** Of an incident above only the senders' clocks tell when something came: this is before all that is unread by these, too. */
const beforeUnread = (state: State, jid: string) => {
  const reading = readingOf(state);
  const unread = Object.values(state.chat[jid] ?? {}).filter((message) => isNewSince(reading, jid, message));
  if (unread.length === 0) return LONG_AGO;
  const read = Date.parse(reading.marked[jid] ?? '') || Infinity;
  return new Date(Math.min(read, ...unread.map(({ delay }) => Date.parse(delay) - 1))).toISOString();
};

/** Set → when its files last changed, as far as I have been told: that may be later than this device believes it to be. */
const toldOfFiles = new Map<string, string>();
export const noteToldOfFiles = (jid: string, changed: string) => void toldOfFiles.set(jid, changed);

/** How far I have seen my sets when everything until `time` has come here. What is marked as new keeps its time. */
export const seenUntil = (state: State, time: string): ContainerState => {
  const { containerState, newMessages, newFiles, objectsLoading } = state;
  const mine = myGroups(state);
  const seen: ContainerState = {};
  for (const jid of Object.keys({ ...containerState, ...mine })) {
    // Should I be let in again, that is news.
    if (!(jid in mine) && (isGroupJid(jid) || isIncidentJid(jid))) continue;
    const { objects = time, objectNotifications = time, chatNotifications = LONG_AGO } = containerState[jid] ?? {};
    // New files are marked by name, but the names come only with the list of files.
    const isNamed = !(jid in newFiles) || objectsLoading[jid] === LOAD_COMPLETED;
    const told = toldOfFiles.get(jid) ?? '';
    seen[jid] = {
      objects,
      objectNotifications: isNamed ? (told > time ? told : time) : objectNotifications,
      chatNotifications: jid in newMessages ? chatNotifications : time,
    };
  }
  for (const jid of incidentsAbove(mine)) seen[jid] = { chatNotifications: jid in newMessages ? beforeUnread(state, jid) : time };
  return seen;
};

/** What has just come may be of a later time than this device believes it to be. */
export const seenAt = (time: number) => new Date(time + serverLag()).toISOString();

/** A phone whose clock was ahead believed to have seen what had not been written yet. */
export const withoutFuture = (seen: ContainerState): ContainerState => {
  const latest = seenAt(getServerTime());
  return mapValues(seen, (cursors) => mapValues(cursors, (time) => (time && time > latest ? latest : time)));
};

/** How far my sets have been seen by now, for the next start of the app. A set that is new itself has not been seen at all. */
export const seenByNow = (state: State) => {
  const now = seenAt(XmppClient.heardUntil());
  return pickBy(hasConnection(state) ? seenUntil(state, now) : state.containerState, (_, jid) => !(jid in state.newGroups));
};
