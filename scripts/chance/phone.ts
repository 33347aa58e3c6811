/*
 * Runs the bundled app inside Node as though it were on a phone. A device holds what outlasts the
 * app: storage, databases, cookies, the line and the clock's error. `startApp` calls the compiled
 * bundle with globals of its own that are wired to such a device, so several apps can run side by
 * side in one process. After `kill` the same device can be given to `startApp` again, and the new
 * app finds what the old one had stored.
 */
import { forceCloseDatabase, IDBFactory } from 'fake-indexeddb';
import memoize from 'lodash/memoize';
import { compileFunction } from 'node:vm';
import { createLocalStorage } from '../testing/browserStorage';
import { withCookies, type Cookies } from '../testing/cookies';
import { bundleScript } from '../testing/script';
import { createXMLHttpRequest } from '../testing/xmlHttpRequest';
import { createLine, socketsOn } from './line';

export type App = typeof import('./app');

/** Variables of the app that are its phone's own. */
const OWN = [
  ...['globalThis', 'window', 'self', 'navigator', 'localStorage', 'indexedDB', 'fetch', 'XMLHttpRequest', 'WebSocket', 'Date', 'console'],
  ...['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'],
];

/** Everything that runs on a phone but its screens, ready to be started as often as wanted. */
export const loadApp = memoize(async () => {
  // `globalThis` is a parameter of the compiled function, so this assignment lands on the phone's
  // own world, where `startApp` picks the app up.
  const script = await bundleScript("import * as app from './scripts/chance/app'; globalThis.app = app;", { minify: false });
  return compileFunction(script, OWN, { filename: 'phone.js' });
});

/** What a phone keeps, whether its app runs or not. */
export const createDevice = (name: string, address: string, heard: Parameters<typeof createLine>[0], log: (text: string) => void) => {
  const config = createLocalStorage();
  config.setItem('servers', JSON.stringify({ town: { name: 'Town', address } }));
  config.setItem('server', 'town');
  const device = {
    name,
    config,
    databases: new IDBFactory(),
    cookies: new Map() as Cookies,
    line: createLine((answer) => {
      heard(answer);
      // A body that begins like this is taken for a log-in. A refusal shuts the phone out until a
      // later log-in is accepted. Answers from 500 on are not reported by the line and leave the
      // flag as it is.
      if (answer.said.startsWith('username=')) device.isShutOut = !answer.isAccepted;
    }),
    /** The server does not take the password that the app has tried last. */
    isShutOut: false,
    /** How far its clock is ahead, in milliseconds. */
    ahead: 0,
    log,
  };
  return device;
};
export type Device = ReturnType<typeof createDevice>;

/**
 * Only the present moment is shifted; a date made from a given number stays as it is. `ahead` is
 * read at each call, so a change reaches an app that is already running.
 */
const clockOf = (device: Device) => {
  const now = () => Date.now() + device.ahead;
  return class extends Date {
    constructor(...given: [] | [number]) {
      if (given.length === 0) super(now());
      else super(...given);
    }
    static override now = now;
  };
};

/** Starts the app on a phone. `kill` ends it without a word: nothing reaches it any more, and it reaches nothing. */
export const startApp = (device: Device, run: Awaited<ReturnType<typeof loadApp>>) => {
  const { line, config, databases, cookies, log } = device;
  const timers = new Set<NodeJS.Timeout>();
  const connections = new Set<IDBDatabase>();
  let isRunning = true;

  const note = (...parts: unknown[]) => {
    if (isRunning) log(parts.map((part) => (part instanceof Error ? part.stack : String(part))).join(' '));
  };
  const timer =
    (set: typeof setTimeout | typeof setInterval, repeats: boolean) =>
    (work: (...given: unknown[]) => void, ms?: number, ...given: unknown[]) => {
      if (!isRunning) return undefined;
      const handle = set(() => {
        // A timeout is done once it fires, while an interval stays in the set until it is cleared
        // or the app is killed.
        if (!repeats) timers.delete(handle);
        // An error thrown out of a timer would otherwise end the whole Node process, with all
        // phones in it. The note's opening words are what `play.ts` looks for in the log.
        try {
          work(...given);
        } catch (error) {
          note('Nobody catches', error);
        }
      }, ms);
      timers.add(handle);
      return handle;
    };
  // Serves for intervals too, since Node's `clearTimeout` ends both kinds.
  const clear = (handle?: NodeJS.Timeout) => {
    clearTimeout(handle);
    timers.delete(handle!);
  };
  const never = new Promise<never>(() => {});
  const send = withCookies((request) => line.send(request), cookies);

  const ask = async (...given: Parameters<typeof fetch>) => {
    // When the app has been killed meanwhile, neither an answer nor a failure comes through: the
    // caller waits on a promise that never settles.
    const answer = await send(...given).catch((error) => (isRunning ? Promise.reject(error) : never));
    return isRunning ? answer : never;
  };

  const window = new EventTarget();
  const online = line.returned.add(() => window.dispatchEvent(new Event('online')));
  const own: Record<string, unknown> = {
    navigator: {
      get onLine() {
        return line.isOpen();
      },
      language: 'en',
      permissions: { query: async () => ({ state: 'granted' }) },
    },
    localStorage: { ...config, setItem: (key: string, value: string) => isRunning && config.setItem(key, value) },
    indexedDB: {
      open: (...given: [string, number?]) => {
        const request = databases.open(...given);
        // Remembered so that `kill` can close the connections that the app still holds.
        request.addEventListener('success', () => connections.add(request.result));
        return request;
      },
    },
    fetch: ask,
    XMLHttpRequest: createXMLHttpRequest(ask),
    WebSocket: socketsOn(line),
    Date: clockOf(device),
    console: { ...console, log: note, info: note, warn: note, error: note },
    setTimeout: timer(setTimeout, false),
    setInterval: timer(setInterval, true),
    clearTimeout: clear,
    clearInterval: clear,
    addEventListener: window.addEventListener.bind(window),
    removeEventListener: window.removeEventListener.bind(window),
  };
  const world = Object.create(globalThis, Object.getOwnPropertyDescriptors(own));
  // The world has to refer to itself, or `window.fetch` would lead to Node's own instead of the
  // phone's.
  for (const name of ['globalThis', 'window', 'self']) Object.defineProperty(world, name, { value: world });
  // The values must come in the order of `OWN`, which names the parameters. What stands in `own`
  // alone is reached only through `window` and its like.
  run(...OWN.map((name) => world[name]));

  return {
    ...(world.app as App),
    kill: () => {
      // This comes first, because `line.cut` makes open requests fail, and `ask` must already know
      // that nobody is to hear of it.
      isRunning = false;
      online.remove();
      timers.forEach(clearTimeout);
      connections.forEach((one) => forceCloseDatabase(one as never));
      line.cut();
    },
  };
};
export type RunningApp = ReturnType<typeof startApp>;
