import { pickBy } from '../../core/utils';
import { without } from '../../core/without';
import { slice } from '../../store/slice';
import { withoutLeft, type MyAffiliationAction } from '../sets/records';
import type { Download } from '../transfers/downloadService';
import type { NodeId, RetractedNode } from './types';

export type Carousel = { files: NodeId[]; index: number; isSwipeMode: boolean };
type Downloads = { tasks: string[]; details: Record<string, Download> };
type NodeLists = Record<string, NodeId[]>;

type FileAction =
  | { type: 'SET_INITIAL_FILES'; files: Record<string, string[]> }
  | { type: 'UPDATE_FILES'; nodeId: NodeId; files: string[] }
  | { type: 'RETRACT_NODES'; payload: { nodes: RetractedNode[] } }
  | { type: 'SET_FILE_NAME_COUNT'; fileNameCount: number }
  | { type: 'UPDATE_GEOTAG_SETTINGS'; data: string }
  | { type: 'SET_FILE_SORT_TYPE'; sortType: string }
  | { type: 'FILE_MANAGER_NAV/UPDATE'; payload: { setJid: string; routeId: string; nodeId: number } };

type NewFileAction =
  | { type: 'SET_TRACKED_NODES'; data: NodeLists }
  | { type: 'TRACK_CONTAINER'; data: string }
  | { type: 'TRACK_NEW_NODE'; data: { owner: string; nodeId: NodeId } }
  | { type: 'UNTRACK_NEW_NODES'; payload: { nodes: RetractedNode[] } }
  | { type: 'RETRACT_NODES'; payload: { nodes: RetractedNode[] } }
  | { type: 'CLEAR_NEW_FILE_NODES'; data: { groupJid: string } }
  | { type: 'CLEAR_ALL_NEW_FILES' }
  | MyAffiliationAction;

type CarouselAction =
  | { type: 'CREATE_CAROUSEL'; data: { files: NodeId[]; file: NodeId } }
  | { type: 'NAVIGATE_PREV_CAROUSEL'; data: number }
  | { type: 'NAVIGATE_NEXT_CAROUSEL'; data: number }
  | { type: 'TOGGLE_SWIPE_MODE'; data: boolean | null }
  | { type: 'CLEAR_CAROUSEL' };

type DownloadAction =
  | { type: 'DOWNLOAD/ADD'; payload: { id: string; download: Download } }
  | { type: 'DOWNLOAD/UPDATE'; payload: { id: string; download: Partial<Download> } }
  | { type: 'DOWNLOAD/DELETE'; payload: { id: string } };

const empty = () => ({});

/** All in one pass: a set that is left can have twenty thousand places. */
const withoutFolders = (current: Record<string, string[]>, nodes: RetractedNode[]) => {
  const gone = new Set(nodes.map(([nodeId]) => String(nodeId)).filter((nodeId) => nodeId in current));
  return gone.size > 0 ? pickBy(current, (_, nodeId) => !gone.has(nodeId)) : current;
};

/** Folder → the objects known to lie in it, in the order in which they were first seen. */
export const files = slice<Record<string, string[]>, FileAction>(
  {},
  {
    SET_INITIAL_FILES: (current, action) => ({ ...current, ...action.files }),
    UPDATE_FILES: (current, action) => ({ ...current, [action.nodeId]: [...(current[action.nodeId] ?? []), ...action.files] }),
    RETRACT_NODES: (current, { payload }) => withoutFolders(current, payload.nodes),
    CLEAR_STATE: empty,
  },
);

const unique = <T>(list: T[]) => [...new Set(list)];

const untracked = (current: NodeLists, { payload }: { payload: { nodes: RetractedNode[] } }) =>
  payload.nodes.reduce((lists, [nodeId, [, owner = '']]) => {
    if (!lists[owner]?.includes(nodeId)) return lists;
    const left = lists[owner].filter((id) => id !== nodeId);
    return left.length ? { ...lists, [owner]: left } : without(lists, owner);
  }, current);

/** Set → the places of files in it that I have not seen. An empty list stands for news that is not known by name yet. */
export const newFiles = slice<NodeLists, NewFileAction>(
  {},
  {
    SET_TRACKED_NODES: (current, { data }) => {
      const next = { ...current };
      for (const [owner, given] of Object.entries(data)) {
        const nodes = unique([...given, ...(current[owner] ?? [])]);
        if (nodes.length) next[owner] = nodes;
        else delete next[owner];
      }
      return next;
    },
    TRACK_CONTAINER: (current, { data }) => ({ ...current, [data]: unique(current[data] ?? []) }),
    TRACK_NEW_NODE: (current, { data: { owner, nodeId } }) => ({ ...current, [owner]: [...(current[owner] ?? []), nodeId] }),
    UNTRACK_NEW_NODES: untracked,
    RETRACT_NODES: untracked,
    CLEAR_NEW_FILE_NODES: (current, { data }) => without(current, data.groupJid),
    UPDATE_MY_AFFILIATION: withoutLeft,
    CLEAR_ALL_NEW_FILES: empty,
    CLEAR_STATE: empty,
  },
);

