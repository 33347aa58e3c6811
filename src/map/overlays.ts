import { weakMapMemoize } from 'reselect';
import type { GeoOverlay, MapLayer } from '../data/drawings/pageContract';
import type { FeatureLayer } from '../data/drawings/slices';
import { leadsToBin } from '../data/files/isInBin';
import type { ObjectIndex } from '../data/files/objectIndex';
import { FEATURE_LAYER } from '../data/files/objectTypes';
import { indexedObjects } from '../data/files/selectors';
import type { NodeId } from '../data/files/types';
import { activeWorkspace } from '../data/sets/workspaceSelectors';
import { createSelector } from '../store/createSelector';
import { mapLayers, storedView } from './view';

type Place = { type: string; tree_path: NodeId[] };

/** Whether this is a layer of drawings that nobody has deleted. */
export const isKeptLayer = ({ type, tree_path }: Place, index: ObjectIndex) => type === FEATURE_LAYER && !leadsToBin(tree_path, index);

/** The same record while the layer holds the same. The page draws each new one afresh, and lets go what is selected of it. */
const overlayOf = weakMapMemoize(({ style, data }: FeatureLayer, id: string): GeoOverlay => ({
  id,
  projection: 'EPSG:4326',
  protocol: 'geojson',
  style,
  geojson: data,
}));

/** What is laid over the map by choice, by its id: layers of the department, and feature-layer objects of the set. */
export const overlaysOf = createSelector(
  [activeWorkspace, storedView, mapLayers, (state) => state.featureLayers, (state) => state.objects, indexedObjects],
  (workspace, { featureOverlays = [], featureLayerObjects = [] }, layers, features, objects, index) => {
    const isThere = (jid: string) => {
      const { type = '', nodes = [] } = objects.get(jid) ?? {};
      const isOwn = (node: Pick<Place, 'tree_path'>) => String(node.tree_path.at(-1)) === String(workspace?.rootNodeId);
      return nodes.some((node) => isOwn(node) && isKeptLayer({ type, tree_path: node.tree_path }, index));
    };
    const overlays: Record<string, MapLayer | GeoOverlay> = {};
    for (const layer of layers) if (featureOverlays.includes(layer.id)) overlays[layer.id] = layer;
    for (const jid of featureLayerObjects) if (features[jid]?.data && isThere(jid)) overlays[jid] = overlayOf(features[jid], jid);
    return overlays;
  },
);
