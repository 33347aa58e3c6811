/*
 * Stands in for React Native's native animations: the app describes a graph of nodes by number,
 * and values are computed from it when somebody asks. No frame is ever drawn; a running movement
 * derives its value from the clock, and a timer only marks its end. `valueOf` follows the graph
 * back to its plain values, and `drawn` lays the results over a view's own properties.
 */
import type { App } from '../app';
import type { Methods } from '../reactBridge';
import type { View } from './tree';

interface Node {
  type: string;
  value?: number;
  offset?: number;
  inputRange?: number[];
  outputRange?: (number | string)[];
  extrapolateLeft?: string;
  extrapolateRight?: string;
  input?: number[];
  props?: Record<string, number>;
  style?: Record<string, number>;
  transforms?: { type: string; property: string; nodeTag: number; value: number }[];
}
interface Movement {
  frames?: number[];
  toValue?: number;
  /** -1 never ends. */
  iterations?: number;
}
type Ended = (result: { finished: boolean; value: number }) => void;

const FRAME = 1000 / 60;
/**
 * The length in milliseconds of a movement that comes without frames.
 */
const SPRING = 500;
const OPERATIONS: Record<string, (one: number, other: number) => number> = {
  addition: (one, other) => one + other,
  subtraction: (one, other) => one - other,
  multiplication: (one, other) => one * other,
  division: (one, other) => one / other,
};

/**
 * Picks the piece of the range that holds the value; beyond the last inner bound it is the last
 * piece. With inputs 0, 1, 2 and outputs 0, 100, 300, the value 1.5 lies between 1 and 2 and gives
 * 100 + 200 * 0.5 = 200.
 */
const interpolate = (value: number, { inputRange = [], outputRange = [], extrapolateLeft, extrapolateRight }: Node) => {
  const next = inputRange.slice(1, -1).findIndex((end) => value <= end) + 1 || inputRange.length - 1;
  const [from, to] = [inputRange[next - 1], inputRange[next]];
  const [start, end] = [outputRange[next - 1], outputRange[next]].map((output) => parseFloat(String(output)));
  // Without `clamp` on its side, a value outside the range goes on along the line of the nearest
  // piece.
  const isClamped = (value < from && extrapolateLeft === 'clamp') || (value > to && extrapolateRight === 'clamp');
  const within = isClamped ? Math.min(Math.max(value, from), to) : value;
  const result = from === to ? end : start + ((end - start) * (within - from)) / (to - from);
  // For text the first number is replaced and the rest stays: halfway from "0deg" to "90deg" gives
  // "45deg".
  return typeof outputRange[0] === 'string' ? outputRange[0].replace(/[+-]?[\d.]+/, String(result)) : result;
};

