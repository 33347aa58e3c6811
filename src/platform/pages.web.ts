import { createListeners, type Subscription } from './subscription';

const taken = createListeners<void>();
const channel = globalThis.document && globalThis.BroadcastChannel ? new BroadcastChannel('quelmira') : undefined;
channel?.addEventListener('message', () => taken.emit());

/** Tells the app's other pages in this browser that the session is here now. */
export const takeSession = () => channel?.postMessage('session');
export const onSessionTaken = (listener: () => void): Subscription => taken.add(listener);
