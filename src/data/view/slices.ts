/*
 * Holds small, separate pieces of view state, such as the open window, the theme and the current
 * tab. Each slice pairs a starting value with handlers keyed by action type, and what a handler
 * returns becomes the slice's next value. The functions at the end only build the action records;
 * nothing changes until a caller dispatches one.
 */
import { themes, type Theme, type ThemeName } from '../../core/themes';
import { slice } from '../../store/slice';
import type { ModalMetadata } from './modalMetadata';

type NavBarInfo = Record<string, unknown>;

/** The message at the top of a chat, and how much of it has been scrolled out. */
export type ReadingPlace = { id: string; hidden: number };

/**
 * Ties each type to its payload, which lets a handler read its own fields without a cast.
 * CLEAR_STATE is handled below though it is not listed, and no function here makes it.
 */
type UiAction =
  | { type: 'SET_KEYBOARD_MODAL_METADATA'; metadata: ModalMetadata | false }
  | { type: 'SET_CURRENT_THEME'; theme: ThemeName }
  | { type: 'DISPLAY_TOAST_MSG'; msg: string | false }
  | { type: 'HIDE_STATUS_BAR'; hideStatusBar: boolean }
  | { type: 'HIDE_COMMAND'; hideCommand: boolean }
  | { type: 'LOADING_SPINNER'; loading: boolean }
  | { type: 'SET_APP_FOREGROUND'; foreground: boolean }
  | { type: 'SET_SCROLL_Y'; group: string; scrollY: ReadingPlace | null }
  | { type: 'SET_NAV_BAR_INFO'; navBarInfo: NavBarInfo }
  | { type: 'SET_TAB'; tab: number };

/**
 * False means that no window is open. Hiding sends false through the same action as showing, so a
 * second window replaces the first and one hide is enough.
 */
export const modalMetadata = slice<ModalMetadata | false, UiAction>(false, {
  SET_KEYBOARD_MODAL_METADATA: (_, { metadata }) => metadata,
  CLEAR_STATE: () => false,
});
/**
 * The action carries a name, while the slice keeps the whole theme object, so readers need no
 * lookup.
 */
export const theme = slice<Theme, UiAction>(themes.dark, {
  SET_CURRENT_THEME: (_, action) => themes[action.theme],
  CLEAR_STATE: () => themes.dark,
});
export const toastMsg = slice<string | false, UiAction>(false, {
  DISPLAY_TOAST_MSG: (_, { msg }) => msg,
  CLEAR_STATE: () => false,
});
export const hideStatusBar = slice<boolean, UiAction>(false, {
  HIDE_STATUS_BAR: (_, action) => action.hideStatusBar,
  CLEAR_STATE: () => false,
});
export const tab = slice<number, UiAction>(0, { SET_TAB: (_, action) => action.tab, CLEAR_STATE: () => 0 });
export const hideCommand = slice<boolean, UiAction>(false, { HIDE_COMMAND: (_, action) => action.hideCommand });
export const loadingSpinner = slice<boolean, UiAction>(false, { LOADING_SPINNER: (_, { loading }) => loading, CLEAR_STATE: () => false });
export const appInForeground = slice<boolean, UiAction>(false, { SET_APP_FOREGROUND: (_, { foreground }) => foreground });
export const navBarInfo = slice<NavBarInfo, UiAction>({}, { SET_NAV_BAR_INFO: (_, action) => action.navBarInfo });
/**
 * Copies the record, so the places of other groups survive. A null is stored under its group; the
 * key is not removed.
 */
export const scrollY = slice<Record<string, ReadingPlace | null>, UiAction>(
  {},
  { SET_SCROLL_Y: (offsets, action) => ({ ...offsets, [action.group]: action.scrollY }) },
);

/**
 * Returns its argument untouched. It is there for the types: the record must fit the union, yet
 * keeps its own narrow type.
 */
const action = <A extends UiAction>(record: A) => record;

export const showModal = (metadata: ModalMetadata) => action({ type: 'SET_KEYBOARD_MODAL_METADATA', metadata });
export const hideModal = () => action({ type: 'SET_KEYBOARD_MODAL_METADATA', metadata: false });
export const setCurrentTheme = (name: ThemeName) => action({ type: 'SET_CURRENT_THEME', theme: name });
export const displayToastMsg = (msg: string | false) => action({ type: 'DISPLAY_TOAST_MSG', msg });
export const setHideStatusBar = (hide: boolean) => action({ type: 'HIDE_STATUS_BAR', hideStatusBar: hide });
export const setHideCommand = (hide: boolean) => action({ type: 'HIDE_COMMAND', hideCommand: hide });
export const setLoadingSpinner = (loading: boolean) => action({ type: 'LOADING_SPINNER', loading });
export const setAppForeGround = (foreground: boolean) => action({ type: 'SET_APP_FOREGROUND', foreground });
export const setScrollY = (offset: { group: string; scrollY: ReadingPlace | null }) => action({ type: 'SET_SCROLL_Y', ...offset });
export const setNavBarInfo = (info: NavBarInfo) => action({ type: 'SET_NAV_BAR_INFO', navBarInfo: info });
