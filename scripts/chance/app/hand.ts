import { sameLogin } from '../../../src/core/loginNumber';
import { wait } from '../../../src/core/utils';
import { dispatch, type Thunk } from '../../../src/store/access';

/** A person's luck at one step, and what the end of the play has to know of it. */
export type Hand = {
  /** From 0 up to 1. */
  random: () => number;
  pick: <T>(from: readonly T[]) => T | undefined;
  /**
   * A word that nobody has typed before. It has to be on the server in the end: when the app has promised to send it, or when the server
   * has accepted it. Of several at one place one is enough.
   */
  word: (isPromised: boolean, place?: string) => string;
  /** The words in this text, or at this place, may go or be there more than once. */
  release: (text: string) => void;
  /** Notes down what follows later. */
  tell: (text: string) => void;
};

/** Does something, and says what; nothing when there was nothing to do it with. */
export type Step = (hand: Hand) => string | undefined;

/** Where the words stand that are the name of a set or a file. */
export const nameOf = (jid: string) => `name of ${jid}`;

/** As people do when they are told that it did not work. */
export const insistently = async (work: Thunk<Promise<boolean>>) => {
  const isStillThere = sameLogin();
  for (let tries = 0; tries < 4 && isStillThere() && !(await dispatch(work)); tries++) await wait(1500);
};
