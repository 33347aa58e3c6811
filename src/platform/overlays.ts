import { createListeners } from './subscription';

export interface AlertButton {
  text: string;
  style?: 'default' | 'cancel' | 'destructive';
  onPress?: () => void;
}

export interface Dialog {
  title: string;
  text: string;
  buttons: AlertButton[];
  /** What leaving it without a button does; absent when it cannot be left so. Somebody may wait for the answer. */
  leave?: () => void;
}

/** A list that a component can watch with useSyncExternalStore. */
const createList = <T>() => {
  let entries: readonly { id: number; value: T }[] = [];
  let lastId = 0;
  const changed = createListeners<void>();
  const set = (next: typeof entries) => {
    entries = next;
    changed.emit();
  };
  return {
    add: (value: T) => set([...entries, { id: ++lastId, value }]),
    /** In place of all others. */
    only: (value: T) => set([{ id: ++lastId, value }]),
    remove: (id: number) => set(entries.filter((entry) => entry.id !== id)),
    entries: () => entries,
    watch: (listener: () => void) => changed.add(listener).remove,
  };
};

/** What the root view draws above all screens. Dialogs wait for their turn; of the notices the newest is the one that matters. */
export const dialogs = createList<Dialog>();
export const toasts = createList<string>();
