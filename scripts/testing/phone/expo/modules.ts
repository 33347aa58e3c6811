import type { App } from '../app';
import type { StandIn } from '../expoBridge';
import { background } from './background';
import { camera } from './camera';
import { database } from './database';
import { facts } from './facts';
import { fetching } from './fetch';
import { files } from './files';
import { location } from './location';
import { looks } from './looks';
import { notifications } from './notifications';
import { otherApps } from './otherApps';
import { pictures } from './pictures';
import { sound } from './sound';

/** Expo's modules, each after its source. */
export const expoModules = (app: App): Record<string, StandIn> => ({
  ...facts(app),
  ...files(app),
  ...fetching(app),
  ...database(app),
  ...location(app),
  ...notifications(app),
  ...background(app),
  ...looks(app),
  ...camera(app),
  ...pictures(app),
  ...sound(app),
  ...otherApps(app),
});