/** Movements that the system draws by itself, while the app's own description of its views stays as it was. */
export const createMovements = ({ emit, ended }: App) => {
  const nodes = new Map<number, Node>();
  // One parent for each child, which is what an interpolation reads its input from.
  const parents = new Map<number, number>();
  const ofViews = new Map<number, number>();
  const heard = new Set<number>();
  const running = new Map<number, { tag: number; progress: () => number; timer?: NodeJS.Timeout; done: Ended }>();
  ended.add(() => running.forEach(({ timer }) => clearTimeout(timer)));

  const valueOf = (tag: number): number | string => {
    const node = nodes.get(tag)!;
    const operation = OPERATIONS[node.type];
    // Inputs are taken from left to right: a subtraction of 10, 3 and 2 gives 5.
    if (operation) return node.input!.map((input) => Number(valueOf(input))).reduce(operation);
    if (node.type === 'interpolation') return interpolate(Number(valueOf(parents.get(tag)!)), node);
    // While a movement runs on this node, its progress counts instead of the stored value, which
    // changes only when the movement stops. The offset is added in both cases.
    const movement = [...running.values()].find((one) => one.tag === tag);
    return (movement?.progress() ?? node.value ?? 0) + (node.offset ?? 0);
  };
  const set = (tag: number, value: number) => {
    const node = nodes.get(tag);
    if (node) node.value = value;
    if (heard.has(tag)) emit('onAnimatedValueUpdate', { tag, value });
  };
  // Also reached by the timer, with `finished` true. The value is stored and the movement removed
  // before `done` is called, so the app can start the next one from where this one ended. An id
  // that no longer runs is ignored.
  const stop = (id: number, finished: boolean) => {
    const movement = running.get(id);
    if (!movement) return;
    const { tag, progress, timer, done } = movement;
    clearTimeout(timer);
    const value = progress();
    running.delete(id);
    set(tag, value);
    done({ finished, value });
  };
  const start = (id: number, tag: number, { frames = [], toValue, iterations = 1 }: Movement, done: Ended) => {
    const from = nodes.get(tag)?.value ?? 0;
    const to = toValue ?? from;
    const length = frames.length * FRAME || SPRING;
    const began = performance.now();
    // Three frames 0, 0.5 and 1 last 50 ms. After 20 ms `passed` is 0.4, which picks the frame at
    // index 1, so from 0 to 200 the value is 100. Without frames it goes evenly. Each further
    // iteration starts again at `from`, and after the last one the value is `to`.
    const progress = () => {
      const passed = (performance.now() - began) / length;
      const isOver = iterations >= 0 && passed >= iterations;
      const at = Math.floor((passed % 1) * frames.length);
      return isOver ? to : from + (to - from) * (frames[at] ?? passed % 1);
    };
    // It has come to its end by then, also when the clock is a little behind.
    const timer = iterations < 0 ? undefined : setTimeout(() => stop(id, true), length * iterations + 1);
    running.set(id, { tag, progress, timer, done });
  };

  const styleOf = ({ style = {} }: Node) =>
    Object.fromEntries(
      Object.entries(style).map(([name, tag]) => {
        const { transforms } = nodes.get(tag)!;
        // Each step of a transform is either tied to another node or a fixed value.
        const steps = transforms?.map(({ type, property, nodeTag, value }) => ({
          [property]: type === 'animated' ? valueOf(nodeTag) : value,
        }));
        return [name, steps ?? valueOf(tag)];
      }),
    );

  const nothing = () => {};
  const modules: Record<string, Methods> = {
    NativeAnimatedModule: {
      ...Object.fromEntries(
        ['startOperationBatch', 'finishOperationBatch', 'addListener', 'removeListeners'].map((name) => [name, nothing]),
      ),
      ...Object.fromEntries(
        ['restoreDefaultValues', 'addAnimatedEventToView', 'removeAnimatedEventFromView'].map((name) => [name, nothing]),
      ),
      createAnimatedNode: (tag: number, node: Node) => void nodes.set(tag, node),
      // The new description replaces the old one, but the value reached so far is kept.
      updateAnimatedNodeConfig: (tag: number, node: Node) => void nodes.set(tag, { ...node, value: nodes.get(tag)?.value }),
      dropAnimatedNode: (tag: number) => void nodes.delete(tag),
      connectAnimatedNodes: (parent: number, child: number) => void parents.set(child, parent),
      disconnectAnimatedNodes: (_parent: number, child: number) => void parents.delete(child),
      connectAnimatedNodeToView: (tag: number, view: number) => void ofViews.set(view, tag),
      disconnectAnimatedNodeFromView: (_tag: number, view: number) => void ofViews.delete(view),
      getValue: (tag: number, done: (value: number) => void) => done(Number(valueOf(tag))),
      setAnimatedNodeValue: set,
      setAnimatedNodeOffset: (tag: number, offset: number) => void Object.assign(nodes.get(tag)!, { offset }),
      // `valueOf` includes the offset and is computed before anything is assigned. Value 30 with
      // offset 20 becomes 50 and 0, and the sum stays the same; extracting makes it 0 and 50.
      flattenAnimatedNodeOffset: (tag: number) => void Object.assign(nodes.get(tag)!, { value: valueOf(tag), offset: 0 }),
      extractAnimatedNodeOffset: (tag: number) => void Object.assign(nodes.get(tag)!, { offset: valueOf(tag), value: 0 }),
      startListeningToAnimatedNodeValue: (tag: number) => void heard.add(tag),
      stopListeningToAnimatedNodeValue: (tag: number) => void heard.delete(tag),
      startAnimatingNode: start,
      stopAnimation: (id: number) => stop(id, false),
    },
  };
  return {
    modules,
    /** The properties with which the view is drawn now. */
    drawn({ tag, props }: View) {
      const node = nodes.get(ofViews.get(tag) ?? -1);
      if (!node) return props;
      const moved = Object.entries(node.props ?? {}).map(([name, inner]) => {
        const style = nodes.get(inner)!;
        return style.type === 'style' ? styleOf(style) : { [name]: valueOf(inner) };
      });
      // A new object, so the app's own properties stay as they are. Styles are spread out flat
      // among them, and what moves wins over what was there.
      return Object.assign({}, props, ...moved);
    },
  };
};
export type Movements = ReturnType<typeof createMovements>;
