import type { ComponentType } from 'react';
import type { SelectedFeature } from '../../data/drawings/pageContract';
import type { ModalOption } from '../../data/view/modalMetadata';
import { showModal } from '../../data/view/slices';
import { i18n } from '../../i18n';
import { dispatch } from '../../store/access';
import { asking } from './asking';
import { handleDrawn, handleSelection, handleUpdates } from './editing';
import { FileWindow } from './files';
import { finding } from './finding';
import { imageOptions } from './imageOptions';
import { inspecting } from './inspecting';
import { layers } from './layers';
import { mapOptions } from './mapOptions';
import { offline } from './offline';
import { longPressMenu } from './places';
import { snapshots } from './snapshots';
import { toolBars } from './toolBars';
import { clearSelection, greetPage, hideToolbarMenus, setActiveTool, toolOf, type Toolbar } from './toolbar';

type Piece = ComponentType<{ toolbar: Toolbar }>;
type Press = (toolbar: Toolbar) => void;

/**
 * What a module of the toolbar tells the rest of it. One more joins like this: what it does are functions of the toolbar in a file of
 * its own, what it remembers is a field of `ToolbarState`, and the file exports a record of this type, which is named in `MODULES`:
 *
 *   export const finding: ToolbarModule = {
 *     events: { setSearchBounds: (toolbar, bounds) => toolbar.set({ bounds }) },
 *     bars: { searchAddress: SearchBar },
 *     leave: { searchAddress: resetAddressSearch },
 *     selection: { onSetHomeLocation: handleSetHomeLocation },
 *   };
 */
export type ToolbarModule = {
  /** What the page tells → who hears it. */
  events?: Record<string, (toolbar: Toolbar, ...values: any[]) => void>;
  /** Tool, without what it is for → the bar that it has of its own. */
  bars?: Record<string, Piece>;
  /** Tool → what the close button above its bar does. Without one it lets go of what is selected. */
  leave?: Record<string, Press>;
  /** Buttons for what is selected, by the names that the selection bar has for them. Those of nobody are not drawn. */
  selection?: Record<string, (toolbar: Toolbar, feature: SelectedFeature) => void>;
  /** Entries of the menu behind the options button, which is there as soon as it has any. */
  options?: Partial<Record<'map' | 'whiteboard', (toolbar: Toolbar) => ModalOption[]>>;
  /** Windows over the map. Each draws itself while it is open. */
  Windows?: Piece;
  /** Takes the place of the bars while it is open. */
  panel?: { isOpen: (toolbar: Toolbar) => boolean; Panel: Piece };
};

const core: ToolbarModule = {
  events: {
    loaded: greetPage,
    trackResource: (toolbar, id) => toolbar.call('trackResource', id || null),
    longPressMenu,
    handleSelection,
    handleUpdates,
    handleDrawn,
    setActiveTool,
    hideToolbarMenus,
    selectFeatureById: (toolbar, id) => toolbar.call('selectFeatureById', id),
  },
  Windows: FileWindow,
};

const MODULES: ToolbarModule[] = [core, toolBars, imageOptions, mapOptions, asking, finding, layers, offline, snapshots, inspecting];

const gather = <Key extends 'events' | 'bars' | 'leave' | 'selection'>(key: Key): NonNullable<ToolbarModule[Key]> =>
  Object.assign({}, ...MODULES.map((module) => module[key]));

const EVENTS = gather('events');
const LEAVE = gather('leave');
export const BARS = gather('bars');
export const SELECTION = gather('selection');
export const WINDOWS = MODULES.flatMap(({ Windows }) => Windows ?? []);
export const PANELS = MODULES.flatMap(({ panel }) => panel ?? []);

export const hasOptions = (toolbar: Toolbar) => MODULES.some(({ options }) => options?.[toolbar.host().type]);

export const openOptionsMenu = (toolbar: Toolbar) => {
  const entries = MODULES.flatMap(({ options }) => options?.[toolbar.host().type]?.(toolbar) ?? []);
  const options = entries.map((entry) => ({ ...entry, noIcon: true }));
  dispatch(showModal({ type: 'select', label: i18n.t('common:labels:options'), options }));
  hideToolbarMenus(toolbar);
};

/** Hands on what the page has told the screen. */
export const tell = (toolbar: Toolbar, event: string, ...values: unknown[]) => EVENTS[event]?.(toolbar, ...values);

/** The close button of the strip above the bars. */
export const handleCloseInfo = (toolbar: Toolbar) => (LEAVE[toolOf(toolbar)] ?? clearSelection)(toolbar);
