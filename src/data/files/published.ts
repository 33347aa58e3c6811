import { bareJid } from '../../core/jid';
import { makeOnce, makeOnceAs } from '../../net/makeOnce';
import { isRefusal, RequestError } from '../../net/request';
import { getServerTime } from '../../net/xmpp/time';
import { state } from '../../store/access';
import { requestItems } from '../sets/itemQuery';
import { TOLERANCE } from '../sets/newSet';
import { setByJid } from '../sets/selectors';
import { copyObject, objectMeta, publishObject, publishQmObject, type PublishRecord, type PublishReply } from './requests';
import { indexedObjects } from './selectors';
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

type Target = Place & { type: string };

/** Gives what finds something that I have published there from now on. */
const newIn = (target: Target) => {
  const { me, objects } = state();
  return (names: string[]) =>
    findInFolder(requestItems, target, ({ jid, type, name, creator }) => {
      return !objects.get(jid) && type === target.type && names.includes(name) && bareJid(creator ?? '') === me;
    });
};

export const firstOf = ({ result2, reason }: PublishReply) => {
  const published = result2?.[0]?.json;
  if (!published) throw new RequestError('The server did not publish it', { status: 200, reason });
  return published;
};

/** Gives what publishes something that has nothing but a name, once however often and under whatever name it is called. */
export const publishOnce = (target: Target) =>
  makeOnce({
    make: async (name: string) => firstOf(await publishObject({ ...target, name })),
    find: newIn(target),
    change: ({ jid }, name) => objectMeta(jid, { name }),
  });

/** The same for what the app makes itself: `item` is how it is sent. */
export const publishModelOnce = (target: Target, change: (jid: string) => Promise<unknown>) => {
  const find = newIn(target);
  return makeOnce({
    make: async ({ item }: { name: string; item: string }) => firstOf(await publishQmObject(target, item)),
    find: (tries) => find(tries.map(({ name }) => name)),
    change: ({ jid }) => change(jid),
  });
};

/** Copies what lies at a node into a folder, once also for whoever chooses it again after a failure. It tells the JID. */
export const copyOnce = (source: NodeId, setJid: string, folder: NodeId) =>
  makeOnceAs(`${source} ${folder}`, source, () => {
    const since = getServerTime() - TOLERANCE;
    const { objects } = state();
    const original = indexedObjects(state()).nodeId.get(source);
    // The folder may not be loaded here, so what is older than the wish is no copy either.
    const isCopy = ({ jid, type, name, created }: ObjectRecord) =>
      !objects.get(jid) && type === original?.type && name === original.name && Date.parse(created ?? '') >= since;
    return {
      make: async () => (await copyObject(source, folder)).object_jid,
      find: async () => (await findInFolder(requestItems, { setJid, parentNode: folder }, isCopy))?.jid,
    };
  });
