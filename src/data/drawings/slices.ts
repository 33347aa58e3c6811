import { mapValues } from '../../core/utils';
import { slice } from '../../store/slice';
import type { MessageRecord } from '../chat/message';
import type { IntegrationGroup } from '../sets/types';
import type { AnnotationFeature } from './feature';
import type { LabelSettings, MapLayer, Position } from './pageContract';

/** A map or an image that is drawn on. */
export type WhiteboardRecord = {
  jid?: string;
  /** Only once all that is drawn on it has been loaded. */
  node?: string;
  /** The corners of its area: left, bottom, right, top. */
  extent?: [number, number, number, number];
  imageLayers?: { width: number; height: number; uri: string }[];
  imageUrl?: string;
  imageWidth?: number;
  imageHeight?: number;
  features?: Record<string, AnnotationFeature>;
  /** Whether all that is drawn on it has once been loaded. Single drawings can be here sooner. */
  drawings?: 'loaded' | 'failed';
  showLabels?: boolean;
};

/** The switch of the stamping tool lies among the records. */
export type Whiteboards = { [jid: string]: WhiteboardRecord } & { isStamping?: boolean };

/** A group of an outside service, with the service's number and kind. */
export type FeedGroup = IntegrationGroup & { integrationId: number; type: string };

/** How a map or image was left, and what was chosen to lie on it. */
export type WhiteboardView = {
  center?: Position;
  zoom?: number;
  /** A link names it by its id alone. */
  layer?: MapLayer | string;
  labelSettings?: LabelSettings;
  /** The device that the map follows, or "". */
  trackedResource?: string;
  /** Resource → the time at which its trail begins. */
  trackingTrails?: Record<string, string>;
  /** Layers of the department, and feature-layer objects of the set. */
  featureOverlays?: string[];
  featureLayerObjects?: string[];
  integrationOverlays?: Record<string, FeedGroup>;
  /** Departments whose people are shown. */
  externalDepts?: string[];
  /** Sets whose content lies over this map, each as a key. */
  otherGroupOverlays?: Record<'files' | 'locations' | 'annotations', Record<string, string>>;
};

export type FeatureLayer = { data: any; style: any; type: string };

type WhiteboardAction =
  | { type: 'UPDATE_WHITEBOARD'; jid: string; whiteboard: Record<string, WhiteboardRecord> }
  | { type: 'ADD_FEATURE'; jid: string; feature: AnnotationFeature }
  | { type: 'ADD_FEATURES'; jid: string; features: Record<string, AnnotationFeature> }
  | { type: 'UPDATE_FEATURES'; jid: string; features: Record<string, AnnotationFeature> }
  | { type: 'REMOVE_FEATURE'; jid: string; id: string }
  | { type: 'REMOVE_FEATURES'; jid: string; features: string[] }
  | { type: 'TOGGLE_STAMPING'; isStamping?: boolean }
  | { type: 'UNSYNC_STATE' }
  | { type: 'ADD_CHAT_MESSAGES'; messages: MessageRecord[] }
  | { type: 'RECEIVE_MESSAGES'; conversations: Record<string, MessageRecord[]> };

type ViewAction =
  | { type: 'SET_ACTIVE_WHITEBOARD'; uri: string }
  | { type: 'UPDATE_ICON_PALETTES'; icons?: Record<string, any> }
  | { type: 'UPDATE_WHITEBOARD_VIEW'; jid: string; props: WhiteboardView }
  | { type: 'RESTORE_WHITEBOARD_VIEW'; state: Record<string, WhiteboardView> }
  | { type: 'FEATURE_LAYER_UPDATE'; payload: FeatureLayer & { id: string } };

const empty = () => ({});

const withFeatures = (current: Whiteboards, jid: string, features: Record<string, AnnotationFeature>): Whiteboards => ({
  ...current,
  [jid]: { ...current[jid], features: { ...current[jid]?.features, ...features } },
});

const withoutFeatures = (current: Whiteboards, jid: string, ids: string[]): Whiteboards => {
  if (!current[jid]) return current;
  const features = { ...current[jid].features };
  for (const id of ids) delete features[id];
  return { ...current, [jid]: { ...current[jid], features } };
};

