import { ApiEndpoints } from '../../net/endpoints';
import { buildEndpoint } from '../../net/servers';
import { Files } from '../../platform/files';
import { sanitizeFilename } from '../files/fileNames';
import { documents } from '../files/folders';
import type { ObjectRecord } from '../files/types';
import { download } from './download';

type Stored = Pick<ObjectRecord, 'jid' | 'name' | 'uri'>;
type OnProgress = (received: number, total: number) => void;

/** Brings an object's file to this device, to look at it here. It stays, and is there the next time. */
export const downloadObject = <R>(
  { jid, name, uri }: Stored,
  callbacks: { onProgress?: OnProgress; onComplete: (path: string) => R | Promise<R> },
) =>
  download(buildEndpoint(ApiEndpoints.OBJECT_PREFIX + uri), {
    ...callbacks,
    path: `${documents()}/${sanitizeFilename(jid)}/${sanitizeFilename(name)}`,
  });

/** Brings an object's file to this device, and hands it to whatever opens its kind. */
export const openObject = ({ object, progress }: { object: Stored; progress?: OnProgress }) =>
  downloadObject(object, { onProgress: progress, onComplete: Files.open });
