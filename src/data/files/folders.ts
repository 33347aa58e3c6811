import { uuid } from '../../core/utils';
import { DatabaseModule } from '../../platform/database';
import { Files } from '../../platform/files';

/** Each account has folders of its own: what one person has opened, or has yet to send, is not the next one's affair. */
export const documents = () => `${Files.documents}/${DatabaseModule.name()}`;

const allCaches = () => `${Files.caches}/${DatabaseModule.name()}`;
const run = uuid();
/** The system may empty this one. Each run of the app has its own. */
export const caches = () => `${allCaches()}/${run}`;
/** What earlier runs have left there belongs to nothing any more, while somebody may be working on a picture of this one. */
export const cleanCaches = async () => {
  const left = (await Files.list(allCaches())).filter(({ path }) => !path.endsWith(run));
  await Promise.all(left.map(({ path }) => Files.delete(path)));
};
