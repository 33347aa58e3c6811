import { useSyncExternalStore } from 'react';
import { shallowEqual } from 'react-redux';
import type { AnnotationFeature } from '../../data/drawings/feature';
import type { SelectedFeature } from '../../data/drawings/pageContract';
import { TOOL_TYPE, toolOf as toolNamed } from '../../data/drawings/tools';
import type { AskingState } from './asking';
import type { FindingState } from './finding';
import type { InspectingState } from './inspecting';
import type { LayersState } from './layers';
import type { OfflineState } from './offline';
import type { CoordinateMenu } from './places';
import { createListeners } from '../../platform/subscription';
import { pageCall, type Operations } from '../pages';

export { TOOL_TYPE };

type Drawings = Record<string, AnnotationFeature>;
/** The drawings of a change as it found and as it left them. Before one is drawn it is not there, nor after it has been deleted. */
export type Step = { before: Drawings; after: Drawings };

/** One at a time lies over the map. */
type MapWindow =
  | 'trackingMode'
  | 'tracking'
  | 'findUser'
  | 'findFile'
  | 'remoteLayers'
  | 'layerObjects'
  | 'groupOverlays'
  | 'departments'
  | 'createOfflineView'
  | 'offlineMaps';

type ModuleState = AskingState & FindingState & InspectingState & LayersState & OfflineState;

type ToolbarState = ModuleState & {
  currentTool: string;
  /** How often the hand has taken a tool, or the notes of a drawing. */
  taken: number;
  /** As the page has reported it; `selectionOf` gives it as it stands. */
  selection: SelectedFeature[];

  // How the next drawing will look.
  penColor: string;
  fillColor: string;
  currentIcon?: string;
  textSize: number;
  gridSize: number;
  lineWidth: number;
  lineStart: number;
  lineEnd: number;

  // What is open.
  showAnnotations: boolean;
  showIconPalette: boolean;
  showNotesMenu: boolean;
  lineStylePalette: boolean;
  /** What takes the last changes back, the newest last. */
  steps: Step[];
  /** Of the point on which a finger has rested. */
  coordinateMenu?: CoordinateMenu;
  /** The object that is being looked at. */
  openFile?: string;
  /** What a menu has opened. */
  window?: MapWindow;
};

const CLOSED = { showAnnotations: false, showIconPalette: false, showNotesMenu: false, lineStylePalette: false };

const START: ToolbarState = {
  currentTool: TOOL_TYPE.PAN,
  taken: 0,
  selection: [],
  penColor: '#0000FF',
  fillColor: '#00000040',
  textSize: 1,
  gridSize: 4,
  lineWidth: 4,
  lineStart: 1,
  lineEnd: 1,
  ...CLOSED,
  steps: [],
};

/** The screen on which a toolbar lies. */
export type ToolbarHost = {
  type: 'map' | 'whiteboard';
  /** The whiteboard whose drawings are edited. */
  jid: string;
  /** Whose view is changed: the set's on a map, the image's own on an image. */
  view: string;
  injectScript: (script: string) => void;
  addIconData: (icons: Record<string, string>) => void;
  /** A layer that the view no longer names stays until the map is opened anew. */
  keepOverlay?: (id: string) => void;
  /** Has the server tell what it knows of these, until the next call. */
  askForMetadata?: (ids: string[]) => void;
};

/**
 * The tools of a map or an image: one object, which keeps what the hand is about to do and speaks to the page. All that can be done
 * with it are functions that take it, in the modules beside this file. `modules.ts` shows how one more joins.
 */
export const createToolbar = (first: ToolbarHost) => {
  const changed = createListeners<void>();
  let host = first;
  let state = START;
  let isOpen = true;
  return {
    /** Whether its screen still shows it. What comes late does nothing any more. */
    isOpen: () => isOpen,
    setOpen: (open: boolean) => {
      isOpen = open;
    },
    host: () => host,
    /** Another image, or a page that has started anew. */
    moveTo: (next: ToolbarHost) => {
      host = next;
    },
    state: () => state,
    set: (change: Partial<ToolbarState>) => {
      const next = { ...state, ...change };
      // Each touch of the map closes what is open, and mostly nothing is.
      if (shallowEqual(next, state)) return;
      state = next;
      changed.emit();
    },
    watch: (listener: () => void) => changed.add(listener).remove,
    /** Calls an operation of the page. */
    call: <Name extends keyof Operations>(name: Name, ...values: Parameters<Operations[Name]>) =>
      host.injectScript(pageCall(name, ...values)),
  };
};
export type Toolbar = ReturnType<typeof createToolbar>;

export const useToolbarState = (toolbar: Toolbar) => useSyncExternalStore(toolbar.watch, toolbar.state);

/** The tool without what it is for. */
export const toolOf = (toolbar: Toolbar) => toolNamed(toolbar.state().currentTool);

export const hideToolbarMenus = (toolbar: Toolbar) => toolbar.set(CLOSED);

export const setActiveTool = (toolbar: Toolbar, currentTool: string) => {
  toolbar.set({ currentTool, taken: toolbar.state().taken + 1, ...CLOSED });
  toolbar.call('setTool', currentTool);
};

export const clearSelection = (toolbar: Toolbar) => {
  toolbar.call('clearSelection');
  toolbar.set({ selection: [], showNotesMenu: false, lineStylePalette: false });
};

/** Nothing is held any more, and a finger moves the map. */
export const resetTool = (toolbar: Toolbar) => {
  clearSelection(toolbar);
  setActiveTool(toolbar, TOOL_TYPE.PAN);
};

/** A page that has just started knows none of this. */
export const greetPage = (toolbar: Toolbar) => {
  const { currentTool, penColor, fillColor, textSize, gridSize, lineWidth, lineStart, lineEnd } = toolbar.state();
  toolbar.call('setColor', penColor);
  toolbar.call('setFillColor', fillColor);
  toolbar.call('setTextSize', textSize);
  toolbar.call('setGridSize', gridSize);
  toolbar.call('setLineWidthSize', lineWidth);
  toolbar.call('setLineStartType', lineStart);
  toolbar.call('setLineEndType', lineEnd);
  toolbar.call('setTool', currentTool);
};
