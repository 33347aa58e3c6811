import { dispatch } from '../../store/access';
import type { Pushes } from '../pushes';
import type { AnnotationFeature } from './feature';
import { addFeatures } from './slices';

export const receiveDrawings = (drawings: Pushes['drawing'][]) => {
  const added: Record<string, Record<string, AnnotationFeature>> = {};
  const removed: Record<string, Set<string>> = {};
  for (const drawing of drawings) {
    const { jid } = drawing;
    const [adds, removes] = [(added[jid] ??= {}), (removed[jid] ??= new Set())];
    if ('removed' in drawing) {
      delete adds[drawing.removed];
      removes.add(drawing.removed);
    } else {
      adds[drawing.feature.id] = drawing.feature;
      removes.delete(drawing.feature.id);
    }
  }
  for (const jid of Object.keys(added)) {
    if (Object.keys(added[jid]).length > 0) dispatch(addFeatures(jid, added[jid]));
    if (removed[jid].size > 0) dispatch({ type: 'REMOVE_FEATURES', jid, features: [...removed[jid]] });
  }
};
