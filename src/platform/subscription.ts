export interface Subscription {
  remove(): void;
}

export const subscription = (end: () => void): Subscription => {
  let open = true;
  return {
    remove() {
      if (!open) return;
      open = false;
      end();
    },
  };
};

/** A list of listeners. It is copied before they are told, because some remove themselves or others meanwhile. */
export const createListeners = <T>() => {
  const entries = new Set<{ listener: (value: T) => void }>();
  return {
    add(listener: (value: T) => void): Subscription {
      const entry = { listener };
      entries.add(entry);
      return subscription(() => entries.delete(entry));
    },
    emit(value: T) {
      for (const { listener } of [...entries]) listener(value);
    },
  };
};
