/*
 * Takes the place of the object that React Native's renderer looks for as `nativeFabricUIManager`,
 * and keeps in memory the views it is told of. Each node the app creates or clones stands for one
 * View; `completeRoot` puts a finished set on a surface, and `commit` then lays everything out and
 * tells the views that have moved. Events travel the other way, through `send` to the handler the
 * app has registered. Layout, scrolling, text fields, movements and web pages all work on these
 * same trees, and find the views on the screen by tag in an index that lasts until the next
 * commit.
 */
import { createListeners } from '../../../../src/platform/subscription';
import type { App } from '../app';
import type { Foreign, Method } from '../engine';
import { createFields } from './fields';
import { createLayout, type LayoutEngine } from './layout';
import { aroundIn, mount } from './mounted';
import { createMovements } from './movements';
import { createPlaces } from './places';
import { createScrolling } from './scrolling';
import { createSpeech } from './speech';
import { targetAt, type Point } from './touch';
import { textOf, type View } from './tree';
import { createWebPages } from './webPages';

/**
 * The text is evaluated inside the engine by `run`; the parentheses make the braces an object
 * rather than a block.
 */
const PRIORITIES = `({
  unstable_DefaultEventPriority: 16,
  unstable_DiscreteEventPriority: 1,
  unstable_ContinuousEventPriority: 4,
  unstable_IdleEventPriority: 268435456,
})`;

