import tinycolor from 'tinycolor2';
import type { State } from '../../store/access';
import {
  FEATURE_CODE,
  GEOMETRY_TYPE,
  ICON_PRESENTATION,
  MAP_ACTION,
  STATIC_ICONS,
  writeItem,
  type MapCommand,
} from '../drawings/mapCommands';
import { mapStyleHelpers } from '../drawings/mapStyle';
import type { Content, Moment } from '../drawings/openPage';
import { leadsToBin } from './isInBin';
import * as types from './objectTypes';
import { indexedObjects } from './selectors';
import type { ObjectRecord } from './types';

const I = STATIC_ICONS;

const iconsFor = (icon: number, ...kinds: string[]) => Object.fromEntries(kinds.map((kind) => [kind, icon]));

const ICONS: Record<string, number | undefined> = {
  ...iconsFor(I.AUDIO, ...types.AUDIO_TYPES),
  ...iconsFor(I.VIDEO, ...types.VIDEO_TYPES),
  ...iconsFor(I.FILE_IMAGE, types.QM_WHITEBOARD),
  ...iconsFor(I.FILE_WEBCAM, types.QM_WEBCAM),
  ...iconsFor(I.FILE_WEBPAGE, types.BOOKMARK),
  ...iconsFor(I.FILE_GMS, types.QM_GMS),
  ...iconsFor(I.FILE_PDF, types.PDF_TYPE),
  ...iconsFor(I.FILE_SITREP, types.QM_SITREP),
  ...iconsFor(I.FILE_RAPID_SOS, types.QM_RAPID_SOS),
  ...iconsFor(I.TEAM_LIST, types.QM_TEAM_LIST),
  ...iconsFor(I.FEATURE_LAYER, types.FEATURE_LAYER),
  ...iconsFor(I.MS_EXCEL, types.MS_XLX, types.EXCEL_XLSX),
  ...iconsFor(I.MS_PPT, types.MS_PPT, types.PPTX_TYPE),
  ...iconsFor(I.MS_WORD, types.MS_WORD, types.DOCX_TYPE),
};

const { BookmarkType: link } = types;
const LINK_ICONS: Record<string, number | undefined> = {
  [link.CAMERA]: I.FILE_WEBCAM,
  [link.GOOGLE_CALENDAR]: I.GOOGLE_CALENDAR,
  [link.GOOGLE_DOCS]: I.GOOGLE_DOCS,
  [link.GOOGLE_FORMS]: I.GOOGLE_FORMS,
  [link.GOOGLE_MEET]: I.GOOGLE_MEET,
  [link.GOOGLE_SHEETS]: I.GOOGLE_SHEETS,
  [link.GOOGLE_SLIDES]: I.GOOGLE_SLIDES,
  [link.MS_WORD]: I.MS_WORD,
  [link.MS_EXCEL]: I.MS_EXCEL,
  [link.MS_PPT]: I.MS_PPT,
};

const iconOf = ({ pending, type, sub_type }: ObjectRecord) => {
  if (pending) return I.FILE_PENDING;
  return (type === types.BOOKMARK && LINK_ICONS[sub_type ?? '']) || (ICONS[type] ?? I.FILE_DEFAULT);
};

/** A third as light: the edge of a mark in this colour. */
const darkened = (colour: string) => {
  const { h, s, l } = tinycolor(colour).toHsl();
  return tinycolor({ h, s, l: l * 0.35 })
    .toHexString()
    .toUpperCase();
};

const coloursOf = (icon: number, report: ObjectRecord, { sitrepTypes }: State) => {
  if (icon === I.FILE_RAPID_SOS) return report._read ? ['#bf2a2c', '#287a9e'] : ['#ea2427', '#29a8df'];
  if (icon !== I.FILE_SITREP) return [undefined, undefined];
  const status = mapStyleHelpers.getSitrepColor(report, sitrepTypes);
  return [status, darkened(status)];
};

const draw = (state: State, object: ObjectRecord, isNew: boolean): MapCommand => {
  const icon = iconOf(object);
  const props = writeItem(GEOMETRY_TYPE.POINT, FEATURE_CODE.FILE, {
    coordinates: [object.longitude, object.latitude],
    icon,
    presentation: ICON_PRESENTATION.DISABLE,
    colors: coloursOf(icon, object, state),
    rotation: 0,
    selectable: true,
    label: object.name,
  });
  return { type: isNew ? MAP_ACTION.CREATE : MAP_ACTION.UPDATE, id: object.jid, props };
};

const placesIn = ({ fileRoots }: Content, object?: ObjectRecord) => {
  if (object?.mappable !== true || object.name === 'DefaultMap') return [];
  return object.nodes?.filter(({ tree_path }) => fileRoots.has(Number(tree_path.at(-1)))) ?? [];
};

const isShown = (state: State, content: Content, object?: ObjectRecord): object is ObjectRecord => {
  const nodes = placesIn(content, object);
  if (nodes.length === 0) return false;
  const index = indexedObjects(state);
  return nodes.some(({ tree_path }) => !leadsToBin(tree_path, index));
};

/** What an open page has to hear of these files. */
export const changesOfFiles = ([before, oldContent]: Moment, [state, content]: Moment, jids: Iterable<string>): MapCommand[] =>
  [...new Set(jids)].flatMap((jid) => {
    const object = state.objects.get(jid);
    const wasThere = placesIn(oldContent, before.objects.get(jid)).length > 0;
    if (isShown(state, content, object)) return draw(state, object, !wasThere);
    return wasThere ? { type: MAP_ACTION.DELETE, id: jid } : [];
  });

/** The same once it shows the files of other sets. What lies in a bin there can still lie in a folder here. */
export const changesOfFileRoots = (state: State, before: Content, now: Content) => {
  const roots = [...new Set([...before.fileRoots, ...now.fileRoots])];
  const changed = roots.filter((root) => before.fileRoots.has(root) !== now.fileRoots.has(root));
  const { rootNodeId: below } = indexedObjects(state);
  const jids = new Set(changed.flatMap((root) => below.get(root) ?? []).map(({ jid }) => jid));
  return [...jids].flatMap((jid): MapCommand[] => {
    const object = state.objects.get(jid);
    const wasShown = isShown(state, before, object);
    if (isShown(state, now, object)) return wasShown ? [] : [draw(state, object, true)];
    return wasShown ? [{ type: MAP_ACTION.DELETE, id: jid }] : [];
  });
};
