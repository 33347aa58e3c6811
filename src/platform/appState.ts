/*
 * Narrows React Native's app state to three values, both for a single reading and for listeners,
 * whose subscription removes the native handle.
 */
import { AppState as Native } from 'react-native';
import { subscription, type Subscription } from './subscription';

export type AppStateText = 'active' | 'inactive' | 'background';

/**
 * Other states, such as 'unknown', count as active.
 */
const known = (state: string): AppStateText => (state === 'background' || state === 'inactive' ? state : 'active');

export const AppState = {
  current: (): AppStateText => known(Native.currentState),
  add(listener: (state: AppStateText) => void): Subscription {
    const handle = Native.addEventListener('change', (state) => listener(known(state)));
    return subscription(() => handle.remove());
  },
};
