import { isRefusal } from '../../net/request';
import { state } from '../../store/access';
import type { requestItems } from '../sets/itemQuery';
import { setByJid } from '../sets/selectors';
import type { PublishRecord } from './requests';
import type { NodeId, ObjectRecord } from './types';

type Place = { setJid: string; containerType?: string; parentNode?: NodeId };

const search = async (
  ask: typeof requestItems,
  { setJid, containerType, parentNode }: Place,
  isMeant: (object: ObjectRecord) => boolean,
) => {
  const { archiveNodeId, rootNodeId } = setByJid(state(), setJid) ?? {};
  const folder = Number(parentNode) || (containerType === 'archive' ? archiveNodeId : rootNodeId);
  const term = `files(nodeId=${folder},recursive)`;
  const listed: unknown = (await ask({ [setJid]: { [term]: 1 } })).query?.[setJid]?.[term];
  return Array.isArray(listed) ? (listed as ObjectRecord[]).find(isMeant) : undefined;
};

/** Something whose publication got no answer, if the server has published it all the same. */
export const findInFolder = (ask: typeof requestItems, place: Place, isMeant: (object: ObjectRecord) => boolean) =>
  search(ask, place, isMeant).catch((error) => {
    if (!isRefusal(error)) throw error;
    // Who may not look into a container may still put something there.
    return undefined;
  });

/** An uploaded file keeps its address. */
export const findPublished = async (ask: typeof requestItems, object: PublishRecord) =>
  object.uri ? findInFolder(ask, object, ({ uri }) => uri === object.uri) : undefined;
