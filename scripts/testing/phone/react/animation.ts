/*
 * Plays animations of numbered nodes without the steps in between: a node keeps its value until
 * one timer for the whole length fires, then it jumps to its target. A start files the animation
 * under its id, and the timer and an early stop go through the same step, which removes it and
 * reports the node's value. Values, listened-to nodes and running animations belong to one run of
 * the app, whose end clears the timers.
 */
import type { App } from '../app';
import type { Methods } from '../reactBridge';

const FRAME = 1000 / 60;

interface Movement {
  type: 'frames' | 'spring' | 'decay';
  frames?: number[];
  toValue?: number;
  /** -1 never ends. */
  iterations?: number;
}
type Ended = (result: { finished: boolean; value: number }) => void;

/** Movements that the system draws by itself. They take their time, but nothing is seen between their start and their end. */
export const animation = ({ emit, ended }: App): Record<string, Methods> => {
  const values = new Map<number, number>();
  const heard = new Set<number>();
  const running = new Map<number, { node: number; timer?: NodeJS.Timeout; done: Ended }>();

  const set = (node: number, value: number) => {
    values.set(node, value);
    if (heard.has(node)) emit('onAnimatedValueUpdate', { tag: node, value });
  };
  // An id that no longer runs falls through: there is no timer to clear, no entry to delete and no
  // callback, so nobody is told twice.
  const stop = (id: number, finished: boolean) => {
    const { node, timer, done } = running.get(id) ?? {};
    clearTimeout(timer);
    running.delete(id);
    done?.({ finished, value: values.get(node!) ?? 0 });
  };
  ended.add(() => running.forEach(({ timer }) => clearTimeout(timer)));

  const nothing = () => {};
  const still = ['startOperationBatch', 'finishOperationBatch', 'connectAnimatedNodes', 'disconnectAnimatedNodes'];
  const ofViews = ['connectAnimatedNodeToView', 'disconnectAnimatedNodeFromView', 'restoreDefaultValues'];
  const ofEvents = ['addAnimatedEventToView', 'removeAnimatedEventFromView', 'addListener', 'removeListeners'];
  return {
    NativeAnimatedModule: {
      ...Object.fromEntries([...still, ...ofViews, ...ofEvents].map((name) => [name, nothing])),
      createAnimatedNode: (node: number, { type, value }: { type: string; value?: number }) =>
        void (type === 'value' && values.set(node, value ?? 0)),
      updateAnimatedNodeConfig: nothing,
      dropAnimatedNode: (node: number) => void values.delete(node),
      getValue: (node: number, done: (value: number) => void) => done(values.get(node) ?? 0),
      setAnimatedNodeValue: set,
      setAnimatedNodeOffset: nothing,
      flattenAnimatedNodeOffset: nothing,
      extractAnimatedNodeOffset: nothing,
      startListeningToAnimatedNodeValue: (node: number) => void heard.add(node),
      stopListeningToAnimatedNodeValue: (node: number) => void heard.delete(node),
      startAnimatingNode: (id: number, node: number, { frames = [], toValue, iterations = 1 }: Movement, done: Ended) => {
        const end = () => {
          // Comes before stop, which reads the node's value for its report.
          if (toValue !== undefined) set(node, toValue);
          stop(id, true);
        };
        // Sixty frames take 60 * 1000 / 60 = 1000 ms for each iteration. Without frames the length
        // is 0, so the end comes with the next timers. Below 0 iterations there is no timer, and
        // only stopAnimation ends it.
        const timer = iterations < 0 ? undefined : setTimeout(end, frames.length * FRAME * iterations);
        running.set(id, { node, timer, done });
      },
      stopAnimation: (id: number) => stop(id, false),
    },
  };
};
