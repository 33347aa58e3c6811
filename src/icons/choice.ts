/*
 * Chooses the icon for an object, a set, a member's role or a drawing. Incidents and groups are
 * decided by role, the other objects by a table of kinds, and what is not in the table gets the
 * plain file icon. The choice is handed out as a function, so that what may change is read when
 * the icon is drawn. Badges are a table of their own, from which groups also take their icon for
 * foreign roles.
 */
import { OFFLINE, QM_LIGHT_GREEN } from '../core/colors';
import type { DrawingType, FeatureType } from '../data/drawings/kinds';
import * as types from '../data/files/objectTypes';
import type { ReportStatus } from '../data/drawings/mapStyle';
import { getSitrepColor } from '../data/reports/color';
import { CommonIcons } from './common';
import { drawingToolIcons } from './drawingTools';
import { FileIcons } from './files';
import { MapToolIcons } from './mapTools';
import { marker } from './marker';
import { GOLD, SILVER } from './people';

type Icon = (colour?: string) => string;

/** What the choice reads of an object or a set. */
export type IconRecord = {
  type?: string;
  /**
   * Looked at for bookmarks alone.
   */
  sub_type?: string | null;
  myAffiliation?: string;
  /**
   * Like incident and is_imt, tested only for being truthy, so an id serves as well as a boolean.
   */
  shared?: unknown;
  incident?: unknown;
  /**
   * Counts in objectTypeIcon alone; the icon that depends on my role does not look at it.
   */
  is_imt?: unknown;
  /**
   * The three folder marks are tried in the order in which they stand here, and the first that is
   * set wins.
   */
  is_inbox?: boolean;
  is_recycle_bin?: boolean;
  is_incident_shared_files?: boolean;
} & ReportStatus;

/**
 * Gives several kinds the same icon whatever the record holds: all(icon, 'a', 'b') makes an object
 * in which a and b both lead to a function that returns icon.
 */
const all = (icon: Icon, ...kinds: string[]) => Object.fromEntries(kinds.map((kind) => [kind, () => icon]));

const bookmarks = new Map<string | undefined, Icon>([
  [types.BookmarkType.CAMERA, FileIcons.webcam],
  [types.BookmarkType.GOOGLE_CALENDAR, FileIcons.googleCalendar],
  [types.BookmarkType.GOOGLE_DOCS, FileIcons.googleDocs],
  [types.BookmarkType.GOOGLE_FORMS, FileIcons.googleForms],
  [types.BookmarkType.GOOGLE_MEET, FileIcons.googleMeet],
  [types.BookmarkType.GOOGLE_SHEETS, FileIcons.googleSheets],
  [types.BookmarkType.GOOGLE_SLIDES, FileIcons.googleSlides],
  [types.BookmarkType.MS_WORD, FileIcons.msWord],
  [types.BookmarkType.MS_EXCEL, FileIcons.msExcel],
  [types.BookmarkType.MS_PPT, FileIcons.msPpt],
]);

const folderIcon = (folder: IconRecord): Icon => {
  if (folder.is_inbox) return FileIcons.inbox;
  if (folder.is_recycle_bin) return FileIcons.recycleBin;
  return folder.is_incident_shared_files ? FileIcons.sharedFolder : FileIcons.folder;
};

/**
 * Each entry takes the record and returns the icon function without drawing anything. Single
 * entries stand below the spread ones and would replace them if a kind occurred twice.
 */
