/*
 * Works out which map commands an open page needs for its file marks to follow the store. Two
 * moments, each a state with the page's content, go through concerned, which narrows the work to
 * objects whose mark may differ. For each of these changesOfFiles compares the places and props of
 * both moments and answers with a create, an update, a delete or nothing. Nothing is remembered
 * between calls, so the caller has to hand over the earlier moment.
 */
import isEqual from 'lodash/isEqual';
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
import type { ObjectNode, ObjectRecord } from './types';

const I = STATIC_ICONS;

const iconsFor = (icon: number, ...kinds: string[]) => Object.fromEntries(kinds.map((kind) => [kind, icon]));

const ICONS = types.forKinds<number>({
  ...iconsFor(I.AUDIO, ...types.AUDIO_TYPES),
  ...iconsFor(I.VIDEO, ...types.VIDEO_TYPES),
  ...iconsFor(I.MS_EXCEL, types.MS_XLX, types.EXCEL_XLSX),
  ...iconsFor(I.MS_PPT, types.MS_PPT, types.PPTX_TYPE),
  ...iconsFor(I.MS_WORD, types.MS_WORD, types.DOCX_TYPE),
  [types.PDF_TYPE]: I.FILE_PDF,
  [types.QM_WHITEBOARD]: I.FILE_IMAGE,
  [types.QM_WEBCAM]: I.FILE_WEBCAM,
  [types.BOOKMARK]: I.FILE_WEBPAGE,
  [types.QM_GMS]: I.FILE_GMS,
  [types.QM_SITREP]: I.FILE_SITREP,
  [types.QM_RAPID_SOS]: I.FILE_RAPID_SOS,
  [types.QM_TEAM_LIST]: I.TEAM_LIST,
  [types.FEATURE_LAYER]: I.FEATURE_LAYER,
  [types.QM_TRANSCRIPT]: I.FILE_DEFAULT,
});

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
  // Comes first, so a pending object has this icon whatever its type, and coloursOf, which goes by
  // the icon, gives it no colours.
  if (pending) return I.FILE_PENDING;
  // A web link whose sub_type has no row in LINK_ICONS falls back to its row in ICONS, and a type
  // without a row there to the default icon.
  return (type === types.BOOKMARK && LINK_ICONS[sub_type ?? '']) || (ICONS.get(type) ?? I.FILE_DEFAULT);
};

/** A third as light: the edge of a mark in this colour. */
const darkened = (colour: string) => {
  const { h, s, l } = tinycolor(colour).toHsl();
  // White, with a lightness of 1, goes to 0.35 and comes out as #595959.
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

/**
 * The state is handed in because changesOfFiles also writes the old mark, with the report kinds of
 * that time, to compare the two.
 */
const propsOf = (state: State, object: ObjectRecord) => {
  const icon = iconOf(object);
  return writeItem(GEOMETRY_TYPE.POINT, FEATURE_CODE.FILE, {
    coordinates: [object.longitude, object.latitude],
    icon,
    presentation: ICON_PRESENTATION.DISABLE,
    colors: coloursOf(icon, object, state),
    rotation: 0,
    selectable: true,
    label: object.name,
  });
};

const placesIn = ({ fileRoots }: Content, object?: ObjectRecord) => {
  if (object?.mappable !== true || object.name === 'DefaultMap') return [];
  // The last entry of a tree_path is the root of its container; it is made a number because
  // fileRoots.has would not match a string.
  return object.nodes?.filter(({ tree_path }) => fileRoots.has(Number(tree_path.at(-1)))) ?? [];
};

/** The files that may come, go or look different. */
const concerned = ([old, { fileRoots: before }]: Moment, [state, { fileRoots: now }]: Moment) => {
  const jids = state.objects.changesSince(old.objects);
  const haveSameKinds = old.sitrepTypes === state.sitrepTypes;
  // With roots 1 and 2 before and 2 and 3 now, everything in 1 and 3 is added, but from 2 only
  // objects whose report kind has changed.
  for (const root of new Set([...before, ...now])) {
    const isSame = before.has(root) === now.has(root);
    if (isSame && haveSameKinds) continue;
    for (const { jid, sitreptype: kind } of indexedObjects(state).rootNodeId.get(root) ?? []) {
      // The colour of a report stands with its kind, which can come later.
      if (!isSame || old.sitrepTypes[kind ?? ''] !== state.sitrepTypes[kind ?? '']) jids.add(jid);
    }
  }
  return jids;
};

/** What an open page has to hear of files. What lies in a bin of one set can still lie in a folder of another. */
export const changesOfFiles = (before: Moment, now: Moment): MapCommand[] => {
  const [[old, oldContent], [state, content]] = [before, now];
  const isShown = (places: ObjectNode[]) => places.some(({ tree_path }) => !leadsToBin(tree_path, indexedObjects(state)));
  return [...concerned(before, now)].flatMap((id): MapCommand[] => {
    const [was, object] = [old.objects.get(id), state.objects.get(id)];
    const oldPlaces = placesIn(oldContent, was);
    // A delete needs only a place under the old roots; whether that place led to a bin is not
    // asked.
    if (!object || !isShown(placesIn(content, object))) return oldPlaces.length > 0 ? [{ type: MAP_ACTION.DELETE, id }] : [];
    const props = propsOf(state, object);
    // isShown judges the old places by the present folders too; if they all lead to a bin there,
    // the mark is sent with a create, not an update.
    if (!was || !isShown(oldPlaces)) return [{ type: MAP_ACTION.CREATE, id, props }];
    return isEqual(props, propsOf(old, was)) ? [] : [{ type: MAP_ACTION.UPDATE, id, props }];
  });
};