/** Numbers the names of captured files. */
export const fileNameCount = slice<number, FileAction>(1, { SET_FILE_NAME_COUNT: (_, action) => action.fileNameCount });
export const geotagSettings = slice<string | null, FileAction>(null, { UPDATE_GEOTAG_SETTINGS: (_, { data }) => data });
export const fileSortType = slice<string, FileAction>('alpha', { SET_FILE_SORT_TYPE: (_, { sortType }) => sortType });

/** Set → file tab → the folder that it last showed. */
export const fileManagerNav = slice<Record<string, Record<string, number>>, FileAction>(
  {},
  {
    'FILE_MANAGER_NAV/UPDATE': (current, { payload: { setJid, routeId, nodeId } }) => ({
      ...current,
      [setJid]: { ...current[setJid], [routeId]: nodeId },
    }),
    CLEAR_STATE: empty,
  },
);

const moveTo = (current: Carousel | null, index: number) =>
  current && index >= 0 && index < current.files.length ? { ...current, index, isSwipeMode: true } : current;

/** The whiteboards that can be swiped through, and the one that is shown. */
export const carousel = slice<Carousel | null, CarouselAction>(null, {
  CREATE_CAROUSEL: (_, { data }) => ({ files: data.files, index: data.files.indexOf(data.file), isSwipeMode: true }),
  NAVIGATE_PREV_CAROUSEL: (current, { data }) => moveTo(current, data - 1),
  NAVIGATE_NEXT_CAROUSEL: (current, { data }) => moveTo(current, data + 1),
  TOGGLE_SWIPE_MODE: (current, { data }) => current && { ...current, isSwipeMode: data ?? !current.isSwipeMode },
  CLEAR_CAROUSEL: () => null,
});

const NO_DOWNLOADS: Downloads = { tasks: [], details: {} };

export const downloads = slice<Downloads, DownloadAction>(NO_DOWNLOADS, {
  'DOWNLOAD/ADD': ({ tasks, details }, { payload: { id, download } }) => ({
    tasks: unique([...tasks, id]),
    details: { ...details, [id]: download },
  }),
  'DOWNLOAD/UPDATE': (current, { payload: { id, download } }) =>
    current.tasks.includes(id) ? { ...current, details: { ...current.details, [id]: { ...current.details[id], ...download } } } : current,
  'DOWNLOAD/DELETE': ({ tasks, details }, { payload: { id } }) => ({
    tasks: tasks.filter((task) => task !== id),
    details: without(details, id),
  }),
  CLEAR_STATE: () => NO_DOWNLOADS,
});

const action = <A extends FileAction | NewFileAction | CarouselAction>(record: A) => record;

export const updateFiles = (nodeId: NodeId, jids: string[]) => action({ type: 'UPDATE_FILES', nodeId, files: jids });
export const setInitialFiles = (lists: Record<string, string[]>) => action({ type: 'SET_INITIAL_FILES', files: lists });
export const setFileSortType = (sortType: string) => action({ type: 'SET_FILE_SORT_TYPE', sortType });
export const updateGeotagSettings = (choice: string) => action({ type: 'UPDATE_GEOTAG_SETTINGS', data: choice });
export const setFileNameCount = (count: number) => action({ type: 'SET_FILE_NAME_COUNT', fileNameCount: count });

export const trackContainer = (owner: string) => action({ type: 'TRACK_CONTAINER', data: owner });
export const setTrackedNodes = (lists: NodeLists) => action({ type: 'SET_TRACKED_NODES', data: lists });
export const untrackNewNodes = (nodes: RetractedNode[]) => action({ type: 'UNTRACK_NEW_NODES', payload: { nodes } });
export const clearNewFiles = (groupJid: string) => action({ type: 'CLEAR_NEW_FILE_NODES', data: { groupJid } });
export const clearAllNewFiles = () => action({ type: 'CLEAR_ALL_NEW_FILES' });

export const createCarousel = (nodeIds: NodeId[], shown: NodeId) =>
  action({ type: 'CREATE_CAROUSEL', data: { files: nodeIds, file: shown } });
export const navigatePrevCarousel = (index: number) => action({ type: 'NAVIGATE_PREV_CAROUSEL', data: index });
export const navigateNextCarousel = (index: number) => action({ type: 'NAVIGATE_NEXT_CAROUSEL', data: index });
export const toggleSwipeMode = (on: boolean | null = null) => action({ type: 'TOGGLE_SWIPE_MODE', data: on });
export const clearCarousel = () => action({ type: 'CLEAR_CAROUSEL' });
