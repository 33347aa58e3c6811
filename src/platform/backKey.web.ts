import { BackKey, pressBack } from './backHandlers';

const press = (event: KeyboardEvent) => {
  if (event.key === 'Escape' && !event.isComposing && pressBack()) event.preventDefault();
};
// Text boxes keep their keys to themselves, so the key is caught on its way down.
globalThis.window?.addEventListener?.('keydown', press, true);

/** The phone's back key; in a browser the Escape key. */
export { BackKey };
