import { dispatch } from '../../store/access';
import type { ModalOption } from './modalMetadata';
import { setRoute } from './navigation';
import { showModal } from './slices';

/** An action in a menu. One that opens the next window gives false, and any other true. */
export const action = (text: string, icon: string, onSelect: () => boolean, size?: number): ModalOption => ({
  text,
  icon,
  iconWidth: size,
  iconHeight: size,
  noIcon: true,
  onSelect,
});

/** For an action after which the menu closes. */
export const andClose = (work: () => unknown) => () => {
  work();
  return true;
};

/** For an action that opens a screen. */
export const go = (route: string) => () => dispatch(setRoute(route));

/** Puts a question in the place of the open menu. */
export const confirmFirst = (label: string, run: () => unknown) => {
  dispatch(showModal({ type: 'confirm', label, onSubmit: andClose(run) }));
  return false;
};
