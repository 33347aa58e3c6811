import { dispatch } from '../../store/access';
import type { Pushes } from '../pushes';
import type { AnnotationFeature } from './feature';
import { addFeatures } from './slices';
import { isNews } from './unsent';

export const receiveDrawings = (drawings: Pushes['drawing'][]) => {
  const added: Record<string, Record<string, AnnotationFeature>> = {};
  const removed: Record<string, Set<string>> = {};
  for (const drawing of drawings) {
    const { jid } = drawing;
    const [id, feature] = 'removed' in drawing ? [drawing.removed] : [drawing.feature.id, drawing.feature];
    if (!isNews(jid, id, feature)) continue;
    const [adds, removes] = [(added[jid] ??= {}), (removed[jid] ??= new Set())];
    if (feature) {
      adds[id] = feature;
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
