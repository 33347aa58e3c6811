import { state } from '../../store/access';

/**
 * What was recorded when its screen had already gone: a message was opened, or the session has ended. It waits until its owner opens
 * a recorder again, and nobody else finds it.
 */
export const createHeld = <T>() => {
  const held = new Map<string, T>();
  return {
    keep: (owner: string, recording: T) => void held.set(owner, recording),
    find: () => held.get(state().me),
    drop: () => void held.delete(state().me),
  };
};