/** Pictures in the chat can be drawn on, too. */
const withPictures = (current: Whiteboards, messages: MessageRecord[]) => {
  const pictures = messages.flatMap(({ attachment, attachmentInfo }): [string, WhiteboardRecord][] => {
    const jid = typeof attachment === 'object' ? attachment?.jid : attachment;
    if (!jid || !attachmentInfo) return [];
    const { uri, width = 0, height = 0 } = attachmentInfo;
    return [[jid, { ...current[jid], extent: [0, 0, width, height], imageUrl: uri }]];
  });
  return pictures.length ? { ...current, ...Object.fromEntries(pictures) } : current;
};

/** What others draw while the connection is lost is not pushed. With the next one, what has failed is asked for again. */
const unloaded = (current: Whiteboards) =>
  mapValues(current, (board) => {
    if (typeof board !== 'object') return board;
    return { ...board, node: undefined, drawings: board.drawings === 'loaded' ? board.drawings : undefined };
  }) as Whiteboards;

export const whiteboards = slice<Whiteboards, WhiteboardAction>({ isStamping: false } as Whiteboards, {
  UPDATE_WHITEBOARD: (current, { jid, whiteboard }) => {
    const drawings = whiteboard[jid].features ? 'loaded' : (current[jid]?.drawings ?? 'failed');
    return { ...current, [jid]: { showLabels: true, ...current[jid], ...whiteboard[jid], drawings } };
  },
  ADD_FEATURE: (current, { jid, feature }) => withFeatures(current, jid, { [feature.id]: feature }),
  ADD_FEATURES: (current, { jid, features }) => withFeatures(current, jid, features),
  UPDATE_FEATURES: (current, { jid, features }) => withFeatures(current, jid, features),
  REMOVE_FEATURE: (current, { jid, id }) => withoutFeatures(current, jid, [id]),
  REMOVE_FEATURES: (current, { jid, features }) => withoutFeatures(current, jid, features),
  TOGGLE_STAMPING: (current, { isStamping = !current.isStamping }) => ({ ...current, isStamping }) as Whiteboards,
  ADD_CHAT_MESSAGES: (current, { messages }) => withPictures(current, messages),
  RECEIVE_MESSAGES: (current, { conversations }) => withPictures(current, Object.values(conversations).flat()),
  UNSYNC_STATE: unloaded,
  CLEAR_STATE: empty,
});

export const activeWhiteBoard = slice<string, ViewAction>('', { SET_ACTIVE_WHITEBOARD: (_, { uri }) => uri, CLEAR_STATE: () => '' });

export const iconPalettes = slice<Record<string, any>, ViewAction>(
  {},
  { UPDATE_ICON_PALETTES: (current, { icons }) => ({ ...current, ...icons }) },
);

export const whiteboardViews = slice<Record<string, WhiteboardView>, ViewAction>(
  {},
  {
    UPDATE_WHITEBOARD_VIEW: (current, { jid, props }) => ({ ...current, [jid]: { ...current[jid], ...props } }),
    RESTORE_WHITEBOARD_VIEW: (_, action) => action.state,
    CLEAR_STATE: empty,
  },
);

export const featureLayers = slice<Record<string, FeatureLayer>, ViewAction>(
  {},
  {
    FEATURE_LAYER_UPDATE: (current, { payload: { id, ...layer } }) => ({ ...current, [id]: { ...current[id], ...layer } }),
    CLEAR_STATE: empty,
  },
);

const action = <A extends WhiteboardAction | ViewAction>(record: A) => record;

/** One without drawings tells that they cannot be had. */
export const updateWhiteboard = (jid: string, whiteboard: WhiteboardRecord) =>
  action({ type: 'UPDATE_WHITEBOARD', jid, whiteboard: { [jid]: whiteboard } });
export const addFeature = ({ jid, feature }: { jid: string; feature: AnnotationFeature }) => action({ type: 'ADD_FEATURE', jid, feature });
/** Those that have been pushed together. An open map is told of them as of single ones. */
export const addFeatures = (jid: string, features: Record<string, AnnotationFeature>) => action({ type: 'ADD_FEATURES', jid, features });
export const removeFeature = ({ jid, id }: { jid: string; id: string }) => action({ type: 'REMOVE_FEATURE', jid, id });
export const toggleStamping = (isStamping?: boolean) => action({ type: 'TOGGLE_STAMPING', isStamping });

export const setActiveWhiteBoard = (jid: string) => action({ type: 'SET_ACTIVE_WHITEBOARD', uri: jid });
export const updateIconPalettes = (icons?: Record<string, any>) => action({ type: 'UPDATE_ICON_PALETTES', icons });
export const restoreWhiteboardView = (state: Record<string, WhiteboardView>) => action({ type: 'RESTORE_WHITEBOARD_VIEW', state });
