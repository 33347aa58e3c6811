import { OfflineRequestType, queuedRequests, reviseRequest, type Queued } from '../../net/queue';
import { dispatch, state } from '../../store/access';
import type { PublishRecord } from '../files/requests';
import { isInBin } from '../files/isInBin';
import { indexedObjects } from '../files/selectors';
import type { NodeId } from '../files/types';
import { setByJid } from '../sets/selectors';
import { State } from './uploadBundle';
import { UploadActions } from './uploads';

type Request = { publish: { object: PublishRecord }; message?: object };

const isFile = ({ type, request }: Queued) =>
  type === OfflineRequestType.PUBLISH && !request.message && !!request.publish.object.placeholder;
const isOf = (id: string) => (queued: Queued) => isFile(queued) && queued.request.publish.object.placeholder === id;

/** The server has this file, but did not put it where it was to go. Its card says why, until somebody tries again or gives it up. */
export const showRefusedFile = ({ placeholder = '', name = '', type = '' }: PublishRecord, reason: string) => {
  dispatch(UploadActions.update(placeholder, name, '', type, State.ERROR));
  dispatch(UploadActions.updateState(placeholder, State.ERROR, reason));
};

export const showRefusedFiles = (queued: Queued[]) =>
  queued
    .filter((one) => isFile(one) && one.request.refusal !== undefined)
    .forEach(({ request }) => showRefusedFile(request.publish.object, request.refusal!));

const isInUse = (node: NodeId) => {
  const folder = indexedObjects(state()).nodeId.get(node);
  return !!folder && !isInBin(state(), folder.jid);
};

/** What was meant for a folder that somebody has deleted goes to the place where everybody begins to look. */
const toLivingFolder = ({ publish: { object }, ...request }: Request): Request => {
  const { setJid, containerType, parentNode } = object;
  const { archiveNodeId, rootNodeId } = setByJid(state(), setJid) ?? {};
  const root = containerType === 'archive' ? archiveNodeId : rootNodeId;
  const keepsPlace = !root || !parentNode || isInUse(parentNode);
  return { ...request, publish: { object: keepsPlace ? object : { ...object, parentNode: root } } };
};

const settle = async (id: string, change: (request: Request) => Request | undefined) => {
  if (!(await queuedRequests()).some(isOf(id))) return;
  dispatch(UploadActions.delete(id));
  await reviseRequest(isOf(id), change);
};
export const publishAgain = (id: string) => settle(id, toLivingFolder);
export const giveUpPublishing = (id: string) => settle(id, () => undefined);
