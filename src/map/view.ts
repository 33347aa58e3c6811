import { naturalSort } from '../core/utils';
import type { MapLayer, OutsideMap, Position } from '../data/drawings/pageContract';
import type { WhiteboardView } from '../data/drawings/slices';
import { activeWorkspace } from '../data/sets/workspaceSelectors';
import type { SetRecord } from '../data/sets/types';
import { createSelector } from '../store/createSelector';
import type { State } from '../store/access';

const department = ({ depts, defaultDept }: State): SetRecord | undefined => depts[defaultDept];

const NONE: MapLayer[] = [];
const departmentLayers = (state: State) => department(state)?.mapLayers ?? NONE;

export const baseLayers = createSelector([departmentLayers], (layers) => layers.filter(({ isBaseLayer }) => isBaseLayer));

/** Those that lie over the ground of a map, by their names. */
export const overlaysAmong = (layers: readonly MapLayer[]) =>
  layers.filter(({ isBaseLayer }) => !isBaseLayer).sort((a, b) => naturalSort(a.name, b.name));

const currentOutsideMap = ({ activeGroups, whiteboardViews }: State) => {
  const layer = whiteboardViews[activeGroups[0]]?.layer;
  return typeof layer === 'object' ? layer.esriIntegrationId : undefined;
};

/** The ground of a map that an outside service offers. */
export const outsideGround = ({ baseMap, mapId }: OutsideMap): MapLayer => ({
  ...baseMap,
  protocol: baseMap.protocol ?? 'xyz',
  esriIntegrationId: mapId,
});

/**
 * Everything that the active set's map can show: the department's layers, the grounds of the set's outside maps, and what can lie over
 * the one that is shown.
 */
export const mapLayers = createSelector([departmentLayers, activeWorkspace, currentOutsideMap], (layers, workspace, current) => {
  const outside = (workspace?.esri_maps ?? []).flatMap((map): MapLayer[] => [
    outsideGround(map),
    ...(map.mapId === current ? (map.featureLayers ?? []) : []),
  ]);
  return [...new Map([...layers, ...outside].reverse().map((layer) => [layer.id, layer])).values()].reverse();
});

const isPlace = (set?: SetRecord) => !!set?.latitude && !!set.longitude;

/** Where the active set is at home, else its department. */
export const homeLocation = createSelector([activeWorkspace, department], (workspace, dept): Position => {
  const home = [workspace, dept].find(isPlace);
  return [Number(home?.longitude ?? 0), Number(home?.latitude ?? 0)];
});
export const homeResolution = (state: State) => activeWorkspace(state)?.resolution ?? department(state)?.resolution;

const NEW: WhiteboardView = {};
/** What this device remembers of the active set's map. */
export const storedView = (state: State) => state.whiteboardViews[activeWorkspace(state)?.jid ?? ''] ?? NEW;

export type MapView = WhiteboardView & { center: Position; layer?: MapLayer; trackedResource: string };

/** How the map of the active set was left, or how it opens for the first time. */
export const mapView = createSelector(
  [activeWorkspace, (state) => state.whiteboardViews, baseLayers, mapLayers, homeLocation],
  (workspace, views, bases, layers, home): MapView => {
    const stored = views[workspace?.jid ?? ''];
    const standard = bases.find(({ isDefault, hd }) => isDefault || hd === undefined);
    // A link names a layer by its id alone, and one that was chosen once may be gone.
    const id = typeof stored?.layer === 'object' ? stored.layer.id : stored?.layer;
    const chosen = layers.find((layer) => layer.id === id);
    return { trackedResource: '', ...stored, center: stored?.center ?? home, layer: chosen ?? standard };
  },
);
