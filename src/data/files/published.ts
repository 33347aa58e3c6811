import { bareJid } from '../../core/jid';
import { makeOnce } from '../../net/makeOnce';
import { isRefusal } from '../../net/request';
import { state } from '../../store/access';
import { requestItems } from '../sets/itemQuery';
import { setByJid } from '../sets/selectors';
import { publishObject, type PublishRecord } from './requests';
import type { NodeId, ObjectRecord } from './types';

type Place = { setJid: string; containerType?: string; parentNode?: NodeId };

const rootOf = ({ setJid, containerType }: Place) => {
  const { archiveNodeId, rootNodeId } = setByJid(state(), setJid) ?? {};
  return containerType === 'archive' ? archiveNodeId : rootNodeId;
};

/** Everything below a folder, as the server has it now. Who may not look into a container may still put something there. */
const listAll = async (ask: typeof requestItems, setJid: string, folder?: NodeId): Promise<ObjectRecord[] | undefined> => {
  const term = `files(nodeId=${folder},recursive)`;
  const reply = await ask({ [setJid]: { [term]: 1 } }).catch((error) => {
    if (!isRefusal(error)) throw error;
  });
  const listed: unknown = reply?.query?.[setJid]?.[term];
  return Array.isArray(listed) ? listed : undefined;
};

/** Something whose publication got no answer, if the server has published it all the same. */
export const findInFolder = async (ask: typeof requestItems, place: Place, isMeant: (object: ObjectRecord) => boolean) =>
  (await listAll(ask, place.setJid, Number(place.parentNode) || rootOf(place)))?.find(isMeant);

/** What was meant for a folder that somebody has deleted goes to the place where everybody begins to look. */
export const livingFolder = async (ask: typeof requestItems, place: Place) => {
  const { setJid, parentNode: folder } = place;
  const root = rootOf(place);
  // The store may know no more than the sender did.
  const listed = root && folder ? await listAll(ask, setJid, root) : undefined;
  if (!listed || String(folder) === String(root)) return folder;
  const places = new Map(listed.flatMap((object) => (object.nodes ?? []).map((node) => [String(node.nodeId), { ...object, ...node }])));
  const path = places.get(String(folder))?.tree_path;
  return path && !path.some((node) => places.get(String(node))?.is_recycle_bin) ? folder : root;
};

/** An uploaded file keeps its address. */
export const findPublished = async (ask: typeof requestItems, object: PublishRecord) =>
  object.uri ? findInFolder(ask, object, ({ uri }) => uri === object.uri) : undefined;

/** Gives what publishes something that somebody has named, once however often it is called. */
export const publishOnce = (object: PublishRecord, publish = () => publishObject(object)) => {
  const { me, objects } = state();
  const isMeant = ({ jid, type, name, creator }: ObjectRecord) =>
    !objects.get(jid) && type === object.type && name === object.name && bareJid(creator ?? '') === me;
  return makeOnce(
    async () => (await publish()).result2?.[0]?.json,
    () => findInFolder(requestItems, object, isMeant),
  );
};
