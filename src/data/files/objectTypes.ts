import type en from '../../i18n/en.json';

// Set kinds: the `type` of a set record.
export const USER = 'user';
export const DEPARTMENT = 'dept';
/** The older name of a department, still met in JIDs and records. */
export const DEPARTMENT_LEGACY = 'agency';
export const GROUP = 'group';
export const INCIDENT = 'incident';
export const SITE = 'site';

// Object kinds that are not MIME types.
export const FOLDER = 'folder';
export const QM_FOLDER = 'folder';
export const FILE = 'file';
export const REPORTING = 'reporting';

const OWN_KINDS = {
  QM_WHITEBOARD: 'application/x-vnd.ostrevan.wb',
  QM_SITREP: 'application/x-vnd.ostrevan.sr',
  QM_GMS: 'application/x-vnd.ostrevan.gms',
  QM_RAPID_SOS: 'application/x-vnd.ostrevan.rapidsos',
  QM_WEBCAM: 'application/x-vnd.ostrevan.webcam',
  BOOKMARK: 'application/x-vnd.ostrevan.bm',
  QM_TEAM_LIST: 'application/x-vnd.ostrevan.tl',
  QM_TRANSCRIPT: 'application/x-vnd.ostrevan.transcript',
  FEATURE_LAYER: 'application/x-vnd.ostrevan.featureslayer',
} as const;
export const { QM_WHITEBOARD, QM_SITREP, QM_GMS, QM_RAPID_SOS, QM_WEBCAM, BOOKMARK, QM_TEAM_LIST, QM_TRANSCRIPT, FEATURE_LAYER } =
  OWN_KINDS;
type OwnKind = (typeof OWN_KINDS)[keyof typeof OWN_KINDS];

/**
 * What is true of each kind of object: the compiler asks for a row for each of the app's own. Some types from elsewhere have one too;
 * any other is a plain file.
 */
export const forKinds = <Row>(rows: Record<OwnKind, Row> & Record<string, Row>): ReadonlyMap<string | undefined, Row> =>
  new Map(Object.entries(rows));

// Documents and map files.
export const PDF_TYPE = 'application/pdf';
export const TEXT_PLAIN = 'text/plain';
export const TEXT_CSV = 'text/csv';
export const TEXT_CSV_2 = 'text/comma-separated-values';
export const MS_XLX = 'application/vnd.ms-excel';
export const EXCEL_XLSX = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';
export const MS_PPT = 'application/vnd.ms-powerpoint';
export const PPTX_TYPE = 'application/vnd.openxmlformats-officedocument.presentationml.presentation';
export const MS_WORD = 'application/msword';
export const DOCX_TYPE = 'application/vnd.openxmlformats-officedocument.wordprocessingml.document';
export const KML = 'application/vnd.google-earth.kml+xml';
export const KMZ = 'application/vnd.google-earth.kmz';
export const GPX = 'application/gpx+xml';

// Audio and video: file-name extensions and MIME types.
export const AVI_EXT = 'avi';
export const AVI = 'video/vnd.avi';
export const AVI_ALT_1 = 'video/avi';
export const AVI_ALT_2 = 'video/msvideo';
export const AVI_ALT_3 = 'video/ms-video';
export const MPEG_EXT = 'mpeg';
export const MPEG = 'video/mpeg';
export const OGG_EXT = 'ogg';
export const OGG_EXT_ALT_1 = 'ogv';
export const OGG_EXT_ALT_2 = 'ogm';
export const OGG = 'video/ogg';
export const OGG_ALT_1 = 'audio/ogg';
export const OGG_ALT_2 = 'application/ogg';
export const TS_EXT = 'ts';
export const TS = 'video/mp2t';
export const WEBM_EXT = 'webm';
export const WEBM = 'video/webm';
export const VIDEO_3G2_EXT = '3g2';
export const VIDEO_3G2 = 'video/3gpp2';
export const MP4_EXT = 'mp4';
export const MP4 = 'video/mp4';
export const MOV_EXT = 'mov';
export const QT_EXT = 'qt';
export const QT = 'video/quicktime';
export const M4V_EXT = 'm4v';
export const M4V = 'video/m4v';
export const MP3_EXT = 'mp3';
export const MP3 = 'audio/mpeg';
export const WAV_EXT = 'wav';
export const WAV = 'audio/wav';
export const AAC_EXT = 'aac';
export const AAC = 'audio/aac';
export const OGG_AUDIO_EXT = 'ogg';
export const OGG_AUDIO = 'audio/ogg';
export const FLAC_EXT = 'flac';
export const FLAC = 'audio/flac';
export const OPUS_EXT = 'opus';
export const OPUS = 'audio/opus';
export const M4A_EXT = 'm4a';
export const M4A = 'audio/m4a';
export const M4A_ALT_1 = 'audio/x-m4a';
/** A platform's type identifier, listed beside the MIME types. */
export const M4A_ALT_2 = 'com.apple.m4a-audio';

