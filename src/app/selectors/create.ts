import { shallowEqual } from 'react-redux';
import { createSelectorCreator, lruMemoize } from 'reselect';
import type { State } from '../store/access';

/**
 * Keeps the last result, and gives it again while the inputs are the same objects or the new result holds the same ones.
 * So a screen draws again only when something that it shows has changed.
 */
export const createSelector = createSelectorCreator({
  memoize: lruMemoize,
  memoizeOptions: { resultEqualityCheck: shallowEqual },
  argsMemoize: lruMemoize,
}).withTypes<State>();
