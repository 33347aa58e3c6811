import { fromUint8Array } from 'js-base64';
import { getCachedWhiteboard } from '../data/files/imageCache';
import type { ObjectRecord } from '../data/files/types';
import type { ReportFile } from '../data/reports/slices';
import { ApiEndpoints } from '../net/endpoints';
import { fetchBytes } from '../net/request';
import { buildEndpoint } from '../net/servers';
import { Files } from '../platform/files';

const { OBJECT_PREFIX } = ApiEndpoints;

const bytesOf = async ({ uri, copy, unpublished }: ReportFile) => {
  if (!uri) throw new Error('This picture has no address');
  if (!unpublished) return fetchBytes(buildEndpoint(uri.startsWith(OBJECT_PREFIX) ? uri : OBJECT_PREFIX + uri));
  const address = copy ?? uri;
  return Files.read(address, 0, await Files.size(address));
};

/** A page that is not ours has no session, so it gets each picture as a text. */
export const pictureText = async (file: ReportFile) => `data:image/jpeg;base64,${fromUint8Array(await bytesOf(file))}`;

/** What has been picked, as a file of the report: a picture of this device, or that of a whiteboard. */
export const fileOf = async (picked: ReportFile | ObjectRecord, uid: string): Promise<ReportFile> => {
  if ('unpublished' in picked && picked.unpublished) return { ...picked, uid };
  const { jid = '', name } = picked;
  const { url } = await getCachedWhiteboard(jid);
  return { uid, uri: url, mime_type: 'image/jpeg', name, jid };
};
