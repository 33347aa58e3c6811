/*
 * Runs the whole app and puts helpers on globalThis with which files can be sent through it and
 * their progress read from its store. One path goes through the app's own upload queue, where the
 * state shows waiting, progress and publication in turn. The other, sendBare, sends a file with
 * the tus client directly, using the same chunk size and endpoint class, for comparison without
 * the app.
 */
import { Upload } from 'tus-js-client';
import '../../src/features';
import { App } from '../../src/root/App';
import { start } from '../../src/root/start';
import { AppStore } from '../../src/root/store';
import { queueUpload } from '../../src/data/transfers/queueUpload';
import { DirectApi } from '../../src/data/transfers/uploadApi';
import { Type } from '../../src/data/transfers/uploadBundle';
import { ApiEndpoints } from '../../src/net/endpoints';
import { CHUNK_SIZE } from '../../src/net/queue';
import { buildEndpoint } from '../../src/net/servers';
import { pickedAddress } from '../../src/platform/browserFiles';

const { getState } = AppStore;

/** What a test does with a file of its own in the running app. */
const uploads = {
  /** Puts it into the queue, on its way to a group's folder. */
  queue: (file: File, setJid: string) => {
    // Picked out one by one because name, size and type are getters on the prototype of File,
    // which a spread would not copy.
    const { name, size, type } = file;
    const props = { name, setJid, containerType: 'share', uri: null } as const;
    return queueUpload({ file: { name, size, type, uri: pickedAddress(file) }, props, publish: true, type: Type.RESUMABLE });
  },
  isWaiting: () => getState().uploads.tasks.length > 0,
  // The highest progress among all uploads. The leading 0 matters when there are none, since
  // Math.max() without arguments is -Infinity; an upload without progress yet counts as 0.
  progress: () => Math.max(0, ...Object.values(getState().uploads.details).map(({ progress = 0 }) => progress)),
  // An object that is still pending does not count, even if it already has the right name.
  isPublished: (name: string) => [...getState().objects.values()].some((object) => object.name === name && !object.pending),
  // Throws if the store has no such group yet, so the groups have to be loaded before.
  folderOf: (setJid: string) => getState().groups[setJid].rootNodeId,
  /** The same file without the app around it. */
  sendBare: (file: File) =>
    new Promise<void>((resolve, reject) =>
      new Upload(file, {
        endpoint: new DirectApi(buildEndpoint(ApiEndpoints.OBJECT_ENTRYPOINT)).getResumableEndPoint(),
        chunkSize: CHUNK_SIZE,
        uploadDataDuringCreation: true,
        storeFingerprintForResuming: false,
        metadata: { filename: file.name },
        // Has the browser send its cookies even to another origin. The void keeps the assigned
        // true from being returned.
        onBeforeRequest: (request) => void (request.getUnderlyingObject().withCredentials = true),
        onError: reject,
        // Wrapped so that whatever the client passes to the callback does not end up in resolve,
        // which is typed for no value.
        onSuccess: () => resolve(),
      }).start(),
    ),
};

declare global {
  var uploads: typeof import('./uploads').uploads;
}
globalThis.uploads = uploads;
export { uploads };

// Runs when the module is loaded, before App is rendered by whoever imports it.
start();
export default App;