const objects = types.forKinds<(record: IconRecord) => Icon>({
  ...all(CommonIcons.archiveGroupIcon, 'archivedGroupsTreeRoot'),
  ...all(CommonIcons.individualIncidentIcon, types.USER, 'resource'),
  ...all(CommonIcons.deptManagerIcon, types.SITE, types.DEPARTMENT, types.DEPARTMENT_LEGACY),
  ...all(FileIcons.pdf, types.PDF_TYPE),
  ...all(FileIcons.msExcel, types.MS_XLX, types.EXCEL_XLSX),
  ...all(FileIcons.msPpt, types.MS_PPT, types.PPTX_TYPE),
  ...all(FileIcons.msWord, types.MS_WORD, types.DOCX_TYPE),
  ...all(FileIcons.video, ...types.VIDEO_TYPES),
  ...all(FileIcons.audio, ...types.AUDIO_TYPES),
  [types.FOLDER]: folderIcon,
  // The colour is worked out in the inner function, at each drawing, so a status that is
  // recoloured later shows without a new icon function.
  [types.QM_SITREP]: (report) => () => FileIcons.sitrep(getSitrepColor(report)),
  // A bookmark whose sub_type is missing or not in the table is shown as a web page.
  [types.BOOKMARK]: ({ sub_type }) => bookmarks.get(sub_type ?? '') ?? FileIcons.webpage,
  [types.QM_GMS]: () => FileIcons.gmsFile,
  [types.QM_RAPID_SOS]: () => FileIcons.rapidSOS,
  [types.QM_WHITEBOARD]: () => FileIcons.image,
  [types.QM_TEAM_LIST]: () => FileIcons.teamList,
  [types.QM_WEBCAM]: () => FileIcons.webcam,
  [types.FEATURE_LAYER]: () => FileIcons.featureLayer,
  [types.QM_TRANSCRIPT]: () => FileIcons.file,
});

/**
 * Here a foreign group manager looks like one of our own, and gold stands for the manager, silver
 * for the assistant. Members and people without a role get the plain icon.
 */
const incidentIcon = ({ myAffiliation }: IconRecord) => {
  switch (myAffiliation) {
    case 'manager':
      return CommonIcons.incidentCommanderIcon(GOLD);
    case 'manager-assistant':
      return CommonIcons.incidentCommanderIcon(SILVER);
    case 'foreign-group-manager':
    case 'group-manager':
      return CommonIcons.incidentManagementIcon(GOLD);
    case 'foreign-group-manager-assistant':
    case 'group-manager-assistant':
      return CommonIcons.incidentManagementIcon(SILVER);
    default:
      return CommonIcons.incidentIcon();
  }
};

const groupIcon = ({ myAffiliation, shared, incident }: IconRecord) => {
  // Sharing picks the function first and the role then picks its colour, so the cases below need
  // not ask about sharing again.
  const commander = shared ? CommonIcons.groupShareCommanderIcon : CommonIcons.groupCommanderIcon;
  const management = shared ? CommonIcons.groupShareManagementIcon : CommonIcons.groupManagementIcon;
  switch (myAffiliation) {
    case 'incident-manager':
      return commander(GOLD);
    case 'incident-manager-assistant':
      return commander(SILVER);
    case 'manager':
      return management(GOLD);
    case 'manager-assistant':
      return management(SILVER);
    case 'foreign-incident-manager':
    case 'foreign-incident-manager-assistant':
    case 'foreign-group-manager':
    case 'foreign-group-manager-assistant':
      // For these roles the badge serves as the whole icon, so sharing and incident do not show.
      // All four are in the table of badges, so the result is not empty.
      return userTypeIcon(types.GROUP, myAffiliation);
    default:
      // Without a managing role the incident and the sharing are combined, which makes four
      // possible icons.
      if (incident) return shared ? CommonIcons.groupIncidentShareIcon() : CommonIcons.groupIncidentIcon();
      return shared ? CommonIcons.groupShareIcon() : CommonIcons.groupIcon();
  }
};

/** The icon of an object or a set as a function, which reads roles and a report's colour when it is called. */
export const objectIconFunction = (record?: IconRecord | null): Icon => {
  // Incidents and groups are wrapped whole, so their role is read at each call. For the other
  // kinds the table is consulted now: the marks of a folder and the sub_type of a bookmark are
  // fixed from here on.
  switch (record?.type) {
    case types.INCIDENT:
      return () => incidentIcon(record);
    case types.GROUP:
      return () => groupIcon(record);
    default:
      return objects.get(record?.type)?.(record!) ?? FileIcons.file;
  }
};

