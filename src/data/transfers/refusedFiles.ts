/*
 * Turns queued publish requests that were refused into error cards, and carries out the user's
 * answer to such a card. Card and row share one key, the object's placeholder, which is the
 * upload's id. Either answer goes through the same steps: find the row, remove the card, revise
 * the row.
 */
import { OfflineRequestType, queuedRequests, reviseRequest, type Queued } from '../../net/queue';
import { dispatch } from '../../store/access';
import { livingFolder } from '../files/livingFolder';
import type { PublishRecord } from '../files/requests';
import { State } from './uploadBundle';
import { UploadActions } from './uploads';

type Request = { publish: { object: PublishRecord }; message?: object };

/**
 * A request with a message belongs to a chat, and one without a placeholder has no id to name a
 * card by.
 */
const isFile = ({ type, request }: Queued) =>
  type === OfflineRequestType.PUBLISH && !request.message && !!request.publish.object.placeholder;
const isOf = (id: string) => (queued: Queued) => isFile(queued) && queued.request.publish.object.placeholder === id;

/** The server has this file, but did not put it where it was to go. Its card says why, until somebody tries again or gives it up. */
export const showRefusedFile = ({ placeholder = '', name = '', type = '' }: PublishRecord, reason: string) => {
  dispatch(UploadActions.update(placeholder, name, '', type, State.ERROR));
  dispatch(UploadActions.updateState(placeholder, State.ERROR, reason));
};

/**
 * An empty reason still counts as a refusal; only undefined means there was none.
 */
export const showRefusedFiles = (queued: Queued[]) =>
  queued
    .filter((one) => isFile(one) && one.request.refusal !== undefined)
    .forEach(({ request }) => showRefusedFile(request.publish.object, request.refusal!));

/**
 * The folder is looked up anew at each retry, since the stored one may be gone by then.
 */
const toLivingFolder = ({ publish: { object }, ...request }: Request): Request => {
  const parentNode = livingFolder(object.setJid, object.containerType, object.parentNode);
  return { ...request, publish: { object: { ...object, parentNode } } };
};

/**
 * Without a matching row nothing happens, so the card of a file still uploading stays.
 */
const settle = async (id: string, change: (request: Request) => Request | undefined) => {
  if (!(await queuedRequests()).some(isOf(id))) return;
  dispatch(UploadActions.delete(id));
  await reviseRequest(isOf(id), change);
};
export const publishAgain = (id: string) => settle(id, toLivingFolder);
export const giveUpPublishing = (id: string) => settle(id, () => undefined);
