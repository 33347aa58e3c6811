import { bareJid } from '../../core/jid';
import { makeOnce } from '../../net/makeOnce';
import { isRefusal } from '../../net/request';
import { state } from '../../store/access';
import { requestItems } from '../sets/itemQuery';
import { setByJid } from '../sets/selectors';
import { publishObject, type PublishRecord } from './requests';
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

/** Gives what publishes something that has nothing but a name, once however often it is called. */
export const publishOnce = (object: PublishRecord) => {
  const { me, objects } = state();
  const isMeant = ({ jid, type, name, creator }: ObjectRecord) =>
    !objects.get(jid) && type === object.type && name === object.name && bareJid(creator ?? '') === me;
  return makeOnce<unknown>(
    () => publishObject(object),
    () => findInFolder(requestItems, object, isMeant),
  );
};
