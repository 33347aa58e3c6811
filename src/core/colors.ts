export const QM_WHITE = 'rgb(253, 245, 245)';
export const QM_DARK_GREEN = '#006400';
export const QM_GREEN = '#45ff00';
export const QM_GREEN_TRANSPARENT = 'rgba(69, 255, 0, 0.22)';
export const QM_LIGHT_GREEN = 'rgb(196,255,0)';
export const QM_BLUE = '#188edd';
export const QM_SILVER = '#C0C0C0';
export const QM_DARK_BLUE = '#0a4063';
export const QM_ORANGE = '#FA9F1B';
export const QM_LIGHT_BLUE = 'rgba(34, 114, 162, 0.5)';
export const QM_LIGHTGRAY = 'rgba(255,255,255,0.5)';
export const QM_BLACK = 'rgb(5, 5, 6)';
export const QM_GRAYSCALE_1 = 'rgb(26, 25, 31)';
export const QM_GRAYSCALE_2 = 'rgb(35, 34, 43)';
export const QM_GRAYSCALE_3 = 'rgb(49, 47, 60)';
export const QM_GRAYSCALE_4 = 'rgb(70, 67, 86)';
export const QM_GRAYSCALE_5 = 'rgb(106, 105, 109)';
export const QM_ERROR = '#f00';
export const QM_WARNING = '#FA9F1B';
export const QM_INFO = '#46617b';
export const QM_SUCCESS = 'rgba(69, 140, 0, 0.9)';
export const QM_ERROR_MSG = '#ff8181';
export const BLACK = '#000000';
export const EXTERNAL_LOCATION_REPLACEMENT = '#AAA45A';
export const GOLD = '#ffdd66';
export const YELLOW = '#ff5';
export const ONLINE = '#b1fb4f';
export const OFFLINE = '#999';
export const ERROR = '#c00';
export const OFF_WHITE_TEXT = '#ffff9e';
export const SELECTED_BG = '#0000ff';
export const SELECTED_FG = '#ffff00';
export const PENDING = '#A9A9A9';
export const SWITCH_TRACK = '#3e3e3e';
export const SWITCH_THUMB_ENABLED = 'rgba(196, 255, 0, 0.7)';
export const SWITCH_ENABLED = 'rgb(196,255,0)';
export const SWITCH_DISABLED = '#f4f3f4';
export const SEARCH_ICON_COLOR = '#00cfff';
export const SEARCH_MARKER = '#ea4335';
export const URI = '#add8e6';
export const INCIDENT_RESOURCES = '#0169d5';
export const FROM_CHAT_MSG = '#275063';
export const TO_CHAT_MSG = '#2a5300';
export const BROADCAST_CHAT_MSG = '#f5d81d';
export const PRESENCE_ONLINE = '#FA9F1B';
export const PRESENCE_UNAVAILABLE = '#ccc';
export const SITREP_DEFAULT = '#ffffff';
export const PTT_BROADCASTING = '#ED3D1A';
export const BUTTON = 'rgba(80, 80, 80, 0.95)';
export const MODAL_BACKGROUND = 'rgba(0, 0, 0, 0.9)';
export const INFO_BACKGROUND = '#46617b';
export const INVITE_PENDING = '#d500f9';

/** The floating push-to-talk button. */
export const PTT_BUTTON = { BROADCASTING: '#f68d0f', OPEN: '#77bc85', OTHER: '#f44e51' };

/** What the colour picker offers, in this order. */
export const COLOR_PALETTE = [
  '#d50000',
  '#0097a7',
  '#ff1744',
  '#ff5252',
  '#ff6e40',
  '#ff3d00',
  '#ff9e80',
  '#1b5e20',
  '#ff9100',
  '#ffc400',
  '#ffff00',
  '#ffff8d',
  '#00c853',
  '#76ff03',
  '#c6ff00',
  '#ccff90',
  '#a7ffeb',
  '#a1887f',
  '#18ffff',
  '#1de9b6',
  '#2962ff',
  '#448aff',
  '#00b066',
  '#82b1ff',
  '#651fff',
  '#aa00ff',
  '#b388ff',
  '#ea80fc',
  '#9e9e9e',
  '#6d4c41',
  '#ff4081',
  '#d500f9',
  '#000000',
  '#ffffff',
].map((hex) => ({ hex }));
