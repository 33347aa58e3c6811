import { sameLogin } from '../../core/loginNumber';
import type { Toolbar } from './toolbar';

let newest = 0;

/**
 * Begins to look a place up; what it gives tells whether the answer still counts. Somebody may have asked for another place
 * meanwhile, or have left the map: then nothing moves.
 */
export const beginLookup = (toolbar: Toolbar) => {
  const mine = ++newest;
  const current = sameLogin();
  return () => mine === newest && toolbar.isOpen() && current();
};
