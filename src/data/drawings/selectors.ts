import { weakMapMemoize } from 'reselect';
import { createSelector } from '../../store/createSelector';
import type { WhiteboardRecord } from './slices';
import { whiteboardToSvg } from './thumbnail';

const draw = weakMapMemoize(whiteboardToSvg);

/** Whiteboard → what has been drawn on it, as the text of a picture. */
export const annotationSvgs = createSelector([(state) => state.whiteboards], (whiteboards) => {
  const svgs: Record<string, string> = {};
  for (const [jid, whiteboard] of Object.entries<WhiteboardRecord | boolean | undefined>(whiteboards)) {
    if (typeof whiteboard === 'object' && whiteboard.extent) svgs[jid] = draw(whiteboard);
  }
  return svgs;
});
