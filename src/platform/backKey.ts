import { BackHandler as Native } from 'react-native';
import { subscription, type Subscription } from './subscription';

/** True when the key has done its work; otherwise the next older handler is asked. */
export type BackHandler = () => boolean | null | undefined | void;

export const BackKey = {
  add(handler: BackHandler): Subscription {
    const handle = Native.addEventListener('hardwareBackPress', () => Boolean(handler()));
    return subscription(() => handle.remove());
  },
};
