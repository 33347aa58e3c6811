import { CrashReporter } from '../platform/crash';
import { dropHandedOver } from './files/folders';
import { registerOpenedFiles } from './files/openedFiles';
import { configureListeners } from './listeners';
import { registerQueueHandlers } from './queueHandlers';
import { registerSideEffects } from './sideEffects';
import { registerUploads } from './transfers/uploadManager';

/** What the rooms do by themselves, from before the first session on. */
export const startWork = () => {
  // Nothing new has been recorded yet.
  dropHandedOver().catch(CrashReporter.report);
  registerSideEffects();
  registerQueueHandlers();
  registerUploads();
  registerOpenedFiles();
  configureListeners();
};
