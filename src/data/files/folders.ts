import { uuid } from '../../core/utils';
import { DatabaseModule } from '../../platform/database';
import { Files } from '../../platform/files';
import { createListeners } from '../../platform/subscription';

/** Each account has folders of its own: what one person has opened, or has yet to send, is not the next one's affair. */
export const documents = () => `${Files.documents}/${DatabaseModule.name()}`;

const allCaches = () => `${Files.caches}/${DatabaseModule.name()}`;
const run = uuid();
/** The system may empty this one. Each run of the app has its own. */
export const caches = () => `${allCaches()}/${run}`;
// What waits to be sent lies in these two, all the rest is what somebody has opened.
const waitingIn = (account: string) => [`${account}/uploads`, `${account}/reports`];
export const uploadsFolder = () => waitingIn(documents())[0];
export const reportsFolder = () => waitingIn(documents())[1];

const dropOpened = async (account: string) => {
  const left = (await Files.list(account)).filter(({ path }) => !waitingIn(account).includes(path));
  await Promise.all(left.map(({ path }) => Files.delete(path)));
};

/** Where the camera, the recorder and the system's pickers leave what they give. The web views' caches and others lie beside these. */
const HANDED_OVER = ['Audio', 'Camera', 'DocumentPicker', 'ImagePicker', 'camera', 'downloads'];

const handedOverDropped = createListeners<void>();
export const onHandedOverDropped = handedOverDropped.add;

/** What was recorded or picked and not sent. What is sent lies elsewhere. */
export const dropHandedOver = async () => {
  handedOverDropped.emit();
  await Promise.all(HANDED_OVER.map((name) => Files.delete(`${Files.caches}/${name}`)));
};

/** The open database's copies of pictures and forms. Tells whether it has worked. */
const dropCopies = () => new Promise<boolean>((resolve) => DatabaseModule.clearCache(resolve));

/** Takes away what this account has opened, `after` the last of it has been copied to where it waits to be sent. */
export const forgetOpened = async (after: Promise<unknown>) => {
  const [account, temporary] = [documents(), allCaches()];
  // Later another account's database may be open.
  const dropped = dropCopies();
  await after;
  await dropped;
  await Promise.all([dropOpened(account), dropHandedOver(), Files.delete(temporary)]);
};

/** The folders of all who have signed in on this device. The databases lie beside them. */
export const accountFolders = async () =>
  (await Files.list(Files.documents)).flatMap(({ path, isFile }) => (isFile || /\/(SQLite|\.[^/]*)$/.test(path) ? [] : [path]));

/** The same for everybody, also before anybody has signed in. Tells whether it has worked. */
export const forgetAllOpened = async () => {
  const dropped = dropCopies();
  await Promise.all((await accountFolders()).map(dropOpened));
  return dropped;
};

/** What earlier runs have left there belongs to nothing any more, while somebody may be working on a picture of this one. */
export const cleanCaches = async () => {
  const left = (await Files.list(allCaches())).filter(({ path }) => !path.endsWith(run));
  await Promise.all(left.map(({ path }) => Files.delete(path)));
};
