import { createListeners } from '../../platform/subscription';
import type { Action, ActionMeta } from './actionRules';

/** What somebody has chosen for one object, and whether it holds for the others too. */
export type Answer = { action?: Action; forAll: boolean };

/** A question about one object; the actions stand in the order in which they are shown. */
export type ChooserRequest = {
  meta: ActionMeta;
  actions: Action[];
  /** Set when there are more objects: how the switch stands. */
  forAll?: boolean;
  answer: (answer: Answer) => void;
};

let request: ChooserRequest | undefined;
const changed = createListeners<void>();

const show = (next?: ChooserRequest) => {
  request = next;
  changed.emit();
};

/** The way to the one window that asks what is to be done with an object. */
export const chooser = {
  request: () => request,
  watch: (listener: () => void) => changed.add(listener).remove,

  /** Whoever closes the window, or asks something else, has chosen nothing. */
  ask: (question: Omit<ChooserRequest, 'answer'>) =>
    new Promise<Answer>((resolve) => {
      request?.answer({ forAll: false });
      const answer = (chosen: Answer) => {
        if (request?.answer === answer) show();
        resolve(chosen);
      };
      if (question.actions.length > 0) show({ ...question, answer });
      else resolve({ forAll: false });
    }),
};
