import type { SetRecord } from '../data/sets/types';
import type { ModalOption } from '../data/view/modalMetadata';
import { setRoute } from '../data/view/navigation';
import { showModal } from '../data/view/slices';
import { dispatch } from '../store/access';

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

/** An action in a menu. One that opens the next window gives false, and any other true. */
export const action = (text: string, icon: string, onSelect: () => boolean, size?: number): ModalOption => ({
  text,
  icon,
  iconWidth: size,
  iconHeight: size,
  noIcon: true,
  onSelect,
});

/** For an action that opens a screen. */
export const go = (route: string) => () => dispatch(setRoute(route));

/** Puts a question in the place of the open menu. */
export const confirmFirst = (label: string, run: () => unknown) => {
  const onSubmit = () => {
    run();
    return true;
  };
  dispatch(showModal({ type: 'confirm', label, onSubmit }));
  return false;
};
