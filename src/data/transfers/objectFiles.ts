import { uuid } from '../../core/utils';
import { ApiEndpoints } from '../../net/endpoints';
import { buildEndpoint } from '../../net/servers';
import { Files } from '../../platform/files';
import { sanitizeFilename } from '../files/fileNames';
import { documents } from '../files/folders';
import type { ObjectRecord } from '../files/types';
import { ServiceRegistry } from '../services';
import { AbortableError, download } from './download';

type Stored = Pick<ObjectRecord, 'jid' | 'name' | 'uri'>;
type OnProgress = (received: number, total: number) => void;

/** Brings an object's file to this device, to look at it here. It stays, and is there the next time. */
export const downloadObject = <R>(
  { jid, name, uri }: Stored,
  callbacks: { onProgress?: OnProgress; onComplete: (path: string) => R | Promise<R> },
) => {
  const path = `${documents()}/${sanitizeFilename(jid)}/${sanitizeFilename(name)}`;
  const transfer = download(buildEndpoint(ApiEndpoints.OBJECT_PREFIX + uri), { ...callbacks, path });
  // The log-out ends it: the next person must not see the file.
  const id = uuid();
  const forget = () => ServiceRegistry.Download.remove(id);
  ServiceRegistry.Download.add(id, transfer);
  transfer.then(forget, forget);
  return transfer;
};

/** Brings an object's file to this device, and hands it to whatever opens its kind. */
export const openObject = async ({ object, progress }: { object: Stored & { type?: string }; progress?: OnProgress }) => {
  try {
    await downloadObject(object, { onProgress: progress, onComplete: (path) => Files.open(path, object) });
  } catch (error) {
    if (!(error instanceof AbortableError)) throw error;
  }
};
