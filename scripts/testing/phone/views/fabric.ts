import { createListeners } from '../../../../src/platform/subscription';
import type { Device } from '../device';
import type { Engine, Foreign, Method } from '../engine';
import { textOf, withAll, type View } from './tree';

/** React Native's renderer, without pixels: it keeps what the app describes, and hands events to it. */
export const createRenderer = ({ engine, device }: { engine: Engine; device: Device }) => {
  const { global, run, rawMethod, toApp, enter } = engine;
  let roots: View[] = [];
  let dispatch: Method = () => {};
  const changes = createListeners<void>();

  // The app gets an empty object for each view, and hands it back to say which one it means.
  const views = new WeakMap<object, View>();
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
  const current = (tag: number) => withAll(roots).find((view) => view.tag === tag);
  const parentOf = (tag: number) => withAll(roots).find(({ children }) => children.some((child) => child.tag === tag));

  const { width, height } = device.window;
  const asked = new Set<number>();
  /** Views have no places yet: whoever asks has the whole window. */
  const layOut = () => {
    for (const view of withAll(roots)) {
      if (asked.has(view.tag)) continue;
      asked.add(view.tag);
      const frame = { x: 0, y: 0, width, height };
      if (view.kind === 'RNCSafeAreaProvider') send(view, 'topInsetsChange', { insets: { top: 24, right: 0, bottom: 16, left: 0 }, frame });
      if (view.props.onLayout) send(view, 'topLayout', { layout: frame });
    }
  };
  const send = (view: View, event: string, payload: object = {}) =>
    enter(() => dispatch(view.handle, event, toApp({ ...payload, target: view.tag })));

  const change = (node: Foreign, changed: Partial<View>) => give({ ...take(node), ...changed });
  const takeAll = (nodes: Foreign) => Array.from(nodes, take);
  const merged = (node: Foreign, props: Foreign) => ({ ...take(node).props, ...props });

  const places: Record<string, Method> = {
    measure: (_node, callback) => callback(0, 0, width, height, 0, 0),
    measureInWindow: (_node, callback) => callback(0, 0, width, height),
    measureLayout: (_node, _ancestor, _failed, callback) => callback(0, 0, width, height),
    getBoundingClientRect: () => [0, 0, width, height],
  };
  const binding: Record<string, Method> = {
    ...places,
    createNode: (tag, kind, _root, props, handle) => give({ tag, kind, props: { ...props }, children: [], handle }),
    cloneNodeWithNewChildren: (node, children = []) => change(node, { children: takeAll(children) }),
    cloneNodeWithNewProps: (node, props) => change(node, { props: merged(node, props) }),
    // The children come with the call, or are appended one by one.
    cloneNodeWithNewChildrenAndProps: (node, ...given) =>
      change(node, { children: given.length > 1 ? takeAll(given[0]) : [], props: merged(node, given.at(-1)) }),
    createChildSet: () => run('[]'),
    appendChild: (parent, child) => void take(parent).children.push(take(child)),
    appendChildToSet: (set, child) => void set.push(child),
    completeRoot: (_root, set) => {
      roots = takeAll(set);
      setImmediate(layOut);
      changes.emit();
    },
    registerEventHandler: (handler) => void (dispatch = handler),
    setNativeProps: (node, props) => void Object.assign(take(node).props, props),
    configureNextLayoutAnimation: (_config, done) => void setImmediate(enter, done),
    dispatchCommand: () => {},
    sendAccessibilityEvent: () => {},
    setIsJSResponder: () => {},
    unstable_getCurrentEventPriority: () => 16,
  };
  global.nativeFabricUIManager = Object.assign(
    run(
      '({ unstable_DefaultEventPriority: 16, unstable_DiscreteEventPriority: 1, unstable_ContinuousEventPriority: 4, unstable_IdleEventPriority: 268435456 })',
    ),
    Object.fromEntries(Object.entries(binding).map(([name, call]) => [name, rawMethod((_, given) => call(...given))])),
  );

  /** Views as parts of a document: so React Native's refs see them. */
  const document: Record<string, Method> = {
    ...places,
    linkRootNode: (tag, handle) => give({ tag, kind: 'RootView', props: {}, children: roots, handle }),
    isConnected: (node) => Boolean(current(take(node).tag)),
    getChildNodes: (node) => current(take(node).tag)?.children.map(({ handle }) => handle) ?? [],
    getParentNode: (node) => parentOf(take(node).tag)?.handle ?? null,
    getTextContent: (node) => textOf(current(take(node).tag) ?? take(node)),
    getTagName: (node) => `RN:${take(node).kind}`,
    setNativeProps: binding.setNativeProps,
  };

  return {
    changes,
    views: () => roots,
    send,
    modules: { NativeDOMCxx: document },
  };
};
export type Renderer = ReturnType<typeof createRenderer>;
