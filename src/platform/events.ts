/*
 * Keeps one set of listeners for each event name and gives out text ids in place of subscription
 * objects, so whoever subscribed needs only the id to stop.
 */
import { createListeners, type Subscription } from './subscription';

type Listeners = ReturnType<typeof createListeners<never>>;

const names = new Map<string, Listeners>();
const subscriptions = new Map<string, Subscription>();
let lastId = 0;

/** The app's own events: "connected", "sitrepSync" and "setValue". Everybody is told at once. */
export const Events = {
  addListener<T>(name: string, listener: (value: T) => void): string {
    const listeners = names.get(name) ?? createListeners<never>();
    names.set(name, listeners);
    // One counter serves all names, so no id comes twice: "connected:1", then "setValue:2".
    const id = `${name}:${++lastId}`;
    subscriptions.set(id, listeners.add(listener));
    return id;
  },
  removeListener(id: string) {
    // An id that is unknown or already removed does nothing.
    subscriptions.get(id)?.remove();
    subscriptions.delete(id);
  },
  emit(name: string, value?: unknown) {
    names.get(name)?.emit(value as never);
  },
};
