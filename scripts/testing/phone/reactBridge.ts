import type { Engine, Method } from './engine';
import { isOnAndroid, signaturesOf } from './reactSignatures';
import { refusal } from './signatures';

export type Methods = Record<string, Method>;

/** Gives the app React Native's modules: as they are described, with what stands in for them. */
export const installReactModules = (
  { global, run, method, rawMethod }: Engine,
  standIns: Record<string, Methods>,
  fail: (text: string) => Error,
) => {
  const create = (name: string) => {
    const signatures = signaturesOf(name);
    const standIn = standIns[name];
    if (!signatures) {
      if (standIn) throw fail(`The phone has no module ${name}`);
      return null;
    }
    if (!standIn && !isOnAndroid(name)) return null;
    const module = run('({})');
    // React Native is the only one to call its parts in C++, with handles of views that lose their meaning in a copy.
    const isInner = name.endsWith('Cxx');
    for (const [key, signature] of signatures) {
      const check = (parameters: unknown[]) => {
        const reason = isInner ? undefined : refusal(`${name}.${key}`, signature, parameters);
        if (reason) throw fail(reason);
        const call = standIn?.[key];
        if (!call) throw fail(`Nobody stands in for ${name}.${key} yet`);
        return call(...parameters);
      };
      module[key] = isInner ? rawMethod((_, parameters) => check(parameters)) : method((...parameters) => check(parameters));
    }
    return module;
  };
  const modules = new Map<string, unknown>();
  const find = (name: string) => {
    if (!modules.has(name)) modules.set(name, create(name));
    return modules.get(name);
  };
  global.nativeModuleProxy = run('(find) => new Proxy({}, { get: (_, name) => (typeof name === "string" ? find(name) : undefined) })')(
    method(find),
  );
};
