import type { AnnotationFeature } from './feature';
import type { LayerKind } from './layers';
import type { PresentationConfig } from './mapPresentation';

// What the app and its two pages say to each other: the map, and an image that is drawn on.

/** Longitude and latitude on the map; on an image its own units, y upwards. */
export type Position = [x: number, y: number];
export type Extent = [left: number, bottom: number, right: number, top: number];

type TileAccess = { url?: string; maxExtent?: Extent; minZoom?: number; maxZoom?: number };

/** A layer of a department's map, as the server describes it. */
export type MapLayer = {
  id: string;
  name: string;
  isBaseLayer?: boolean;
  isDefault?: boolean;
  /** For high-density screens. */
  hd?: boolean;
  protocol: 'xyz' | 'geojson';
  projection: string;
  supported_projections?: Record<string, string>;
  /** Whether the tiles come through the server. */
  isProxy?: boolean;
  options: { proxy?: TileAccess; direct?: TileAccess };
  /** Of the ground of an outside map: that map. */
  esriIntegrationId?: string;
};

/** A map of an outside service: its own ground, and what can be laid over it. */
export type OutsideMap = { mapId: string; title: string; baseMap: MapLayer; featureLayers: MapLayer[] };

/** The content of a feature-layer object, laid over the map. */
export type GeoOverlay = { id: string; projection: 'EPSG:4326'; protocol: 'geojson'; style?: unknown; geojson?: unknown };

/** The labels of a category are hidden, except those of the named ones; or shown, except those. */
export type LabelSettings = Record<string, { hidden: boolean; individual: string[] } | undefined>;

export type WhiteboardImage = {
  width?: number;
  height?: number;
  extent?: Extent;
  layers?: { width: number; height: number; uri: string }[];
  url?: string;
  /** A data address. */
  imageBase64: string;
};

/** Set on a page's window, in this order, before it starts. */
export interface PageGlobals {
  meJid: string;
  meResource: string;
  prefUnits?: string;
  server: string;
  proxyOrigin: string;
  zoom?: number;
  center?: Position;
  /** JSON text of a `MapLayer`. */
  layer?: string;
  showLabels?: boolean;
  /** JSON text of `LabelSettings`. */
  labelSettings: string;
  homeLocation: Position;
  resolution?: number;
  platform: string;
  osver: string;
  gridOrigin: string;
  /** JSON text of a `PresentationConfig`. */
  presentation: string;
  /** What a page says of a layer that does not come. */
  failedToLoad: string;
}

/** How many tiles each zoom level has. "-1" is what describes the layer itself. */
export type ZoomTileCounts = Record<string, number>;
export type Storage = { usage?: number; quota?: number };
/** What describes the layer counts like a tile of its own level. */
export const METADATA = '-1';
/** Tiles that have come, were there before, and could not be had. */
export type TileProgress = [done: number, existing: number, failed: number];

export const OfflineViewState = { ERROR: -1, PENDING: 0, DOWNLOADING: 1, DOWNLOADED: 2, CANCELLED: 3 } as const;

/** A part of the map that the page keeps for use without a network. */
export type OfflineViewInfo = {
  id: string;
  name: string;
  layerId: string;
  created: string;
  extent: Extent;
  projection: string;
  zoomTileCounts: ZoomTileCounts;
  state: number;
  upToZoomLevel: number;
};

/** The letters of a text, in pixels. Drawings and operations name the first as 1. */
export const TEXT_SIZES = [16, 26, 46];

/** What a page does when it is told to, as members of its `bridge`. */
export interface PageOperations {
  createFeature(item: [id: string, ...props: unknown[]]): void;
  updateFeature(change: [id: string, props: unknown[]]): void;
  removeFeature(id: string): void;
  selectFeatureById(id: string, layerId?: string): void;
  clearSelection(): void;
  addOverlayLayer(layer: MapLayer | GeoOverlay): void;
  setTextSize(size: number): void;
  setGridSize(cells: number): void;
  setLineWidthSize(pixels: number): void;
  setLineStartType(ending: number): void;
  setLineEndType(ending: number): void;
  /** Icon address → data address. Replaces the whole table. */
  setIconData(icons: Record<string, string>): void;
  setTool(name: string): void;
  setText(text: string): void;
  setColor(colour: string): void;
  setFillColor(colour: string): void;
  setIcon(address: string): void;
  removeLastPoint(): void;
  finishDrawing(): void;
  /** JSON text of `LabelSettings`. */
  setLabelSettings(settings: string): void;
  onTakeSnapshot(): void;
  onDownloadSnapshot(): void;
}

