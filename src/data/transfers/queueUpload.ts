import { flashMessage } from '../../core/flashMessage';
import { sameLogin } from '../../core/loginNumber';
import { uuid } from '../../core/utils';
import { i18n } from '../../i18n';
import { ofThisAccount, OfflineRequestType, queueRequest } from '../../net/queue';
import { CrashReporter } from '../../platform/crash';
import { Files } from '../../platform/files';
import { sanitizeFilename } from '../files/fileNames';
import { getFile, getPublishFormat, getType, type LocalFile } from '../files/fileUtils';
import { documents, uploadsFolder } from '../files/folders';
import { ServiceRegistry } from '../services';
import { failureText, flashUploadFailure } from './failure';
import type { UploadBundle, UploadProps } from './uploadBundle';
import { abandon, discard } from './uploadEndings';

/** Has what was recorded again, where it was, when it cannot even be queued. */
export type TakeBack = (uri: string) => void;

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
  takeBack?: TakeBack;
};

/** Files that are being copied there and have no row in the queue yet. Whoever cancels one takes it out. */
export const arriving = new Set<string>();

/** Some cameras and recorders give a path without its scheme. */
const withScheme = <F extends LocalFile>(file: F): F => (/^[a-z]+:/.test(file.uri) ? file : { ...file, uri: `file://${file.uri}` });

/**
 * What is to be sent has to outlive the app's process, and the system's clean-up of its caches. The app's own files are moved: a long film
 * may have left no room for a second one.
 */
const keep = async (folder: string, { uri, name = 'file' }: LocalFile, moves?: boolean) => {
  if (uri.startsWith(`${documents()}/`)) return uri;
  const kept = `${folder}/${sanitizeFilename(name)}`;
  await (moves ? Files.move(uri, kept) : Files.copy(uri, kept));
  return kept;
};

/** Of what nobody takes back there is an original, or it can be made anew. */
const giveBack = async (uri: string, folder: string, kept?: string, takeBack?: TakeBack) => {
  if (takeBack && kept && !(await Files.exists(uri))) await Files.move(kept, uri);
  await Files.delete(folder);
  if (takeBack && (await Files.exists(uri))) takeBack(uri);
};

const copyAndQueue = async (request: UploadRequest): Promise<void> => {
  const { id = uuid(), publish = false, attach = false, message, type: uploadType, props, takeBack } = request;
  const [isOurs, current] = [ofThisAccount(), sameLogin()];
  const picked = withScheme(request.file);
  const folder = `${uploadsFolder()}/${id}`;
  let uri: string | undefined;
  arriving.add(id);
  try {
    const [type, format, sent] = [await getType(picked), await getPublishFormat(picked), await getFile(picked)];
    // Of an archive only a piece is sent.
    uri = await keep(folder, sent, props.isTempFile && sent.uri === picked.uri);
    const bundle: UploadBundle = {
      id,
      file: { name: sent.name ?? '', uri, size: await Files.size(uri), type: sent.type ?? '' },
      copies: [...(uri === sent.uri ? [] : [uri]), ...(props.isTempFile ? [picked.uri] : [])],
      publish,
      attach,
      uploadType,
      props: { ...props, name: picked.name, type, format, message: attach ? message : undefined },
    };
    if (!isOurs()) throw new Error('Somebody else has signed in');
    if (arriving.has(id)) {
      await queueRequest({ type: OfflineRequestType.UPLOAD, ...bundle });
      // Somebody has changed their mind while it was being written down.
      if (!arriving.has(id)) await ServiceRegistry.Upload.cancel(id);
    } else await discard(bundle);
  } catch (error) {
    // What a file was called is not the next person's affair.
    if (isOurs()) flashUploadFailure(picked.name, failureText(error));
    else flashMessage(i18n.t('common:err:fileUploadFailed'));
    await giveBack(picked.uri, folder, uri, takeBack).catch(CrashReporter.report);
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
