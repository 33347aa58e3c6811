import { transformSync } from 'esbuild';
import memoize from 'lodash/memoize';
import type { Engine, Foreign } from './engine';
import { expoDefinitions, type Definition, type ViewDefinition } from './expoDefinitions';
import { refusal } from './signatures';
import { packageFolder, read } from './sources';

/** The functions, values and classes of a module, by the names that it has on the phone. */
export type StandIn = Record<string, any>;

/** Expo's classes for modules and objects: on the phone they are written in C++, and do the same. */
const coreScript = memoize(() => {
  const source = read(`${packageFolder('expo-modules-core')}/src/polyfill/CoreModule.ts`);
  const { code } = transformSync(source, { loader: 'ts', format: 'cjs' });
  // The exports are read from `module` after the code has run, since CommonJS code may replace
  // `module.exports` as a whole. The line break keeps a comment at the end of the code from
  // swallowing the closing brackets.
  return `((module) => { ((module, exports) => {${code}\n})(module, module.exports); return module.exports; })({ exports: {} })`;
});

/**
 * Kept as text so that the class is made inside the engine. `create` comes after `super()`,
 * because there is no `this` before it.
 */
const CLASS = `(Base, create) => class extends Base { constructor(...parameters) { super(); create(this, parameters); } }`;

/** Gives the app `globalThis.expo`, whose modules have exactly what they have on the phone. */
export const installExpo = (engine: Engine, standIns: Record<string, StandIn>, fail: (text: string) => Error, reload: () => void) => {
  const { run, method, rawMethod, fromApp } = engine;
  const core = run(coreScript());
  const definitions = expoDefinitions();
  for (const name of Object.keys(standIns)) if (!definitions.has(name)) throw fail(`The phone has no module ${name}`);

  /** Whatever is asked for has to be there. */
  const demand = (standIn: StandIn | undefined, path: string, name: string) => {
    // `in` also accepts inherited methods, and values that are there but undefined.
    if (!standIn || !(name in standIn)) throw fail(`Nobody stands in for ${path}.${name} yet`);
    return standIn[name];
  };

  const fill = (target: Foreign, { functions, values }: Definition, path: string, standInOf: (self: Foreign) => StandIn | undefined) => {
    for (const name of values)
      Object.defineProperty(target, name, {
        configurable: true,
        enumerable: true,
        get: rawMethod((self) => demand(standInOf(self), path, name)),
        set: rawMethod((self, [value]) => void (standInOf(self)![name] = fromApp(value))),
      });
    for (const [name, signature] of functions) {
      target[name] = rawMethod((self, given) => {
        const work = () => {
          const parameters = given.map(fromApp);
          const reason = refusal(`${path}.${name}`, signature, parameters);
          if (reason) throw fail(reason);
          const standIn = standInOf(self);
          return demand(standIn, path, name).apply(standIn, parameters);
        };
        // Inside the promise a refusal becomes a rejection; a synchronous function throws it at
        // the caller.
        return signature.isAsync ? new Promise((resolve) => resolve(work())) : work();
      });
    }
  };

  const createClass = (definition: Definition, path: string, Own: any) => {
    const create = (self: Foreign, parameters: unknown[]) => {
      if (!Own) throw fail(`Nobody stands in for ${path} yet`);
      engine.tie(self, new Own(...parameters.map(fromApp)));
    };
    const Class = run(CLASS)(
      core.SharedObject,
      rawMethod((_, [self, parameters]) => create(self, parameters)),
    );
    fill(Class.prototype, definition, path, (self) => {
      const back = engine.backOf(self);
      if (!back) throw new Error(`This ${path} has been released`);
      return back;
    });
    // Set after `fill`, so it replaces a function of the definition that is also called `release`.
    Class.prototype.release = rawMethod((self) => engine.untie(self));
    if (Own) engine.pair(Class, Own);
    return Class;
  };

  /** The functions of a view, which are called on its component. */
  const createPrototype = ({ functions }: ViewDefinition, standIn: StandIn | undefined, path: string) => {
    const prototype = run('({})');
    for (const [name, signature] of functions)
      prototype[name] = rawMethod(async ({ nativeTag }, given) => {
        const parameters = given.map(fromApp);
        const reason = refusal(`${path}.${name}`, signature, parameters);
        if (reason) throw fail(reason);
        return demand(standIn, path, name)(nativeTag, ...parameters);
      });
    return prototype;
  };

  const createModule = (name: string) => {
    const definition = definitions.get(name);
    if (!definition) return undefined;
    const standIn = standIns[name];
    const module = new core.NativeModule();
    module.__expo_module_name__ = name;
    module.ViewPrototypes = run('({})');
    // The first view also gets the bare module name: views A and B of module M give M and M_A for
    // A, and M_B for B.
    for (const [viewName, view] of definition.views)
      for (const key of [name, `${name}_${viewName}`])
        module.ViewPrototypes[key] ??= createPrototype(view, standIn?.[viewName], `${name}.${viewName}`);
    fill(module, definition, name, () => standIn);
    // Copied once, when the module is made; later changes to `constants` do not reach the app.
    if (definition.hasMore) Object.assign(module, engine.toApp(demand(standIn, name, 'constants')));
    for (const [className, inner] of definition.classes)
      module[className] = createClass(inner, `${name}.${className}`, standIn?.[className]);
    return module;
  };
  const modules = run('({})');
  for (const name of definitions.keys()) {
    let module: Foreign;
    // When making a module throws, nothing is kept, and the next access tries again.
    Object.defineProperty(modules, name, { enumerable: true, get: rawMethod(() => (module ??= createModule(name))) });
  }

  const getViewConfig = (moduleName: string, viewName?: string) => {
    const views = definitions.get(moduleName)?.views;
    // Without a view name the first one counts, as it does in `ViewPrototypes`.
    const view = views && (viewName ? views.get(viewName) : [...views.values()][0]);
    if (!view) return null;
    // An event `onLoad` is listed as `topLoad`, with `onLoad` as its registration name.
    return {
      validAttributes: Object.fromEntries(view.props.map((name) => [name, true])),
      directEventTypes: Object.fromEntries(view.events.map((name) => [name.replace(/^on/, 'top'), { registrationName: name }])),
    };
  };
  engine.global.expo = Object.assign(run('({})'), core, {
    modules,
    getViewConfig: method(getViewConfig),
    reloadAppAsync: method(async () => reload()),
    uuidv4: method(() => crypto.randomUUID()),
    expoModulesCoreVersion: engine.toApp({ version: '57.0.0', major: 57, minor: 0, patch: 0 }),
  });
};
