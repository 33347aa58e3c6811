import type { BackHandler } from './backKey';
import { dialogs } from './overlays';
import { subscription, type Subscription } from './subscription';

let handlers: { handler: BackHandler }[] = [];

const press = (event: KeyboardEvent) => {
  // An open dialog takes the key for itself.
  if (event.key !== 'Escape' || event.isComposing || dialogs.entries().length) return;
  if ([...handlers].reverse().some(({ handler }) => handler())) event.preventDefault();
};
// Text boxes keep their keys to themselves, so the key is caught on its way down.
globalThis.window?.addEventListener?.('keydown', press, true);

/** The phone's back key; in a browser the Escape key. */
export const BackKey = {
  add(handler: BackHandler): Subscription {
    const entry = { handler };
    handlers = [...handlers, entry];
    return subscription(() => (handlers = handlers.filter((other) => other !== entry)));
  },
};
