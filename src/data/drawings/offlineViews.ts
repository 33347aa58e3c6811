import type { Extent, OfflineViewInfo, Storage, TileProgress, ZoomTileCounts } from './pageContract';

/** What the page offers to keep, and how far it is with it. */
export type OfflineViewData = {
  layerId: string;
  layerName?: string;
  projection: string;
  extent: Extent;
  zoomTileCounts: ZoomTileCounts;
  storage?: Storage;
  name?: string;
  totalProgress?: TileProgress;
  progress?: Record<string, TileProgress>;
  state?: number;
};

/** The kept parts of the map, by the layer that they show. */
export type OfflineSection = { id: string; name: string; data: OfflineViewInfo[] };
