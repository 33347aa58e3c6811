/*
 * Derives the state from the page's visibility, so 'inactive' never occurs here, and tells
 * listeners at each visibilitychange.
 */
import type { AppStateText } from './appState';
import { subscription, type Subscription } from './subscription';

/** A hidden page is an app in the background. */
export const AppState = {
  // Where there is no document, the state is 'active'.
  current: (): AppStateText => (globalThis.document?.hidden ? 'background' : 'active'),
  add(listener: (state: AppStateText) => void): Subscription {
    const tell = () => listener(AppState.current());
    globalThis.document?.addEventListener('visibilitychange', tell);
    return subscription(() => globalThis.document?.removeEventListener('visibilitychange', tell));
  },
};