export const objectIcon = (record?: IconRecord | null) => objectIconFunction(record)();

/** The icon of a set whatever role I have in it. */
export const objectTypeIcon = ({ type, shared, incident, is_imt }: IconRecord) => {
  // The order matters: is_imt is tested before incident, and incident before shared, so a shared
  // group of an incident shows the incident.
  if (type === types.USER) return CommonIcons.individualIncidentIcon();
  if (type === types.INCIDENT) return CommonIcons.incidentIcon();
  if (type === types.GROUP && is_imt) return CommonIcons.groupImtIcon();
  if (incident) return CommonIcons.groupIncidentIcon();
  return shared ? CommonIcons.groupShareIcon() : CommonIcons.groupIcon();
};

/**
 * The plain roles "manager" and "manager-assistant" are missing on purpose, because userTypeIcon
 * puts the kind of set before them.
 */
const badges = new Map<string | undefined, () => string>([
  ['incident-manager', CommonIcons.goldStarIcon],
  ['incident-manager-assistant', CommonIcons.silverStarIcon],
  ['foreign-incident-manager', CommonIcons.goldImtStarIcon],
  ['foreign-incident-manager-assistant', CommonIcons.silverImtStarIcon],
  ['group-manager', CommonIcons.goldCrownIcon],
  ['group-manager-assistant', CommonIcons.silverCrownIcon],
  ['foreign-group-manager', CommonIcons.goldImtCrownIcon],
  ['foreign-group-manager-assistant', CommonIcons.silverImtCrownIcon],
  ['member', CommonIcons.groupMember],
  ['team-list-member', () => CommonIcons.checkboxChecked()],
  ['invited', () => CommonIcons.inviteIcon()],
  ['declined', () => CommonIcons.inviteIcon(OFFLINE)],
  ['none', CommonIcons.unaffiliated],
]);

/** The badge of a member's role in a set; nothing for a role without one. */
export const userTypeIcon = (setType: string | undefined, affiliation: string | undefined) => {
  // An incident's "manager-assistant" is looked up as "incident-manager-assistant" and gets the
  // silver star. Any other set type, even a missing one, counts as a group.
  const isManager = affiliation === 'manager' || affiliation === 'manager-assistant';
  const role = isManager ? `${setType === types.INCIDENT ? 'incident' : 'group'}-${affiliation}` : affiliation;
  return badges.get(role)?.() ?? '';
};

/**
 * The satisfies clause below makes the compiler demand an entry for each drawing type and for the
 * marker, while lookups may still use any string and get undefined.
 */
const drawings: Record<string, (() => string) | undefined> = {
  qvbx: () => MapToolIcons.orientedBoxIcon(),
  grid: () => MapToolIcons.gridIcon(20, QM_LIGHT_GREEN),
  pen: () => drawingToolIcons.freehand(QM_LIGHT_GREEN),
  linestring: () => drawingToolIcons.line(QM_LIGHT_GREEN),
  circle: () => drawingToolIcons.circle(QM_LIGHT_GREEN),
  rect: () => drawingToolIcons.rectangle(QM_LIGHT_GREEN),
  polygon: () => drawingToolIcons.polygon(QM_LIGHT_GREEN),
  text: () => drawingToolIcons.text(QM_LIGHT_GREEN),
  measure: () => MapToolIcons.measurementIcon(QM_LIGHT_GREEN),
  // The same pencil that unknown types get; the entry is there because the type demands one.
  icon: () => CommonIcons.pencil(),
  marker: () => marker(QM_LIGHT_GREEN, 24),
} satisfies Record<DrawingType | typeof FeatureType.MARKER, () => string>;

/** The icon of something drawn on a map or whiteboard. */
export const getFeatureTypeIcon = (type = '') => drawings[type]?.() ?? CommonIcons.pencil();
