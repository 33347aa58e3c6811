import { types } from 'node:util';
import vm from 'node:vm';

/** A value of the app's world. That has an `Object`, an `Error` and so on of its own, so TypeScript can tell nothing about it. */
export type Foreign = any;
export type Method = (...parameters: any[]) => unknown;

/** Node's engine has more than the phone's. React Native and Expo bring some of the rest themselves. */
const GLOBALS = [
  ...['Object', 'Function', 'Array', 'Number', 'Boolean', 'String', 'Symbol', 'BigInt', 'Date', 'RegExp', 'Math', 'JSON', 'Intl'],
  ...['Promise', 'Proxy', 'Reflect', 'Map', 'Set', 'WeakMap', 'WeakSet', 'WeakRef', 'ArrayBuffer', 'DataView'],
  ...['Int8Array', 'Uint8Array', 'Uint8ClampedArray', 'Int16Array', 'Uint16Array', 'Int32Array', 'Uint32Array'],
  ...['Float32Array', 'Float64Array', 'BigInt64Array', 'BigUint64Array'],
  ...['Error', 'AggregateError', 'EvalError', 'RangeError', 'ReferenceError', 'SyntaxError', 'TypeError', 'URIError'],
  ...['parseFloat', 'parseInt', 'isFinite', 'isNaN', 'Infinity', 'NaN', 'undefined', 'globalThis', 'eval'],
  ...['decodeURI', 'decodeURIComponent', 'encodeURI', 'encodeURIComponent', 'escape', 'unescape'],
];
const INTL = ['Collator', 'DateTimeFormat', 'NumberFormat', 'getCanonicalLocales'];

const START = `
  for (const name of Object.getOwnPropertyNames(globalThis)) if (!${JSON.stringify(GLOBALS)}.includes(name)) delete globalThis[name];
  for (const name of Object.getOwnPropertyNames(Intl)) if (!${JSON.stringify(INTL)}.includes(name)) delete Intl[name];
  globalThis.HermesInternal = { hasPromise: () => true, getRuntimeProperties: () => ({}) };
  ({
    has: (value) => value instanceof Object,
    object: () => ({}),
    array: () => [],
    promise: (work) => new Promise(work),
    bytes: (size) => new Uint8Array(size),
    error: (message, code) => Object.assign(new Error(message), code === undefined ? {} : { code }),
    method: (call) => function (...parameters) { return call(this, parameters); },
    instance: (Class) => Object.create(Class.prototype),
  })
`;

/** The world that the app runs in. What crosses its border is copied, as on a phone: the app never sees an object of Node's. */
export const createEngine = () => {
  const global: Foreign = vm.createContext({});
  const run = (source: string | vm.Script): Foreign => (typeof source === 'string' ? new vm.Script(source) : source).runInContext(global);
  const world = run(START);
  let isOver = false;

  // Some objects of the app have one of the system's behind them, which does what they are asked for.
  const backs = new WeakMap<object, object>();
  const fronts = new WeakMap<object, Foreign>();
  const classes = new Map<unknown, Foreign>();
  const tie = (front: Foreign, back: object) => {
    backs.set(front, back);
    fronts.set(back, front);
    return front;
  };

  /** Lets the app work. What it doesn't catch goes where React Native takes it. */
  const enter = (work: () => void) => {
    if (isOver) return;
    try {
      work();
    } catch (error) {
      if (!global.ErrorUtils) throw error;
      global.ErrorUtils.reportFatalError(error);
    }
  };

  const toApp = (value: Foreign): Foreign => {
    if (typeof value === 'function') return value instanceof Function ? method(value) : value;
    if (value === null || typeof value !== 'object' || world.has(value)) return value;
    if (classes.has(value.constructor)) return fronts.get(value) ?? tie(world.instance(classes.get(value.constructor)), value);
    if (types.isNativeError(value)) return world.error(value.message, (value as { code?: string }).code);
    if (types.isPromise(value)) {
      // Each answer has to wait for its turn, and meanwhile more can happen outside.
      const inTurn = (go: Method) => (result: unknown) => void setImmediate(enter, () => void go(toApp(result)));
      return world.promise((resolve: Method, reject: Method) => value.then(inTurn(resolve), inTurn(reject)));
    }
    if (types.isAnyArrayBuffer(value)) return toApp(new Uint8Array(value)).buffer;
    if (types.isUint8Array(value)) {
      const bytes = world.bytes(value.length);
      bytes.set(value);
      return bytes;
    }
    if (Array.isArray(value)) return value.reduce((array, item) => (array.push(toApp(item)), array), world.array());
    return Object.entries(value).reduce((object, [key, item]) => ((object[key] = toApp(item)), object), world.object());
  };

  const fromApp = (value: Foreign): Foreign => {
    if (typeof value === 'function') return (...parameters: unknown[]) => enter(() => value(...parameters.map(toApp)));
    if (value === null || typeof value !== 'object') return value;
    if (backs.has(value)) return backs.get(value);
    // Bytes keep their memory, since some functions fill them.
    if (ArrayBuffer.isView(value)) return new Uint8Array(value.buffer, value.byteOffset, value.byteLength);
    if (types.isAnyArrayBuffer(value)) return new Uint8Array(value);
    if (Array.isArray(value)) return Array.from(value, fromApp);
    return Object.fromEntries(Object.entries(value).map(([key, item]) => [key, fromApp(item)]));
  };

  /** A function that the app can call, with its objects as they are. What it throws arrives as an error of the app's world. */
  const rawMethod = (call: (self: Foreign, parameters: Foreign[]) => unknown): Foreign =>
    world.method((self: Foreign, parameters: Foreign[]) => {
      try {
        return toApp(call(self, parameters));
      } catch (error) {
        throw toApp(error);
      }
    });
  const method = (call: Method) => rawMethod((_, parameters) => call(...parameters.map(fromApp)));

  return {
    global,
    run,
    enter,
    toApp,
    fromApp,
    method,
    rawMethod,
    tie,
    untie: (front: Foreign) => void backs.delete(front),
    backOf: (front: Foreign): Foreign => backs.get(front),
    frontOf: (back: object): Foreign => fronts.get(back),
    /** Objects of the second class reach the app as objects of the first. */
    pair: (appClass: Foreign, ownClass: unknown) => void classes.set(ownClass, appClass),
    end: () => void (isOver = true),
  };
};
export type Engine = ReturnType<typeof createEngine>;
