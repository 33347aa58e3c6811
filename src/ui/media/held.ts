import { onHandedOverDropped } from '../../data/files/folders';
import { state } from '../../store/access';

/**
 * What was recorded when its screen had already gone: a message was opened, the session has ended, or there was no room to send it. It
 * waits until its owner opens a recorder again, the latest first, and nobody else finds it.
 */
export const createHeld = <T>() => {
  const held = new Map<string, T[]>();
  // Without its file it would only stand in the way of the next one.
  onHandedOverDropped(() => held.clear());
  const others = (owner: string, recording: T) => (held.get(owner) ?? []).filter((one) => one !== recording);
  return {
    keep: (owner: string, recording: T) => void held.set(owner, [recording, ...others(owner, recording)]),
    find: () => held.get(state().me)?.[0],
    drop: (recording: T) => void held.set(state().me, others(state().me, recording)),
  };
};