/** React Native's renderer, without pixels: it keeps what the app describes, gives each view its place, and hands events to the app. */
export const createRenderer = (app: App, engineOfLayout: LayoutEngine) => {
  const { engine, device, fail } = app;
  const { global, run, rawMethod, toApp, enter } = engine;
  const surfaces = new Map<number, View[]>();
  const roots = () => [...surfaces.values()].flat();
  // Until the app calls `registerEventHandler`, events end here without effect.
  let dispatch: Method = () => {};
  const changes = createListeners<void>();

  const send = (view: View, event: string, payload: object = {}) =>
    enter(() => dispatch(view.handle, event, toApp({ ...payload, target: view.tag })));

  // The app gets an empty object for each view, and hands it back to say which one it means.
  const views = new WeakMap<object, View>();
  // Clones of a view share its tag but get nodes of their own. The map is weak, so a node the app
  // has let go of keeps no view alive.
  const give = (view: View) => {
    const node = run('({})');
    views.set(node, view);
    return node;
  };
  const take = (node: Foreign) => {
    const view = views.get(node);
    if (!view) throw new Error('That is no view');
    return view;
  };
  // A clone is a new View object with the same tag and handle. Layout compares views by identity,
  // so this is how it notices that something has changed; whatever is not replaced is shared with
  // the old view.
  const change = (node: Foreign, changed: Partial<View>) => give({ ...take(node), ...changed });
  const takeAll = (nodes: Foreign) => Array.from(nodes, take);
  // A property that the new ones don't mention keeps its old value.
  const merged = (node: Foreign, props: Foreign) => ({ ...take(node).props, ...props });

  /** Each view on the screen by its tag, with the one around it. Made when somebody asks. */
  let shown: Map<number, { view: View; parent?: View }> | undefined;
  const index = () => {
    if (shown) return shown;
    const all = new Map<number, { view: View; parent?: View }>();
    shown = all;
    const add = (view: View, parent?: View) => {
      all.set(view.tag, { view, parent });
      for (const child of view.children) add(child, view);
    };
    for (const view of roots()) add(view);
    return all;
  };
  // The app may hold a node from an earlier commit. Going by its tag finds the version that is on
  // the screen now, or undefined when there is none.
  const current = (node: Foreign) => index().get(take(node).tag)?.view;
  const parentOf = ({ tag }: View) => index().get(tag)?.parent;

  const layout = createLayout(engineOfLayout, device);
  const scrolling = createScrolling(layout, send);
  const fields = createFields(app, send);
  const places = createPlaces(layout, parentOf, scrolling.scrolled);
  const movements = createMovements(app);
  // The same sums as `places`, but with the properties as the movements have them at this moment.
  // What the app measures comes from `places`.
  const drawn = createPlaces(layout, parentOf, scrolling.scrolled, movements.drawn);
  const webPages = createWebPages(send);
  const speech = createSpeech();
  const commands: Record<string, Method> = { ...scrolling.commands, ...fields.commands, ...webPages.commands };
  app.appearing.set('RNCSafeAreaProvider', (view) => send(view, 'topInsetsChange', { insets: device.insets, frame: layout.boxOf(view) }));
  app.appearing.set('RNCWebView', webPages.open);
  // Tags stay in here, so a handler in `appearing` runs at most once for each.
  const known = new Set<number>();

  const tell = (moved: View[]) => {
    for (const view of moved) {
      if (!known.has(view.tag)) app.appearing.get(view.kind)?.(view);
      known.add(view.tag);
      if (view.props.onLayout) send(view, 'topLayout', { layout: layout.boxOf(view) });
    }
    for (const { view } of [...index().values()]) scrolling.settle(view);
  };
  // The index goes first, so that everyone who asks from here on sees the new tree. Listeners of
  // `changes` hear at once, but the app gets its layout events only after its current work, when
  // `tell` runs.
  const commit = () => {
    shown = undefined;
    const moved = layout.layOut(roots());
    speech.follow(roots());
    setImmediate(tell, moved);
    changes.emit();
  };

  // A turned device has another window size, which `layOut` reads afresh on each commit.
  const turning = device.turns.add(commit);
  app.ended.add(() => turning.remove());

  const binding: Record<string, Method> = {
    // The properties are copied because `setNativeProps` writes into them later, which must not
    // reach the app's own object.
    createNode: (tag, kind, _root, props, handle) => give({ tag, kind, props: { ...props }, children: [], handle }),
    cloneNodeWithNewChildren: (node, children = []) => change(node, { children: takeAll(children) }),
    cloneNodeWithNewProps: (node, props) => change(node, { props: merged(node, props) }),
    // The children come with the call, or are appended one by one.
    cloneNodeWithNewChildrenAndProps: (node, ...given) =>
      change(node, { children: given.length > 1 ? takeAll(given[0]) : [], props: merged(node, given.at(-1)) }),
    createChildSet: () => run('[]'),
    // This changes the parent in place, so it has to happen before that View is first laid out:
    // layout skips a View object it already knows, and would miss the new child.
    appendChild: (parent, child) => void take(parent).children.push(take(child)),
    appendChildToSet: (set, child) => void set.push(child),
    completeRoot: (surface, set) => {
      surfaces.set(surface, takeAll(set));
      commit();
    },
    registerEventHandler: (handler) => void (dispatch = handler),
    // The answer comes before the call returns: place within the parent, size, then place in the
    // window.
    measure: (node, done) => done(...places.measure(take(node))),
    measureInWindow: (node, done) => done(...places.measureInWindow(take(node))),
    measureLayout: (node, ancestor, _failed, done) => done(...places.measureLayout(take(node), take(ancestor))),
    getBoundingClientRect: (node) => places.measureInWindow(take(node)),
    // The view on the screen is changed in place and stays the same object, which `layOut` would
    // pass over. Its style is therefore given to the layout engine by hand before the commit.
    setNativeProps: (node, props) => {
      const view = current(node);
      if (!view) return;
      Object.assign(view.props, props);
      layout.restyle(view);
      commit();
    },
    findShadowNodeByTag_DEPRECATED: (tag) => {
      const view = index().get(tag)?.view;
      return view ? give(view) : null;
    },
    configureNextLayoutAnimation: (_config, done) => void setImmediate(enter, done),
    // An unknown command fails at once, in the app's own call. A known one runs after the current
    // work, and is dropped when its view is not on the screen.
    dispatchCommand: (node, name, parameters) => {
      const command = commands[name];
      if (!command) throw fail(`Nobody stands in for the command ${name} of ${take(node).kind} yet`);
      const view = current(node);
      if (view) setImmediate(() => command(view, ...Array.from(parameters)));
    },
    sendAccessibilityEvent: () => {},
    setIsJSResponder: () => {},
    unstable_getCurrentEventPriority: () => 16,
  };
  const methods = Object.entries(binding).map(([name, call]) => [name, rawMethod((_, given) => call(...given))]);
  global.nativeFabricUIManager = Object.assign(run(PRIORITIES), Object.fromEntries(methods));

  /** Views as parts of a document: so React Native's refs see them. */
  const document: Record<string, Method> = {
    linkRootNode: (tag, handle) => give({ tag, kind: 'RootView', props: {}, children: surfaces.get(tag) ?? [], handle }),
    isConnected: (node) => Boolean(current(node)),
    // Documents deal in the handles that came with `createNode`, not in nodes.
    getChildNodes: (node) => current(node)?.children.map(({ handle }) => handle) ?? [],
    getParentNode: (node) => parentOf(take(node))?.handle ?? null,
    getTextContent: (node) => textOf(current(node) ?? take(node)),
    getTagName: (node) => `RN:${take(node).kind}`,
    getBoundingClientRect: binding.getBoundingClientRect,
    measure: binding.measure,
    measureInWindow: binding.measureInWindow,
    measureLayout: binding.measureLayout,
    setNativeProps: binding.setNativeProps,
  };

  return {
    changes,
    roots,
    send,
    sendTo(tag: number, event: string, payload?: object) {
      const view = index().get(tag)?.view;
      if (view) send(view, event, payload);
    },
    drawn,
    // Only the height in the window is compared, so a movement sideways does not count.
    isMoving: (view: View) => places.inWindow(view).y !== drawn.inWindow(view).y,
    parentOf,
    scrolling,
    fields,
    webPages,
    spoken: speech.spoken,
    /** The screen has gone. */
    removeSurface(surface: number) {
      // The commit after this lets layout free the places of the views that were on the surface.
      surfaces.delete(surface);
      commit();
    },
    around: ({ tag }: View) => aroundIn(mount(roots(), layout.boxOf), tag),
    touched: (point: Point) => targetAt(mount(roots(), layout.boxOf), point, scrolling.scrolled, movements.drawn),
    modules: { NativeDOMCxx: document, ...movements.modules },
  };
};
export type Renderer = ReturnType<typeof createRenderer>;