export interface MapOperations extends PageOperations {
  setLayer(layer: MapLayer): void;
  removeOverlayLayer(id: string): void;
  updateFeatureLayerObject(layer: { id: string; data?: unknown; style?: unknown }): void;
  setPresentation(config: PresentationConfig): void;
  setBroadcasterId(jid: string | null): void;
  addIconData(icons: Record<string, string>): void;
  /** "integration:group" → the icon's file, one character for each byte. */
  setIntegrationIcons(icons: Record<string, string>): void;
  removeMarker(id: string): void;
  getSearchBounds(): void;
  createOfflineView(): void;
  downloadOfflineView(wanted: { name: string; zoomTileCounts: ZoomTileCounts }): void;
  cancelDownloadOfflineView(): void;
  getOfflineViews(): void;
  deleteOfflineView(view: { id: string }): void;
  deleteOfflineViews(): void;
  panToCoordinates(place: Position, zoom?: number, resolution?: number): void;
  trackResource(id: string | null): void;
  getResolution(): void;
}

export interface WhiteboardOperations extends PageOperations {
  setImageData(image: WhiteboardImage): void;
  zoomToFit(): void;
  zoomToOriginal(): void;
}

/** They take their arguments as they are. Every other operation takes the JSON text of each. */
export const PLAIN_OPERATIONS: ReadonlySet<string> = new Set<keyof MapOperations | keyof WhiteboardOperations>([
  ...(['setTool', 'setText', 'setColor', 'setFillColor', 'setIcon', 'removeLastPoint', 'finishDrawing', 'setLabelSettings'] as const),
  ...(['onTakeSnapshot', 'onDownloadSnapshot', 'panToCoordinates', 'trackResource', 'getResolution'] as const),
  ...(['zoomToFit', 'zoomToOriginal'] as const),
]);

/** The drawing surface, which is called directly. */
export interface Surface {
  view: { getZoom(): number | undefined };
  /** Everything that lies on it, by id. */
  items: ReadonlyMap<string, { id: string; type: string }>;
  renderLookup(place: Position, label: string, address: string): void;
  renderSelectionMarker(place: Position, label?: string): void;
  renderHome(place: Position, label: string, onRequest?: boolean): void;
}

export type SelectedFeature = AnnotationFeature & { label: string; layer: { id: string; type: LayerKind; remote: boolean } };

/** What a page tells. */
export type PageMessage =
  | { type: 'loaded' | 'touch' | 'feedback' }
  | { type: 'notify'; msg: string }
  | { type: 'feature'; feature: AnnotationFeature }
  | { type: 'view'; props: { center: Position; zoom: number; layer?: string } }
  | { type: 'coords'; coords: Position; resolution?: number }
  | { type: 'selection'; features: SelectedFeature[] }
  | { type: 'updatedFeatures'; features: { type: 'FeatureCollection'; features: Partial<AnnotationFeature>[] } }
  | { type: 'takeSnapshot' | 'downloadSnapshot'; imageData: string }
  | { type: 'handleResolution'; resolution: number }
  | { type: 'longPress'; coords: Position; resolution: number }
  | { type: 'metersPerPixel'; metersPerPixel: number }
  | { type: 'setSearchBounds'; info?: { radius: number; bbox: Extent } }
  | {
      type: 'offlineViewCreated';
      layerId: string;
      projection: string;
      extent: Extent;
      zoomTileCounts: ZoomTileCounts;
      storage: Storage;
    }
  | {
      type: 'offlineViewDownloadProgress';
      download: { totalProgress: TileProgress; progress: Record<string, TileProgress> };
      storage: Storage;
    }
  | { type: 'offlineViewDownloadCompleted'; viewId: string; name: string; state: number }
  | { type: 'offlineViews'; info?: OfflineViewInfo[] };
