import { flashMessage } from '../core/flashMessage';
import { updateProfile } from '../data/sets/profile';
import type { SetRecord } from '../data/sets/types';
import { refusalText } from '../data/transfers/failure';
import type { Thunk } from '../store/access';

type Reply = { success: boolean; reason?: string } | undefined;

/** Changes what I tell about myself. Whoever has signed out meanwhile does not hear how it went. */
export const changeMe =
  (fields: Partial<SetRecord>, onAnswer?: (reply: Reply) => void): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const reply = await dispatch(updateProfile(getState().me, fields));
    if (getState().me) onAnswer?.(reply);
  };

export const flashFailure = (reply?: { reason?: string }) => flashMessage(refusalText(reply));
