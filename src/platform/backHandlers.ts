import { subscription, type Subscription } from './subscription';

/** True when the key has done its work; otherwise the next older handler is asked. */
export type BackHandler = () => boolean | null | undefined | void;

let handlers: { handler: BackHandler; isFirst: boolean }[] = [];

/** Whether somebody had use for the key. */
export const pressBack = () => {
  const inOrder = [...handlers.filter(({ isFirst }) => !isFirst), ...handlers.filter(({ isFirst }) => isFirst)];
  return inOrder.reverse().some(({ handler }) => handler());
};

export const BackKey = {
  /** `isFirst` is for what lies over all that may still open behind it. */
  add(handler: BackHandler, isFirst = false): Subscription {
    const entry = { handler, isFirst };
    handlers = [...handlers, entry];
    return subscription(() => (handlers = handlers.filter((other) => other !== entry)));
  },
};
