import { sameLogin } from '../../core/loginNumber';
import { CrashReporter } from '../../platform/crash';
import { Files } from '../../platform/files';
import { hasOtherPages } from '../../platform/pages';
import { state } from '../../store/access';
import { locked } from '../../net/database';
import { OfflineRequestType, queuedRequests, registerHandler, reviseRequest, type Handler } from '../../net/queue';
import { RequestError } from '../../net/request';
import { cleanCaches, uploadsFolder } from '../files/folders';
import { ServiceRegistry } from '../services';
import { LegacyUpload } from './legacyUpload';
import { ProxyUpload } from './proxyUpload';
import { pendingChatSubmits } from './pendingChatSubmits';
import { arriving } from './queueUpload';
import { ResumableUpload } from './resumableUpload';
import { ProxyApi, type UploadApi } from './uploadApi';
import { Type, type UploadBundle } from './uploadBundle';
import { discard, toChat, toFolder } from './uploadEndings';
import { registerUploadManager, type UploadManager } from './uploadService';
import { fileUploads, type UploadTask } from './uploadTask';

const createUploadTask = (bundle: UploadBundle, api: UploadApi): UploadTask => {
  const publish = bundle.props.message?.to ? toChat : bundle.publish ? toFolder : undefined;
  const Transport = bundle.uploadType !== Type.RESUMABLE ? LegacyUpload : api instanceof ProxyApi ? ProxyUpload : ResumableUpload;
  return new Transport(bundle, api, publish);
};

/**
 * Tells which files belong to a message that is still being written in another page of this browser. They wait until that one has the
 * session again: sent from here, the message would never find them.
 */
const findForeign = async () => {
  if (!(await hasOtherPages())) return () => false;
  const submits = await pendingChatSubmits.all();
  return ({ id, props: { message } }: UploadBundle) =>
    !!message && !(id in submits) && !state().pendingAttachments[message.to]?.some(({ uploadId }) => uploadId === id);
};

const createManager = (firstApi: UploadApi): UploadManager => {
  let api = firstApi;
  const uploads = new Map<string, UploadTask>();
  let isRestored = false;

  const schedule = (bundle: UploadBundle) => {
    const known = uploads.get(bundle.id);
    if (known) return known.onResume();
    const task = createUploadTask(bundle, api);
    uploads.set(bundle.id, task);
    void task.run().then(() => {
      if (uploads.get(bundle.id) === task) uploads.delete(bundle.id);
    });
  };

  /** What the app was sending when it ended goes on. Files that belong to nothing any more are deleted. */
  const restore = async () => {
    const current = sameLogin();
    const folders = await Files.list(uploadsFolder());
    // Their rows are not written yet. Whatever is no longer among them by now stands in the queue.
    const copying = [...arriving];
    // One that is just leaving the queue is waited for: it stands in both places, and nobody would begin it.
    const queued = await locked(queuedRequests);
    const ofType = (wanted: string) => queued.filter(({ type }) => type === wanted).map(({ request }) => request);
    const waiting = ofType(OfflineRequestType.UPLOAD).map(({ id }) => id);
    const stored = new Set(ofType(OfflineRequestType.PUBLISH).map(({ publish }) => publish.object.placeholder));
    const bundles: Record<string, UploadBundle> = await fileUploads().getDict();
    const isForeign = await findForeign();
    if (!current()) return;
    for (const bundle of Object.values(bundles)) {
      // The app has ended between the two writes.
      if (stored.has(bundle.id)) await fileUploads().delete(bundle.id);
      // One that is still in the queue too begins from there, or it would begin once more when its turn comes.
      else if (!uploads.has(bundle.id) && !waiting.includes(bundle.id) && !isForeign(bundle)) schedule(bundle);
    }
    // Another page may still need what nothing here does.
    if (await hasOtherPages()) return;
    const needed = new Set([...copying, ...waiting, ...uploads.keys()].map((id) => `${uploadsFolder()}/${id}`));
    const left = folders.filter(({ path }) => !needed.has(path));
    await Promise.all([cleanCaches(), ...left.map(({ path }) => Files.delete(path))]);
  };

  const resume = async (task: UploadTask) => {
    await task.onSync();
    if (!task.isPaused) task.onResume();
  };

  const cancel = async (id: string) => {
    const task = uploads.get(id);
    if (task || arriving.delete(id)) return task?.onCancel();
    // Without a connection it has not left the queue.
    let waiting: UploadBundle | undefined;
    await reviseRequest(
      ({ type, request }) => type === OfflineRequestType.UPLOAD && request.id === id,
      (bundle) => void (waiting = bundle),
    );
    if (waiting) await discard(waiting);
  };

  return {
    setApi: (next) => {
      api = next;
    },
    schedule,
    start: () => {
      // An upload whose proxy does not answer stays as it is.
      uploads.forEach((task) => void resume(task).catch(CrashReporter.report));
      if (isRestored) return;
      isRestored = true;
      restore().catch((error) => {
        isRestored = false;
        CrashReporter.report(error);
      });
    },
    terminate: () => {
      isRestored = false;
      uploads.forEach((task) => task.terminate());
      uploads.clear();
    },
    remoteUpdate: (id, report) => uploads.get(id)?.onRemoteUpdate(report),
    cancel,
    pause: (id) => uploads.get(id)?.onPause(),
    resume: (id) => uploads.get(id)?.onResume(),
  };
};

/** From the queue an upload goes to the manager, which sees to it from then on. */
const handler: Handler<UploadBundle> = {
  process: async ({ wasTried, ...bundle }) => {
    const current = sameLogin();
    // Until this is written, the row in the queue is all that a restart would find.
    await fileUploads().set(bundle.id, bundle);
    const isForeign = await findForeign();
    if (!current()) throw new RequestError('The next log-in sends it');
    if (!isForeign(bundle)) ServiceRegistry.Upload.schedule(bundle);
  },
};

export const registerUploads = () => {
  registerUploadManager(createManager);
  registerHandler(OfflineRequestType.UPLOAD, handler);
};
