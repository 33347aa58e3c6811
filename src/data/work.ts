import { registerOpenedFiles } from './files/openedFiles';
import { configureListeners } from './listeners';
import { registerQueueHandlers } from './queueHandlers';
import { registerSideEffects } from './sideEffects';
import { registerUploads } from './transfers/uploadManager';

/** What the rooms do by themselves, from before the first session on. */
export const startWork = () => {
  registerSideEffects();
  registerQueueHandlers();
  registerUploads();
  registerOpenedFiles();
  configureListeners();
};
