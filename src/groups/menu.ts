import type { SetRecord } from '../data/sets/types';

export type Question = {
  /** The set that it is about; the question goes when the set does. */
  jid: string;
  prompt: string;
  /** The question stays until this is done, where it gives a promise. */
  onSubmit: () => unknown;
};

/** What the menus of a set need of the tab that shows them. */
export type Host = {
  /** Makes the set the one that I work in. Who has just joined it gets the list of its members anew. */
  choose: (jid: string, hasJoined?: boolean) => void;
  filterOn: (jid: string) => void;
  ask: (question: Question) => void;
  pickHome: (set: SetRecord) => void;
};
