import { getServerTime } from '../../net/xmpp/time';
import type { Thunk } from '../../store/access';
import { hasNothingNew } from '../chat/missedMessages';
import { trackNewMessage } from '../chat/slices';
import { LOAD_PENDING, setContainersState, setLoadingObjects } from '../files/objectSlices';
import { trackContainer } from '../files/slices';
import type { ContainerEntry } from '../sets/itemQuery';
import { newGroupNotification } from '../sets/workspace';
import { withoutFuture } from './seen';

/** Times are texts of one form, so they compare as texts; what is missing is never older. */
const isOlder = (seen?: string, changed?: string) => !!seen && !!changed && seen < changed;

/** Marks what has come into my sets since this device last looked, and which files have to be loaded anew. */
export const announceNews =
  (containers: ContainerEntry[], incidentsAbove: ContainerEntry[] = []): Thunk =>
  (dispatch, getState) => {
    const stored = withoutFuture(getState().containerState);
    const now = new Date(getServerTime()).toISOString();
    const isFirstTime = Object.keys(stored).length === 0;
    const cursors = { ...stored };
    const toLoad: Record<string, number> = {};

    const markMessages = (entry: ContainerEntry) => {
      const { jid, notificationTimestamps: { chat } = {} } = entry;
      if (isOlder(stored[jid]?.chatNotifications, chat) && !hasNothingNew(entry)) dispatch(trackNewMessage(jid));
    };

    for (const entry of incidentsAbove) {
      markMessages(entry);
      cursors[entry.jid] = { chatNotifications: stored[entry.jid]?.chatNotifications ?? now };
    }
    for (const container of containers) {
      const { jid, containerTimestamp, notificationTimestamps: { file } = {} } = container;
      const seen = stored[jid];
      // Of an incident that I have only heard through its groups nothing but the messages has been seen.
      if (!seen?.objectNotifications) {
        if (!isFirstTime) dispatch(newGroupNotification(jid));
        cursors[jid] = { objects: now, objectNotifications: now, chatNotifications: now };
        continue;
      }
      if (isOlder(seen.objects, containerTimestamp)) toLoad[jid] = LOAD_PENDING;
      markMessages(container);
      // Of the files that have been listed since, each new one has a mark of its own.
      const isListed = !!seen.objects && !!file && !isOlder(seen.objects, file);
      if (isOlder(seen.objectNotifications, file) && !isListed) dispatch(trackContainer(jid));
      else if (!isOlder(now, seen.objectNotifications)) cursors[jid] = { ...seen, objectNotifications: now };
    }
    dispatch(setContainersState(cursors));
    if (Object.keys(toLoad).length > 0) dispatch(setLoadingObjects(toLoad));
  };