// prettier-ignore
export const AUDIO_TYPES = [MP3_EXT, MP3, WAV_EXT, WAV, AAC_EXT, AAC, FLAC_EXT, FLAC, OPUS_EXT, OPUS, M4A_EXT, M4A, M4A_ALT_1, M4A_ALT_2];
/** One container for films also names sounds. */
// prettier-ignore
export const VIDEO_TYPES = [
  AVI, AVI_ALT_1, AVI_ALT_2, AVI_ALT_3, MPEG, MPEG_EXT, OGG, OGG_ALT_1, OGG_ALT_2, OGG_EXT, OGG_EXT_ALT_1, OGG_EXT_ALT_2, TS, TS_EXT,
  WEBM, WEBM_EXT, VIDEO_3G2, VIDEO_3G2_EXT, MP4, MP4_EXT, MOV_EXT, QT_EXT, QT, M4V, M4V_EXT,
];

/** The `sub_type` of a web link. */
export const BookmarkType = {
  DEFAULT: 'bookmark',
  CAMERA: 'camera',
  GOOGLE_CALENDAR: 'google_calendar',
  GOOGLE_DOCS: 'google_docs',
  GOOGLE_FORMS: 'google_forms',
  GOOGLE_MEET: 'google_meets',
  GOOGLE_SHEETS: 'google_sheets',
  GOOGLE_SLIDES: 'google_slides',
  MS_WORD: 'ms_word',
  MS_EXCEL: 'ms_excel',
  MS_PPT: 'ms_powerpoint',
} as const;

/** The noun under which each kind of web link is shown. */
export const BOOKMARK_NOUNS: Record<string, string> = {
  bookmark: 'common:nouns:bookmark',
  camera: 'common:nouns:webcam',
  google_calendar: 'common:nouns:googleCalendar',
  google_docs: 'common:nouns:googleDocs',
  google_forms: 'common:nouns:googleForms',
  google_meets: 'common:nouns:googleMeet',
  google_sheets: 'common:nouns:googleSheets',
  google_slides: 'common:nouns:googleSlides',
  ms_word: 'common:nouns:worddocument',
  ms_excel: 'common:nouns:excelspreadsheet',
  ms_powerpoint: 'common:nouns:powerpointpresentation',
};

/** The source format of a feature layer. */
export const FeatureLayerType = {
  ANNOTATIONS: 'annotations',
  KML: 'kml',
  KMZ: 'kmz',
  GPX: 'gpx',
  SHP: 'shapefile',
  XLSX: 'xlsx',
  XLS: 'xls',
  CSV: 'csv',
  GEOJSON: 'geojson',
} as const;

/** Nodes that the file tabs show as a screen of their own. */
const SCREEN_NODE_TYPES = forKinds<boolean>({
  archive: true,
  [FOLDER]: true,
  [QM_WHITEBOARD]: true,
  [QM_TEAM_LIST]: true,
  [QM_SITREP]: false,
  [QM_GMS]: false,
  [QM_RAPID_SOS]: false,
  [QM_WEBCAM]: false,
  [BOOKMARK]: false,
  [QM_TRANSCRIPT]: false,
  [FEATURE_LAYER]: false,
});
export const isScreenNode = (node?: { type?: string } | null) => !!SCREEN_NODE_TYPES.get(node?.type);

/** Images on which a whiteboard can be built. */
export const WhiteboardBaseTypes = new Set<string | undefined>(['image/jpeg', 'image/jpg', 'image/gif', 'image/png']);

/** What each kind is called in the catalogues. */
const KIND_NOUNS = forKinds<keyof typeof en.common.nouns>({
  [QM_WHITEBOARD]: 'whiteboard',
  [QM_SITREP]: 'sitrep',
  [FOLDER]: 'folder',
  [QM_RAPID_SOS]: 'rapidsos',
  [BOOKMARK]: 'bookmark',
  [QM_WEBCAM]: 'webcam',
  [QM_GMS]: 'gms',
  [PDF_TYPE]: 'pdf',
  [MS_XLX]: 'excelspreadsheet',
  [EXCEL_XLSX]: 'excelspreadsheet',
  [MS_PPT]: 'powerpointpresentation',
  [PPTX_TYPE]: 'powerpointpresentation',
  [MS_WORD]: 'worddocument',
  [DOCX_TYPE]: 'worddocument',
  [REPORTING]: 'reporting',
  [QM_TEAM_LIST]: 'teamlist',
  [FEATURE_LAYER]: 'featurelayer',
  [QM_TRANSCRIPT]: 'file',
});

export const nounOf = (type?: string) => `common:nouns:${KIND_NOUNS.get(type) ?? 'file'}`;
