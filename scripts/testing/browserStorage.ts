// The storage that a browser has and Node 20 lacks.
import 'fake-indexeddb/auto';

export const createLocalStorage = () => {
  const values = new Map<string, string>();
  return {
    getItem: (key: string) => values.get(key) ?? null,
    setItem: (key: string, value: string) => void values.set(key, String(value)),
    removeItem: (key: string) => void values.delete(key),
    clear: () => values.clear(),
  };
};

Object.assign(globalThis, { localStorage: createLocalStorage() });
