import { DatabaseModule } from '../../platform/database';
import { Files } from '../../platform/files';

/** Each account has folders of its own: what one person has opened, or has yet to send, is not the next one's affair. */
export const documents = () => `${Files.documents}/${DatabaseModule.name()}`;
/** The system may empty this one. */
export const caches = () => `${Files.caches}/${DatabaseModule.name()}`;
