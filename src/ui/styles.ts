import type { ViewStyle } from 'react-native';
import { QM_GRAYSCALE_5, QM_LIGHT_GREEN, QM_WHITE } from '../core/colors';
import { themes } from '../core/themes';
import { fontFace } from '../platform/fontFace';

const { dark } = themes;

export const font = {
  REGULAR: fontFace('Lato-Regular'),
  BOLD: fontFace('Lato-Bold', '700'),
  ITALIC: fontFace('Lato-Italic'),
  LOGO: { fontFamily: 'TimesNewRomanPSMT' },
};

export const textBaseSize = 16;
export const iconBaseSize = 16;

export const fontColor = {
  PRIMARY: QM_WHITE,
  SECONDARY: dark.textColor.SECONDARY,
  DARK: QM_GRAYSCALE_5,
  HEADING: QM_LIGHT_GREEN,
};

/** For `flexShrink`: gives way alone, as long as it can. Even a thousandth of the lack would cut a word beside it. */
export const GIVES_WAY = 1e6;
export const centeredRow = { flexDirection: 'row', alignItems: 'center' } satisfies ViewStyle;
export const absMiddle = { flex: 1, alignItems: 'center', justifyContent: 'center' } satisfies ViewStyle;
export const cover = { position: 'absolute', top: 0, bottom: 0, start: 0, end: 0 } satisfies ViewStyle;
export const fullWidth = { position: 'absolute', start: 0, end: 0 } satisfies ViewStyle;
export const fullHeight = { position: 'absolute', top: 0, bottom: 0 } satisfies ViewStyle;
export const bottomRight = { position: 'absolute', bottom: 0, end: 0 } satisfies ViewStyle;
export const topRight = { position: 'absolute', top: 0, end: 0 } satisfies ViewStyle;
export const topLeft = { position: 'absolute', top: 0, start: 0 } satisfies ViewStyle;

/** The height of the strip above every screen. */
export const STATUS_BAR_HEIGHT = 32;

/** The app's own titles are shorter, and stand whole in large letters too. A person may have a name without end. */
const LONGEST_TITLE = 80;
export const titleLines = (title = '') => (title.length > LONGEST_TITLE ? 2 : undefined);

/** The height of the main screen's tab bar. */
export const TAB_BAR_HEIGHT = 60;

/** On the map the handle of the control centre hangs below the tab bar. */
export const HANDLE_HEIGHT = 32;

export const INPUT_MIN_HEIGHT = 32;

/** Colours of the text inputs. */
export const colors = {
  border: dark.borderColor,
  background: dark.modalColor,
  backgroundFocused: dark.modalColorFocused,
  heading: dark.textColor.HEADING,
  warningText: dark.warning.TEXT,
  warningIcon: dark.warning.ICON,
  loader: dark.textColor.HEADING,
};

/** Settings of the spinner that stands for a whole screen. */
export const spinner = ({ height }: { height: number }) => ({
  color: '#fff',
  style: { position: 'absolute', alignSelf: 'center', top: height / 3, zIndex: 99 } satisfies ViewStyle,
});

/** How far a finger may slip from a button that moves: React Native looks for the button where it was before, and would let go. */
export const MOVING_RETENTION = 1000;

/** Fingers, also in gloves, need this much. */
export const touchTarget = { minWidth: 44, minHeight: 44, alignItems: 'center', justifyContent: 'center' } satisfies ViewStyle;

/** The square buttons of the app-wide modal; users add their own border colour. */
export const btnBase = { flex: 1, alignItems: 'center', padding: 20, borderWidth: 1, zIndex: 1 } satisfies ViewStyle;

/** Some people let the system choose all colours; where the colour is what tells, it stays. */
export const keepsColors = { forcedColorAdjust: 'none' } as ViewStyle;

/** Browsers draw a ring around what has the focus; for where the app shows it otherwise. */
export const noFocusRing = { outlineStyle: 'solid', outlineWidth: 0 } satisfies ViewStyle;
