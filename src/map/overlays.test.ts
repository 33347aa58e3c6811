/*
 * Checks through the app's store that overlaysOf returns the same object while only the center of
 * the view changes, and drops a layer whose node has moved under a recycle bin.
 */
import { AppStore } from '../root/store';
import { overlaysOf } from './overlays';

const { dispatch, getState } = AppStore;
/**
 * SET is the group and LAYER the object of drawings; ROOT and BIN are node ids in the group's
 * tree.
 */
const [SET, LAYER, ROOT, BIN] = ['g1@group.h', '7@object.h', 10, 11];

test('a layer of drawings stays as it is while the map moves, and goes when somebody deletes it', () => {
  // A path runs from the node itself up to the root, so (12, BIN, ROOT) puts node 12 in the bin.
  const moveTo = (...tree_path: number[]) => {
    const layer = { jid: LAYER, name: 'Hydrants', type: 'application/x-vnd.ostrevan.featureslayer' };
    const bin = { jid: '8@object.h', type: 'folder', is_recycle_bin: true, nodes: [{ nodeId: BIN, owner: SET, tree_path: [BIN, ROOT] }] };
    const nodes = [{ nodeId: tree_path[0], parentNodeId: tree_path[1], owner: SET, tree_path }];
    dispatch({ type: 'UPDATE_OBJECTS', objects: { [LAYER]: { ...layer, nodes }, [bin.jid]: bin } } as never);
  };
  const changeView = (props: object) => dispatch({ type: 'UPDATE_WHITEBOARD_VIEW', jid: SET, props } as never);
  dispatch({ type: 'UPDATE_GROUPS', groups: { [SET]: { jid: SET, type: 'group', rootNodeId: ROOT } } } as never);
  dispatch({ type: 'TOGGLE_ACTIVE_GROUP', jid: SET } as never);
  dispatch({ type: 'FEATURE_LAYER_UPDATE', payload: { id: LAYER, data: { features: [] }, style: {}, type: 'kml' } } as never);
  moveTo(12, ROOT);
  changeView({ featureLayerObjects: [LAYER] });
  const before = overlaysOf(getState());
  expect(before[LAYER]).toMatchObject({ protocol: 'geojson' });
  changeView({ center: [4.9, 52.3] });
  // toBe compares identity: an equal but newly built object would fail here.
  expect(overlaysOf(getState())).toBe(before);
  // The view still lists the layer; its new path alone takes it off the map.
  moveTo(12, BIN, ROOT);
  expect(overlaysOf(getState())).toEqual({});
});
