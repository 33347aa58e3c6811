import { createListeners } from '../../platform/subscription';

/** An answer that comes sooner needs no sign that work has begun. */
const SOON_MS = 100;

let count = 0;
const changed = createListeners<void>();
const add = (more: number) => {
  count += more;
  changed.emit();
};

/** What somebody has asked of the server, and waits for. */
export const slowWork = {
  watch: (listener: () => void) => changed.add(listener).remove,
  isThere: () => count > 0,
  async follow<T>(work: () => Promise<T>) {
    let isSlow = false;
    const timer = setTimeout(() => {
      isSlow = true;
      add(1);
    }, SOON_MS);
    try {
      return await work();
    } finally {
      clearTimeout(timer);
      if (isSlow) add(-1);
    }
  },
};
