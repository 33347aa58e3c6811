import type { State } from '../../store/access';
import type { AnnotationFeature } from './feature';
import { kindOf } from './kinds';
import { GEOMETRY_TYPE, ICON_PRESENTATION, MAP_ACTION, writeItem, type MapCommand } from './mapCommands';
import { mapStyleHelpers } from './mapStyle';
import type { Content, OpenPage } from './openPage';

/** Some servers send numbers as texts, and 0 for none. */
const number = (value: unknown) => (value ? Number(value) : undefined);

const draw = ({ id, geometry, properties = {} }: AnnotationFeature, isOwn: boolean): MapCommand => {
  const { type, label, notes, color, fill, rotation } = properties;
  const props = writeItem(GEOMETRY_TYPE[geometry.type.toUpperCase()], kindOf(type)?.code, {
    coordinates: geometry.coordinates,
    circle: [geometry.coordinates, properties.radius],
    icon: properties.uri,
    presentation: ICON_PRESENTATION.ROTATE,
    colors: type === 'icon' ? [color] : [color, fill],
    rotation: rotation && mapStyleHelpers.toDegrees(rotation),
    // A finger must not move what comes from outside the app either.
    lock: properties.lock || properties.QM_READ_ONLY,
    selectable: isOwn,
    // The star tells that there is more to read.
    label: notes?.length ? `*${label ?? ''}` : (label ?? ''),
    textSize: number(properties.textSize),
    gridSize: properties['grid-size'],
    gridOrigin: properties.gridOrigin,
    lineWidth: number(properties.lineWidth),
    lineStart: number(properties.lineStart),
    lineEnd: number(properties.lineEnd),
  });
  return { type: MAP_ACTION.CREATE, id, props };
};

type Features = Record<string, AnnotationFeature>;

const featuresOf = ({ whiteboards }: State, jid?: string): Features => whiteboards[jid ?? '']?.features ?? {};

export const drawAll = ({ board }: OpenPage, jid: string | undefined, features: Features) =>
  Object.values(features).map((feature) => draw(feature, jid === board));

/** Takes drawings away, unless they lie on another whiteboard that the page shows. */
export const eraseAll = (state: State, { boards }: Content, jid: string | undefined, ids: string[]): MapCommand[] => {
  const others = [...boards].filter((board) => board !== jid).map((board) => featuresOf(state, board));
  return ids.flatMap((id) => (others.some((features) => id in features) ? [] : { type: MAP_ACTION.DELETE, id }));
};

/** What an open page has to hear once it shows other whiteboards. */
export const changesOfBoards = (state: State, page: OpenPage, before: Content, now: Content) => [
  ...[...now.boards].flatMap((board) => (before.boards.has(board) ? [] : drawAll(page, board, featuresOf(state, board)))),
  ...[...before.boards].flatMap((board) =>
    now.boards.has(board) ? [] : eraseAll(state, now, board, Object.keys(featuresOf(state, board))),
  ),
];
