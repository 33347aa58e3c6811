import { flashMessage } from '../../core/flashMessage';
import { sameLogin } from '../../core/loginNumber';
import { uuid } from '../../core/utils';
import { i18n } from '../../i18n';
import { ofThisAccount, OfflineRequestType, queueRequest } from '../../net/queue';
import { Files } from '../../platform/files';
import { sanitizeFilename } from '../files/fileNames';
import { getFile, getPublishFormat, getType, type LocalFile } from '../files/fileUtils';
import { documents, uploadsFolder } from '../files/folders';
import { ServiceRegistry } from '../services';
import { failureText, flashUploadFailure } from './failure';
import type { UploadBundle, UploadProps } from './uploadBundle';
import { abandon, discard } from './uploadEndings';

type UploadRequest = {
  /** The object that stands in a folder for the file has the same one. */
  id?: string;
  file: LocalFile & { name: string };
  /** Into the folder that the properties name. */
  publish?: boolean;
  /** With a message. */
  attach?: boolean;
  message?: UploadProps['message'];
  type?: number;
  props: UploadProps;
};

/** Files that are being copied there and have no row in the queue yet. Whoever cancels one takes it out. */
export const arriving = new Set<string>();

/** Some cameras and recorders give a path without its scheme. */
const withScheme = <F extends LocalFile>(file: F): F => (/^[a-z]+:/.test(file.uri) ? file : { ...file, uri: `file://${file.uri}` });

/** What is to be sent has to outlive the app's process, and the system's clean-up of its caches. */
const keep = async (id: string, { uri, name = id }: LocalFile) => {
  if (uri.startsWith(`${documents()}/`)) return uri;
  const copy = `${uploadsFolder()}/${id}/${sanitizeFilename(name)}`;
  await Files.copy(uri, copy);
  return copy;
};

const copyAndQueue = async (request: UploadRequest): Promise<void> => {
  const { id = uuid(), publish = false, attach = false, message, type: uploadType, props } = request;
  const [isOurs, current] = [ofThisAccount(), sameLogin()];
  const picked = withScheme(request.file);
  arriving.add(id);
  try {
    const [type, format, sent] = [await getType(picked), await getPublishFormat(picked), await getFile(picked)];
    const uri = await keep(id, sent);
    const bundle: UploadBundle = {
      id,
      file: { name: sent.name ?? '', uri, size: await Files.size(uri), type: sent.type ?? '' },
      copies: [...(uri === sent.uri ? [] : [uri]), ...(props.isTempFile ? [picked.uri] : [])],
      publish,
      attach,
      uploadType,
      props: { ...props, name: picked.name, type, format, message: attach ? message : undefined },
    };
    if (!isOurs()) {
      flashMessage(i18n.t('common:err:fileUploadFailed'));
      await Files.delete(uri);
    } else if (arriving.has(id)) {
      await queueRequest({ type: OfflineRequestType.UPLOAD, ...bundle });
      // Somebody has changed their mind while it was being written down.
      if (!arriving.has(id)) await ServiceRegistry.Upload.cancel(id);
    } else await discard(bundle);
  } catch (error) {
    // What a file was called is not the next person's affair.
    if (isOurs()) flashUploadFailure(picked.name, failureText(error));
    else flashMessage(i18n.t('common:err:fileUploadFailed'));
    if (current()) await abandon({ id, props: { ...props, message } });
  } finally {
    arriving.delete(id);
  }
};

const copying = new Set<Promise<void>>();

/** Completes when every picked file has its row. After that another account may open its database. */
export const allQueued = () => Promise.all(copying);

/**
 * Puts a file into the queue that brings it to the server. It never fails: whoever has picked the file has gone on, and is told here
 * when it cannot be sent.
 */
export const queueUpload = (request: UploadRequest): Promise<void> => {
  const work = copyAndQueue(request).finally(() => copying.delete(work));
  copying.add(work);
  return work;
};
