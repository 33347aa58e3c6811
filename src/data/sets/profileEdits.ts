import { LocalDatabase } from '../../net/database';

/** User → what has been edited and not accepted yet. */
export const profileEdits = () => LocalDatabase.getTable('profileUpdate');
