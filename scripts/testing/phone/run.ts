/*
 * Starts the app's bundle in a new engine, joined to an activity, timers, tasks, http, a renderer
 * and the native modules. All globals are installed before the bundle runs, because it looks for
 * them as it starts. What the system tells the app waits for setImmediate and goes in through
 * enter, so it does not cut into running script. Faults gather in a list for the test.
 */
import memoize from 'lodash/memoize';
import { join } from 'node:path';
import vm from 'node:vm';
import { createListeners } from '../../../src/platform/subscription';
import { createActivity } from './activity';
import type { App } from './app';
import type { Device } from './device';
import { createEngine, type Foreign, type Method } from './engine';
import { expoModules } from './expo/modules';
import { installExpo } from './expoBridge';
import { createHttp } from './http';
import { reactModules } from './react/modules';
import { installReactModules } from './reactBridge';
import { filesBelow, read } from './sources';
import { createTasks } from './tasks';
import { createTimers } from './timers';
import { createRenderer } from './views/fabric';
import type { LayoutEngine } from './views/layout';

const FOLDER = join(__dirname, '../../../dist/android/_expo/static/js/android');

/**
 * Compiled once and shared by the runs; each run executes it in its own engine.
 */
const bundle = memoize(() => {
  const [name] = filesBelow(FOLDER, /\.js$/);
  if (!name) throw new Error('The phone\'s bundle is not there: "npm run build" makes it');
  return new vm.Script(read(name), { filename: 'index.android.bundle' });
});

/** One run of the app, from the start of its process to its end. */
export const runApp = (device: Device, layoutEngine: LayoutEngine, reload: () => void) => {
  const engine = createEngine();
  const { global, run, enter, toApp, method, rawMethod } = engine;
  const log: string[] = [];
  const faults: string[] = [];
  // Notes the fault at once but leaves the throwing to the caller, since some only want it noted.
  const fail = (text: string) => {
    faults.push(text);
    return new Error(text);
  };

  const offered = new Map<string, Foreign>();
  /** Calls what the script offers to the system, once it has done what it is at. */
  const call = (module: string, name: string, ...parameters: unknown[]) =>
    void setImmediate(enter, () => {
      const found = offered.get(module);
      // The script registers a function that makes the object. The first call runs it and files
      // the object in its place, so later calls reach the same one.
      const object = typeof found === 'function' ? found() : found;
      offered.set(module, object);
      object[name](...parameters.map(toApp));
    });

  const activity = createActivity();
  // The condition names tasks, which is declared on the next line, so createTimers must not ask it
  // before it returns.
  const timers = createTimers(() => activity.isSeen() || tasks.areRunning(), enter);
  const tasks = createTasks((id, name) => call('AppRegistry', 'startHeadlessTask', id, name, {}), timers.follow);
  activity.changes.add(timers.follow);

  const ended = createListeners<void>();
  const http = createHttp(device);
  const end = () => {
    engine.end();
    timers.clear();
    http.end();
    // Told last; the modules use it to clear their own timers and to stop watching the device.
    ended.emit();
  };

  const app: App = {
    device,
    engine,
    activity,
    tasks,
    http,
    ended,
    log,
    fail,
    emit: (event, payload) => call('RCTDeviceEventEmitter', 'emit', event, payload),
    emitExpo: (source, event, payload) =>
      void setImmediate(enter, () => {
        const emitter = typeof source === 'string' ? global.expo.modules[source] : engine.frontOf(source);
        emitter?.emit(event, toApp(payload));
      }),
    appearing: new Map(),
    // The renderer is made from app just below, so it can be named here only because the function
    // runs later.
    toView: (tag, event, payload) => void setImmediate(() => renderer.sendTo(tag, event, payload)),
  };
  const renderer = createRenderer(app, layoutEngine);

  const functions: Record<string, Method> = {
    ...timers.functions,
    RN$registerCallableModule: (name, create) => void offered.set(name, create),
    nativePerformanceNow: () => performance.now(),
    nativeLoggingHook: (text) => void log.push(text),
    atob,
    btoa,
  };
  for (const [name, work] of Object.entries(functions)) global[name] = rawMethod((_, given) => work(...given));
  global.TextEncoder = run('(encode) => class TextEncoder { encode(text = "") { return encode(String(text)); } }')(
    method((text: string) => new Uint8Array(Buffer.from(text))),
  );
  global.RN$Bridgeless = true;
  // The renderer's modules come last and replace others of the same name.
  installReactModules(engine, { ...reactModules(app), ...renderer.modules }, fail);
  installExpo(engine, expoModules(app), fail, () => {
    // This run is over before the next is asked for, so its timers are cleared by then.
    end();
    reload();
  });

  // The app goes on after what nobody catches, but a test has to know.
  let errorUtils: Foreign;
  // Notes the error, then hands it on with the same arguments, which leaves the app's own handling
  // as it was.
  const watched =
    (report: Method) =>
    (error: Foreign, ...rest: unknown[]) => {
      fail(`Nobody catches ${error?.stack ?? error}`);
      return report(error, ...rest);
    };
  // The functions to watch exist only once the script assigns ErrorUtils, so they are wrapped at
  // that moment.
  Object.defineProperty(global, 'ErrorUtils', {
    get: () => errorUtils,
    set(utils) {
      errorUtils = utils;
      for (const name of ['reportError', 'reportFatalError']) utils[name] = watched(utils[name]);
    },
  });

  run(bundle());
  return { ...app, renderer, faults, call, end };
};
export type RunningApp = ReturnType<typeof runApp>;
