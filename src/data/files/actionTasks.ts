/*
 * Carries out an action on one object once it has been chosen. ACTION_TASKS picks a function by
 * action; it takes the meta that the rules have built, sends the request and resolves to a JID.
 * Published models leave a trace between calls in a map, so that a second attempt with the same
 * model goes on from the first.
 */
import { RequestError, unlessDone } from '../../net/request';
import { state } from '../../store/access';
import { whilePlacing } from '../news/files';
import { uploadFile } from '../transfers/uploadFile';
import { ACTION, type Action, type ActionMeta } from './actionRules';
import { getFile, getPublishFormat, getType, type LocalFile } from './fileUtils';
import { Bookmark, type QmObject } from './itemModels';
import { copyOnce, firstOf, publishModelOnce } from './published';
import { moveObject, objectShare, objectsInfo, publishObject, publishQmObject, updateBookmark } from './requests';
import { SharingType, type Sharing } from './sharing';

const share = async ({ fileJid, sourceJid, targetSetJid, targetNodeId }: ActionMeta, type: Sharing) => {
  const send = () => objectShare(fileJid!, targetSetJid, type, sourceJid!, targetNodeId);
  await unlessDone(whilePlacing(fileJid!, send), async () => {
    const [object] = await objectsInfo([fileJid!]);
    // Receiver and role must both match: a set that can already read the file does not prove that
    // a request for editing went through.
    return !!object?.shared_with?.some(({ shared_with: receiver, role }) => receiver === targetSetJid && role === type);
  });
  return fileJid;
};

type Target = Parameters<typeof publishQmObject>[0];

const publishFile = async (target: Target, file: LocalFile) => {
  const [type, format, sent] = [await getType(file), await getPublishFormat(file), await getFile(file)];
  const { data, status, reason } = await uploadFile({ uri: sent.uri, name: sent.name ?? '', type: sent.type ?? '' });
  // An upload without an address has nothing to publish, so it ends here, with the status and
  // reason for whoever tells the failure.
  if (!data?.url) throw new RequestError('The server did not take the file', { status, reason });
  return publishObject({ ...target, type, format, name: sent.name, uri: data.url });
};

/** Of what the app makes itself, only links can be changed. */
const change = async (jid: string, model?: QmObject) => {
  if (model instanceof Bookmark) await updateBookmark(jid, model.name, model.subType, model.url, model.params);
};

/** Who tries again after a failure comes with the same model, which may have changed. */
const publications = new WeakMap<QmObject, ReturnType<typeof publishModelOnce>>();

/**
 * The map is keyed by the model object itself, so an equal but newly built model starts a new
 * publication.
 */
const publishModel = (target: Target, model: QmObject) => {
  const { type, name } = model;
  const known = publications.get(model) ?? publishModelOnce({ ...target, type }, (jid) => change(jid, model));
  publications.set(model, known);
  // Name and item are read at each call, so a second attempt carries what the model holds by then.
  return known({ name, item: model.toItemXML() });
};

const publish = async ({ file, model, targetSetJid, targetNodeId }: ActionMeta) => {
  const { users, me } = state();
  // Compared as texts, so that 12 and '12' are the same node.
  const isArchive = String(users[me]?.archiveNodeId) === String(targetNodeId);
  const target: Target = { setJid: targetSetJid, parentNode: targetNodeId, containerType: isArchive ? 'archive' : 'share' };
  // The rules offer PUBLISH only with a file or a model, so without a file there is a model.
  return (file ? firstOf(await publishFile(target, file)) : await publishModel(target, model!)).jid;
};

/** What each action does. They give the object that is in the folder afterwards. */
export const ACTION_TASKS: Partial<Record<Action, (meta: ActionMeta) => Promise<string | undefined>>> = {
  [ACTION.COPY]: ({ sourceNodeId, targetSetJid, targetNodeId }) => copyOnce(sourceNodeId!, targetSetJid, targetNodeId!),
  [ACTION.MOVE]: async ({ sourceNodeId, targetNodeId, fileJid }) => {
    await whilePlacing(fileJid!, () => moveObject(sourceNodeId!, targetNodeId!));
    return fileJid;
  },
  [ACTION.SELECT]: async ({ fileJid }) => fileJid,
  [ACTION.SHARE_EDIT]: (meta) => share(meta, SharingType.CAN_EDIT),
  [ACTION.SHARE_READ_ONLY]: (meta) => share(meta, SharingType.READ_ONLY),
  [ACTION.PUBLISH]: publish,
  [ACTION.UPDATE]: async ({ fileJid, model }) => {
    await change(fileJid!, model);
    return fileJid;
  },
};
