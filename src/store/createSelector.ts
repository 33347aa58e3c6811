import { shallowEqual } from 'react-redux';
import { createSelectorCreator, lruMemoize } from 'reselect';
import type { State } from './access';

/**
 * Keeps the last result, and gives it again while the inputs are the same objects or the new result holds the same ones.
 * So a screen draws again only when something that it shows has changed.
 */
export const createSelector = createSelectorCreator({
  memoize: lruMemoize,
  memoizeOptions: { resultEqualityCheck: shallowEqual },
  argsMemoize: lruMemoize,
}).withTypes<State>();

/** For the results that are maps of maps: an inner one that holds the same objects as before stays the same, too. */
export const keepInner = <T extends object>() => {
  let last: Record<string, T> = {};
  return (next: Record<string, T>) => {
    for (const key of Object.keys(next)) if (shallowEqual(next[key], last[key])) next[key] = last[key];
    last = next;
    return next;
  };
};
