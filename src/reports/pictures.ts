import { fromUint8Array } from 'js-base64';
import { hasConnection } from '../data/account/slices';
import { WhiteboardApi } from '../data/drawings/whiteboardApi';
import { getImage } from '../data/files/imageCache';
import type { ObjectRecord } from '../data/files/types';
import type { ReportFile } from '../data/reports/slices';
import { slowWork } from '../data/view/slowWork';
import { ApiEndpoints } from '../net/endpoints';
import { fetchBytes } from '../net/request';
import { buildEndpoint } from '../net/servers';
import { Files } from '../platform/files';
import { state } from '../store/access';

const { OBJECT_PREFIX } = ApiEndpoints;

const bytesOf = async ({ uri, copy, unpublished }: ReportFile) => {
  if (!uri) throw new Error('This picture has no address');
  if (!unpublished) return fetchBytes(buildEndpoint(uri.startsWith(OBJECT_PREFIX) ? uri : OBJECT_PREFIX + uri));
  const address = copy ?? uri;
  return Files.read(address, 0, await Files.size(address));
};

const keptOf = (jid: string) => getImage<{ url?: string }>(jid);

/** A page that is not ours has no session, so it gets each picture as a text. */
export const pictureText = async (file: ReportFile) => {
  const kept = file.jid ? await keptOf(file.jid) : undefined;
  const text = kept && kept.url === file.uri ? kept.imageBase64.split(',')[1] : fromUint8Array(await bytesOf(file));
  return `data:image/jpeg;base64,${text}`;
};

/** Whoever has picked a picture waits for it, and is told as soon as one question has failed. */
const addressOf = async (jid: string) => {
  const known = (await keptOf(jid))?.url ?? state().whiteboards[jid]?.imageUrl;
  const whiteboard = !known && hasConnection(state()) ? await slowWork.follow(() => WhiteboardApi.get(jid)) : undefined;
  const address = known || whiteboard?.imageUrl;
  if (!address) throw new Error('This picture cannot be had');
  return address;
};

/** What has been picked, as a file of the report: a picture of this device, or that of a whiteboard. */
export const fileOf = async (picked: ReportFile | ObjectRecord, uid: string): Promise<ReportFile> => {
  if ('unpublished' in picked && picked.unpublished) return { ...picked, uid };
  const { jid = '', name } = picked;
  return { uid, uri: await addressOf(jid), mime_type: 'image/jpeg', name, jid };
};
