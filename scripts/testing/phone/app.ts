import type { createListeners } from '../../../src/platform/subscription';
import type { Activity } from './activity';
import type { Device } from './device';
import type { Engine } from './engine';
import type { Http } from './http';
import type { Tasks } from './tasks';
import type { View } from './views/tree';

/** One run of the app as the system's side sees it. */
export interface App {
  device: Device;
  engine: Engine;
  http: Http;
  activity: Activity;
  tasks: Tasks;
  /** Notes what makes the test fail: what no phone takes, nobody stands in for, or nobody catches. */
  fail: (text: string) => Error;
  /** What the app writes into the phone's log. */
  log: string[];
  /** The process has ended. */
  ended: ReturnType<typeof createListeners<void>>;
  /** An event for the listeners of React Native. */
  emit: (event: string, payload?: unknown) => void;
  /** An event of one of Expo's modules, or of an object that stands in for one of theirs. */
  emitExpo: (source: string | object, event: string, payload?: unknown) => void;
  /** What the system does when a view of this kind comes onto the screen. */
  appearing: Map<string, (view: View) => void>;
  /** An event of a view that is still there. */
  toView: (tag: number, event: string, payload?: object) => void;
}
