/*
 * Notification settings that start empty; no handler for CLEAR_STATE is declared here.
 */
import { slice } from './store/slice';

export const notificationConfig = slice<any>({}, {});
