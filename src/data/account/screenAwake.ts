/*
 * Keeps the choice of when the screen stays on, with both options off at the start and again after
 * CLEAR_STATE.
 */
import { slice } from '../../store/slice';

export type AwakeOptions = { always: boolean; onCharge: boolean };
type AwakeAction = { type: 'SET_SCREEN_AWAKE'; options: AwakeOptions };

const START: AwakeOptions = { always: false, onCharge: false };

/** When the screen stays on by itself. */
export const screenAwake = slice<AwakeOptions, AwakeAction>(START, {
  // Both flags are replaced together, so whoever changes one must pass the other along.
  SET_SCREEN_AWAKE: (_, { options }) => options,
  CLEAR_STATE: () => START,
});

export const setScreenAwake = (options: AwakeOptions): AwakeAction => ({ type: 'SET_SCREEN_AWAKE', options });
