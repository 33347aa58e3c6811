import { isDeptJid, isGroupJid, isIncidentJid } from '../../core/jid';
import { mapValues } from '../../core/utils';
import { getServerTime } from '../../net/xmpp/time';
import type { State, Thunk } from '../../store/access';
import { notifyOnce, NOTIFICATION_NEW_FILE, NOTIFICATION_NEW_GROUP, NOTIFICATION_NEW_MESSAGE, type Notice } from '../alerts/notifications';
import { hasNothingNew, missedIn } from '../chat/missedMessages';
import { trackNewMessage } from '../chat/slices';
import { LOAD_PENDING, setContainersState, setLoadingObjects } from '../files/objectSlices';
import { clearNewFiles, trackContainer } from '../files/slices';
import type { ContainerEntry } from '../sets/itemQuery';
import { myInvites } from '../sets/memberSelectors';
import { myGroups } from '../sets/selectors';
import type { InviteMap } from '../sets/types';
import { clearNewGroups, newGroupNotification } from '../sets/workspace';
import { noteToldOfFiles, withoutFuture } from './seen';

/** Times are texts of one form, so they compare as texts; what is missing is never older. */
const isOlder = (seen?: string, changed?: string) => !!seen && !!changed && seen < changed;

/** When the connection was lost, and the invitations that there were. */
type Loss = { since: string; invites: InviteMap };

/** Withdrawn since they were marked, or answered on another device. */
const endedInvitations = (state: State) =>
  Object.keys(state.newGroups).filter((jid) => !(jid in myGroups(state)) && myInvites(state)[jid]?.status !== 'pending');

/** After a start nobody knows at which of them somebody has looked. */
const newInvitations = (state: State, known: InviteMap = {}) =>
  Object.entries(myInvites(state)).flatMap(([jid, { status }]) => (status === 'pending' && !known[jid]?.[state.me] ? jid : []));

/**
 * Marks what has come into my sets since this device last looked, and which files have to be loaded anew. Of what has come since a `loss`
 * of the connection somebody is told once, and of older marks never again: on a bad line the phone would ring every few minutes.
 */
export const announceNews =
  (containers: ContainerEntry[], incidentsAbove: ContainerEntry[] = [], loss?: Loss): Thunk =>
  (dispatch, getState) => {
    const stored = withoutFuture(getState().containerState);
    const now = new Date(getServerTime()).toISOString();
    const isFirstTime = Object.keys(stored).length === 0;
    const mine = new Set(containers.map(({ jid }) => jid));
    // Let go while the app was closed: should I be let in again, that is news.
    const isLeft = (jid: string) => !mine.has(jid) && (isGroupJid(jid) || isIncidentJid(jid));
    const cursors = mapValues(stored, (seen, jid) => (isLeft(jid) ? {} : seen));
    const toLoad: Record<string, number> = {};
    const notices: Notice[] = [];

    const markMessages = (entry: ContainerEntry) => {
      const { jid, notificationTimestamps: { chat } = {} } = entry;
      const isMissed = !!loss && missedIn(entry, loss.since).length > 0;
      if (isMissed) notices.push([NOTIFICATION_NEW_MESSAGE, jid]);
      if (isMissed || (isOlder(stored[jid]?.chatNotifications, chat) && !hasNothingNew(entry))) dispatch(trackNewMessage(jid));
    };

    for (const entry of incidentsAbove) {
      markMessages(entry);
      cursors[entry.jid] = { chatNotifications: stored[entry.jid]?.chatNotifications ?? now };
    }
    for (const container of containers) {
      const { jid, containerTimestamp, notificationTimestamps: { file } = {} } = container;
      if (file) noteToldOfFiles(jid, file);
      const seen = stored[jid];
      // These have no row among the groups, and no files but in the archive.
      const isDept = isDeptJid(jid);
      // Of an incident that I have only heard through its groups nothing but the messages has been seen.
      if (!seen?.objectNotifications) {
        if (!isFirstTime && !isDept) {
          dispatch(newGroupNotification(jid));
          notices.push([NOTIFICATION_NEW_GROUP]);
        }
        // Somebody may have written there, too, before I was back.
        markMessages(container);
        cursors[jid] = { objects: now, objectNotifications: now, chatNotifications: seen?.chatNotifications ?? loss?.since ?? now };
        continue;
      }
      if (isOlder(seen.objects, containerTimestamp)) toLoad[jid] = LOAD_PENDING;
      markMessages(container);
      // Of the files that have been listed since, each new one has a mark of its own.
      const isListed = !!seen.objects && !!file && !isOlder(seen.objects, file);
      if (isOlder(seen.objectNotifications, file) && !isListed && !isDept) {
        dispatch(trackContainer(jid));
        if (isOlder(loss?.since, file)) notices.push([NOTIFICATION_NEW_FILE, jid]);
      } else if (!isOlder(now, seen.objectNotifications)) cursors[jid] = { ...seen, objectNotifications: now };
    }
    dispatch(setContainersState(cursors));
    if (Object.keys(toLoad).length > 0) dispatch(setLoadingObjects(toLoad));
    // Nor does a row lead there any more.
    for (const jid of Object.keys(getState().newFiles)) if (!mine.has(jid)) dispatch(clearNewFiles(jid));
    const ended = endedInvitations(getState());
    if (ended.length > 0) dispatch(clearNewGroups(ended));
    for (const jid of newInvitations(getState(), loss?.invites)) {
      dispatch(newGroupNotification(jid));
      notices.push([NOTIFICATION_NEW_GROUP]);
    }
    if (loss) dispatch(notifyOnce(notices));
  };
