import type { AnnotationFeature } from './feature';
import { kindOf } from './kinds';
import { GEOMETRY_TYPE, ICON_PRESENTATION, MAP_ACTION, writeItem, type MapCommand } from './mapCommands';
import { mapStyleHelpers } from './mapStyle';
import type { Moment, OpenPage } from './openPage';

/** Some servers send numbers as texts, and 0 for none. */
const number = (value: unknown) => (value ? Number(value) : undefined);

export const draw = ({ id, geometry, properties = {} }: AnnotationFeature, isOwn: boolean): MapCommand => {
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

const NONE: Features = {};
const featuresOn = ([{ whiteboards }, { boards }]: Moment, board: string) => (boards.has(board) && whiteboards[board]?.features) || NONE;

/** What an open page has to hear of drawings. One that goes can lie on another whiteboard that the page shows. */
export const changesOfBoards = (page: OpenPage, before: Moment, now: Moment): MapCommand[] => {
  const boards = [...new Set([...before[1].boards, ...now[1].boards])].flatMap((board) => board ?? []);
  return boards.flatMap((board) => {
    const [old, features] = [featuresOn(before, board), featuresOn(now, board)];
    if (old === features) return [];
    const isThere = (id: string) => boards.some((one) => id in featuresOn(now, one));
    const gone = Object.keys(old).filter((id) => !isThere(id));
    const changed = Object.values(features).filter((feature) => feature !== old[feature.id]);
    return [...gone.map((id) => ({ type: MAP_ACTION.DELETE, id })), ...changed.map((feature) => draw(feature, board === page.board))];
  });
};
