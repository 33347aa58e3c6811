import groupBy from 'lodash/groupBy';
import { createFollower } from '../../net/question';
import { reportFault } from '../../net/request';
import { splitContainer } from '../../net/xmpp/elements';
import { getServerTime } from '../../net/xmpp/time';
import { dispatch, state, type Thunk } from '../../store/access';
import { createNotification, NOTIFICATION_NEW_FILE } from '../alerts/notifications';
import { newAmongPushed, unmarkThrownAway, type PushedFile } from '../news/files';
import { noteToldOfFiles, seenAt } from '../news/seen';
import type { Pushes } from '../pushes';
import { retractNodes } from './actions';
import { setNotificationCursor } from './objectSlices';
import { QM_FOLDER } from './objectTypes';
import { updateFolderContents, updateObjects, updateRightsBelow } from './objects';
import { noteChanged } from './questions';
import { indexedObjects } from './selectors';
import { setTrackedNodes } from './slices';
import type { NodeId, ObjectRecord } from './types';

/** Tells the user of new files, once for each set, however many there are. */
const announce =
  (news: Record<string, NodeId[]>, announced: object): Thunk =>
  (dispatch) => {
    const addressed = Object.entries(news).filter(([, nodes]) => nodes.length > 0);
    if (addressed.length > 0) dispatch(setTrackedNodes(Object.fromEntries(addressed)));
    for (const [owner] of addressed) dispatch(createNotification(NOTIFICATION_NEW_FILE, { recipient: owner }));
    for (const owner of Object.keys(news)) {
      if (!(owner in announced)) dispatch(setNotificationCursor(owner, new Date(getServerTime()).toISOString()));
    }
  };

/** What lies in folders of one container: it may have been there before they came to me. */
const follow = createFollower((named) => {
  const [node] = named[0].split(' ');
  const { setJid, container } = splitContainer(node);
  const folders = named.flatMap((name) => state().objects.get(name.slice(node.length + 1)) ?? []);
  return dispatch(updateFolderContents(setJid, container, folders));
});

/** Files have come, changed, moved or gone. What has gone and come back within the burst is there. */
export const receiveFiles =
  (pushes: Pushes['file'][]): Thunk =>
  (dispatch, getState) => {
    const latest = new Map<string, PushedFile>();
    const gone = new Set<NodeId>();
    for (const push of pushes) {
      if ('retracted' in push) push.retracted.forEach((nodeId) => gone.add(nodeId));
      else {
        latest.set(push.object.jid, push);
        push.object.nodes?.forEach(({ nodeId }) => gone.delete(nodeId));
      }
    }
    const pushed = [...latest.values()];
    noteChanged(pushed.map(({ object }) => object));

    const { newFiles, objects: before } = getState();
    const known = indexedObjects(getState()).nodeId;
    const told = pushes.flatMap((push) =>
      'retracted' in push ? [] : { node: push.node, object: latest.get(push.object.jid)!.object, places: push.object.nodes },
    );
    const now = seenAt(getServerTime());
    for (const { node } of told) noteToldOfFiles(splitContainer(node).setJid, now);
    for (const nodeId of gone) noteToldOfFiles(known.get(nodeId)?.owner ?? '', now);
    if (pushed.length > 0) dispatch(updateObjects(Object.fromEntries(pushed.map(({ object }) => [object.jid, object]))));
    const isShared = ({ shared_with: shares }: Partial<ObjectRecord> = {}) => !!shares?.length;
    const changed = pushed.filter(({ object }) => object.type === QM_FOLDER && isShared(object) !== isShared(before.get(object.jid)));
    if (changed.length > 0) dispatch(updateRightsBelow(changed.map(({ object }) => object.jid)));
    if (gone.size > 0) dispatch(retractNodes([...gone]));
    dispatch(unmarkThrownAway(pushed.map(({ object }) => object)));
    // Each set in which a file lies is told of it by itself.
    dispatch(announce(newAmongPushed(told, gone, known, getState()), newFiles));

    const folders = pushed.filter(({ object }) => object.type === QM_FOLDER);
    for (const named of Object.values(groupBy(folders, 'node')))
      void follow(named.map(({ node, object }) => `${node} ${object.jid}`)).catch(reportFault);
  };
