/*
 * Brings a batch of pushed drawings into the store with at most two dispatches for each
 * whiteboard. A push that `isNews` does not believe can still add what `withOrigin` returns, but
 * it cannot remove anything.
 */
import { dispatch } from '../../store/access';
import type { Pushes } from '../pushes';
import type { AnnotationFeature } from './feature';
import { addFeatures } from './slices';
import { isNews, withOrigin } from './unsent';

export const receiveDrawings = (drawings: Pushes['drawing'][]) => {
  const added: Record<string, Record<string, AnnotationFeature>> = {};
  const removed: Record<string, Set<string>> = {};
  for (const drawing of drawings) {
    const { jid } = drawing;
    const [id, told] = 'removed' in drawing ? [drawing.removed] : [drawing.feature.id, drawing.feature];
    const isBelieved = isNews(jid, id, told);
    const feature = isBelieved ? told : withOrigin(jid, told);
    if (!isBelieved && !feature) continue;
    const [adds, removes] = [(added[jid] ??= {}), (removed[jid] ??= new Set())];
    if (feature) {
      adds[id] = feature;
      // The last push for an id wins: added, then removed, leaves it only in `removes`, so the
      // dispatches below cannot contradict each other.
      removes.delete(id);
    } else {
      delete adds[id];
      removes.add(id);
    }
  }
  for (const jid of Object.keys(added)) {
    if (Object.keys(added[jid]).length > 0) dispatch(addFeatures(jid, added[jid]));
    if (removed[jid].size > 0) dispatch({ type: 'REMOVE_FEATURES', jid, features: [...removed[jid]] });
  }
};
