import { removeFeatures, updateFeatures } from '../../../../src/data/drawings/actions';
import { randomString } from '../../../../src/data/drawings/randomString';
import { myGroups } from '../../../../src/data/sets/selectors';
import { wait } from '../../../../src/core/utils';
import { dispatch, state } from '../../../../src/store/access';
import type { Hand, Step } from '../hand';

const near = ({ random }: Hand): [number, number] => [4.9 + random() / 50, 52.37 + random() / 50];

const boardIn = ({ pick }: Hand) => {
  const set = pick(Object.values(myGroups(state())).filter(({ map }) => map && state().whiteboards[map]?.node));
  return set && { jid: set.map!, name: set.name };
};
const drawingOn = ({ pick }: Hand, jid: string) => pick(Object.values(state().whiteboards[jid]?.features ?? {}));
const placeOf = (jid: string, id: string) => `drawing ${jid} ${id}`;

const draw: Step = (hand) => {
  const board = boardIn(hand);
  if (!board) return undefined;
  const id = randomString();
  const label = hand.word(true, placeOf(board.jid, id));
  const common = { label, color: 'E33C3C' };
  const [type, geometry, properties] = hand.pick([
    ['text', { type: 'Point', coordinates: near(hand) }, { textSize: 2 }],
    ['circle', { type: 'Point', coordinates: near(hand) }, { radius: 120.5, fill: '00C8FF' }],
    ['pen', { type: 'LineString', coordinates: [near(hand), near(hand), near(hand)] }, { lineWidth: 4 }],
  ] as const)!;
  const feature = { id, type: 'Feature', geometry, properties: { type, ...common, ...properties } };
  dispatch(updateFeatures(board.jid, [structuredClone(feature) as never]));
  return `draws a ${type} "${label}" on the map of ${board.name}`;
};

/** Under a finger a drawing changes many times. */
const drag: Step = (hand) => {
  const board = boardIn(hand);
  const drawing = board && drawingOn(hand, board.jid);
  if (drawing?.geometry.type !== 'Point') return undefined;
  const way = [near(hand), near(hand), near(hand)];
  const follow = async () => {
    for (const coordinates of way) {
      if (!state().whiteboards[board!.jid]?.features?.[drawing.id]) return;
      dispatch(updateFeatures(board!.jid, [{ id: drawing.id, geometry: { type: 'Point', coordinates } }]));
      await wait(60);
    }
  };
  void follow();
  return `drags "${drawing.properties.label ?? drawing.id}" over the map of ${board!.name}`;
};

const rename: Step = (hand) => {
  const board = boardIn(hand);
  const drawing = board && drawingOn(hand, board.jid);
  if (!drawing) return undefined;
  hand.release(drawing.properties.label ?? '');
  const label = hand.word(true, placeOf(board.jid, drawing.id));
  dispatch(updateFeatures(board.jid, [{ id: drawing.id, properties: { label } }]));
  return `calls "${drawing.properties.label ?? drawing.id}" on the map of ${board.name} "${label}"`;
};

const erase: Step = (hand) => {
  const board = boardIn(hand);
  const drawing = board && drawingOn(hand, board.jid);
  if (!drawing) return undefined;
  hand.release(placeOf(board.jid, drawing.id));
  dispatch(removeFeatures(board.jid, [drawing]));
  return `erases "${drawing.properties.label ?? drawing.id}" from the map of ${board.name}`;
};

export const drawings: Step[] = [draw, draw, drag, rename, erase];
