/*
 * Joins the modules of its neighbours into one table by name, in which a later entry would replace
 * an earlier one of the same name.
 */
import type { App } from '../app';
import type { Methods } from '../reactBridge';
import { bluetooth } from './bluetooth';
import { createBlobs } from './blobs';
import { dialogs } from './dialogs';
import { media } from './media';
import { network } from './network';
import { permissions } from './permissions';
import { pictures } from './pictures';
import { sockets } from './sockets';
import { system } from './system';

/** React Native's modules, each after its source. */
export const reactModules = (app: App): Record<string, Methods> => {
  // One store for both sides: the network files a reply here, and the blob modules read it by its
  // id.
  const blobs = createBlobs();
  return {
    ...system(app),
    ...dialogs(app),
    ...permissions(app),
    ...blobs.modules,
    ...network(app, blobs),
    ...sockets(app),
    ...pictures(app),
    ...media(app),
    ...bluetooth(app),
  };
};
