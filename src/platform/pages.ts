import { subscription, type Subscription } from './subscription';

/** A phone shows an app once. */
export const takeSession = () => {};
export const onSessionTaken = (listener: () => void): Subscription => subscription(() => {});
