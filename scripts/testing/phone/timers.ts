import type { Method } from './engine';

interface Timer {
  ring: () => void;
  due: number;
  /** Absent for one that rings once. */
  interval?: number;
  handle?: NodeJS.Timeout;
}

/** React Native's timers. They stand still while the app is out of sight, unless a task of its own runs, and catch up afterwards. */
export const createTimers = (isAwake: () => boolean, run: (work: () => void) => void) => {
  const timers = new Map<number, Timer>();
  let last = 0;

  const arm = (id: number, timer: Timer) => {
    clearTimeout(timer.handle);
    timer.handle = isAwake() ? setTimeout(ring, Math.max(timer.due - performance.now(), 0), id, timer) : undefined;
  };
  const ring = (id: number, timer: Timer) => {
    if (timer.interval === undefined) timers.delete(id);
    else {
      timer.due = performance.now() + timer.interval;
      arm(id, timer);
    }
    run(timer.ring);
  };
  const add =
    (repeats: boolean) =>
    (callback: Method, ms = 0, ...parameters: unknown[]) => {
      const delay = Number(ms) || 0;
      const timer = { ring: () => callback(...parameters), due: performance.now() + delay, interval: repeats ? delay : undefined };
      timers.set(++last, timer);
      arm(last, timer);
      return last;
    };
  const clear = (id: number) => {
    clearTimeout(timers.get(id)?.handle);
    timers.delete(id);
  };

  return {
    functions: {
      setTimeout: add(false),
      setInterval: add(true),
      requestAnimationFrame: (callback: Method) => add(false)(() => callback(performance.now()), 16),
      clearTimeout: clear,
      clearInterval: clear,
      cancelAnimationFrame: clear,
    },
    /** To be called whenever the app has fallen asleep or woken up. */
    follow: () => timers.forEach((timer, id) => arm(id, timer)),
    clear: () => [...timers.keys()].forEach(clear),
  };
};
