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
    add: (value: T, beside: (id: number) => boolean = () => true) => {
      set([...entries.filter(({ id }) => beside(id)), { id: ++lastId, value }]);
      return lastId;
    },
    remove: (id: number) => set(entries.filter((entry) => entry.id !== id)),
    entries: () => entries,
    watch: (listener: () => void) => changed.add(listener).remove,
  };
};

/** What the root view draws above all screens. Dialogs wait for their turn. */
export const dialogs = createList<Dialog>();
export const toasts = createList<string>();

/** Nobody has read a notice in less. */
const READ_MS = 1500;
let failure = { id: 0, at: 0 };

/** The newest notice is the one that matters. Only a failure that nobody can have read yet stays beside it. */
export const notify = (text: string, isFailure = false) => {
  const isUnread = Date.now() - failure.at < READ_MS;
  const id = toasts.add(text, (other) => isUnread && other === failure.id);
  if (isFailure) failure = { id, at: Date.now() };
};
