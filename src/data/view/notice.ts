import { flashMessage } from '../../core/flashMessage';
import type { Thunk } from '../../store/access';

/** For words that follow a wait: whoever has signed out meanwhile is not told any more. */
export const notice =
  (text: string): Thunk =>
  () =>
    flashMessage(text);
