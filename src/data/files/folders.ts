import { uuid } from '../../core/utils';
import { DatabaseModule } from '../../platform/database';
import { Files } from '../../platform/files';

/** Each account has folders of its own: what one person has opened, or has yet to send, is not the next one's affair. */
export const documents = () => `${Files.documents}/${DatabaseModule.name()}`;

const allCaches = () => `${Files.caches}/${DatabaseModule.name()}`;
const run = uuid();
/** The system may empty this one. Each run of the app has its own. */
export const caches = () => `${allCaches()}/${run}`;
/** What waits to be sent lies in these, the rest is what somebody has opened. */
export const uploadsFolder = () => `${documents()}/uploads`;
export const reportsFolder = () => `${documents()}/reports`;

/** Takes away what this account has opened, `after` the last of it has been copied to where it waits to be sent. */
export const forgetOpened = async (after: Promise<unknown>) => {
  const [folder, opened, waiting] = [documents(), allCaches(), [uploadsFolder(), reportsFolder()]];
  await after;
  const left = (await Files.list(folder)).filter(({ path }) => !waiting.includes(path));
  await Promise.all([opened, ...left.map(({ path }) => path)].map(Files.delete));
};

/** What earlier runs have left there belongs to nothing any more, while somebody may be working on a picture of this one. */
export const cleanCaches = async () => {
  const left = (await Files.list(allCaches())).filter(({ path }) => !path.endsWith(run));
  await Promise.all(left.map(({ path }) => Files.delete(path)));
};
