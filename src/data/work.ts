import { CrashReporter } from '../platform/crash';
import { hasOtherPages } from '../platform/pages';
import { dropHandedOver } from './files/folders';
import { registerOpenedFiles } from './files/openedFiles';
import { configureListeners } from './listeners';
import { registerQueueHandlers } from './queueHandlers';
import { registerSideEffects } from './sideEffects';
import { registerUploads } from './transfers/uploadManager';

/** Nothing new has been recorded yet, unless in another page. */
const dropOldRecordings = async () => {
  if (!(await hasOtherPages())) await dropHandedOver();
};

/** What the rooms do by themselves, from before the first session on. */
export const startWork = () => {
  dropOldRecordings().catch(CrashReporter.report);
  registerSideEffects();
  registerQueueHandlers();
  registerUploads();
  registerOpenedFiles();
  configureListeners();
};
