/*
 * Opens windows of other apps and turns what is chosen there into results for the app. Each
 * request goes to activity.goTo, and the pickers look up the address it returns in device.shared.
 * createQuestion gives each kind of window its own lock, so an open document picker does not hold
 * up the choice of a photo.
 */
import { copyFileSync, mkdirSync } from 'node:fs';
import { extname } from 'node:path';
import { randomUUID } from 'node:crypto';
import type { Activity } from '../activity';
import type { App } from '../app';
import type { StandIn } from '../expoBridge';

interface Intent {
  data?: string;
  type?: string;
  flags?: number;
  extra?: Record<string, unknown>;
}

/** FLAG_ACTIVITY_NEW_TASK */
const OWN_TASK = 0x10000000;

/** Waits for what somebody chooses elsewhere, one question at a time. It goes on waiting when the app's screen has gone meanwhile. */
const createQuestion = (activity: Activity, busy: string) => {
  let isWaiting = false;
  return async (action: string, intent: Intent = {}) => {
    // Both checks come before the flag is set, so a refused question does not block the next one.
    // The flag is set before the await, which is why a call made meanwhile is refused.
    if (isWaiting) throw new Error(busy);
    if (!activity.exists()) throw new Error('The current activity is no longer available');
    isWaiting = true;
    const result = await activity.goTo({ action, ...intent });
    isWaiting = false;
    return result;
  };
};

/** Windows of other apps. The test is the one who uses them. */
export const otherApps = ({ activity, device }: App): Record<string, StandIn> => {
  const startActivity = createQuestion(
    activity,
    'IntentLauncher activity is already started. You need to wait for its result before starting another activity.',
  );
  const pickDocument = createQuestion(activity, 'Different document picking in progress. Await other document picking first.');
  const pickPhoto = createQuestion(activity, 'Different picking in progress');
  const nothing = { canceled: true, assets: null };

  return {
    ExpoIntentLauncher: {
      // The & tests a single bit, so other flags may be set beside it: 0x10000001 still means a
      // task of its own. Such a window goes past the lock, so it neither waits for an open
      // question nor blocks one.
      startActivity: async (action: string, intent: Intent) => {
        // A window with a task of its own gives its result at once.
        if ((intent.flags ?? 0) & OWN_TASK) void activity.goTo({ action, ...intent });
        const data = (intent.flags ?? 0) & OWN_TASK ? undefined : await startActivity(action, intent);
        // Android's RESULT_OK is -1 and RESULT_CANCELED is 0. A window that returns no data counts
        // as canceled, and so does one with its own task.
        return data ? { resultCode: -1, data } : { resultCode: 0 };
      },
    },
    ExpoDocumentPicker: {
      getDocumentAsync: async ({ copyToCacheDirectory }: { copyToCacheDirectory: boolean }) => {
        const uri = (await pickDocument('android.intent.action.OPEN_DOCUMENT')) as string | undefined;
        const document = device.shared.get(uri ?? '');
        // A choice that device.shared does not know is treated like no choice at all.
        if (!document) return nothing;
        if (copyToCacheDirectory) throw new Error('Nobody stands in for copies of documents yet');
        return { canceled: false, assets: [{ uri, name: document.name, mimeType: document.type, size: document.size }] };
      },
    },
    ExponentImagePicker: {
      // The flag legacy changes only the action that is passed on; the result is handled the same
      // way.
      launchImageLibraryAsync: async ({ legacy }: { legacy: boolean }) => {
        const action = legacy ? 'android.intent.action.GET_CONTENT' : 'android.provider.action.PICK_IMAGES';
        const document = device.shared.get(((await pickPhoto(action)) as string) ?? '');
        if (!document) return nothing;
        // device.caches must end in a slash: the URL here and the text below agree on the folder
        // only then. The photo is copied there under a random name with its old extension, so the
        // app gets a file of its own, and the document's name is returned separately.
        mkdirSync(new URL('ImagePicker', device.caches), { recursive: true });
        const uri = `${device.caches}ImagePicker/${randomUUID()}${extname(document.name)}`;
        copyFileSync(document.path, new URL(uri));
        return { canceled: false, assets: [{ uri, fileName: document.name, mimeType: document.type, fileSize: document.size }] };
      },
    },
  };
};
