/*
 * Plays what people do with drawings on their groups' maps, from adding and moving them to keeping
 * them as a layer and drawing a layer on a map. A step picks its target from the current state by
 * the hand's luck, calls the app's own actions, and returns a sentence on what it did, or
 * undefined when nothing suits. Labels are registered with the hand under a place made of map and
 * drawing, so that renaming and erasing can account for earlier words.
 */
import { removeFeatures, updateFeatures } from '../../../../src/data/drawings/actions';
import type { AnnotationFeature } from '../../../../src/data/drawings/feature';
import { importFeatureLayer, isImportable } from '../../../../src/data/drawings/importMessages';
import { Layer } from '../../../../src/data/drawings/layers';
import type { SelectedFeature } from '../../../../src/data/drawings/pageContract';
import { randomString } from '../../../../src/data/drawings/randomString';
import { FEATURE_LAYER } from '../../../../src/data/files/objectTypes';
import { toggleActiveGroup } from '../../../../src/data/sets/actions';
import { myGroups } from '../../../../src/data/sets/selectors';
import { activeWorkspace } from '../../../../src/data/sets/workspaceSelectors';
import { noop, wait } from '../../../../src/core/utils';
import { lockSelection } from '../../../../src/map/toolbar/editing';
import { isChangeable } from '../../../../src/map/toolbar/permissions';
import { rightsOf } from '../../../../src/map/toolbar/selection';
import { createFeatureLayer } from '../../../../src/map/toolbar/snapshots';
import { createToolbar } from '../../../../src/map/toolbar/toolbar';
import { dispatch, state } from '../../../../src/store/access';
import type { Hand, Step } from '../hand';
import { fileFor } from './files';

/**
 * Longitude comes first, as in GeoJSON. A random 0.5 gives [4.91, 52.38]; the spread stays below
 * 0.02 degrees either way.
 */
const near = ({ random }: Hand): [number, number] => [4.9 + random() / 50, 52.37 + random() / 50];

/**
 * The jid given back is the map's, the name is the set's. Sets without a map, or whose whiteboard
 * has no node in the state, are left out.
 */
const boardIn = ({ pick }: Hand) => {
  const set = pick(Object.values(myGroups(state())).filter(({ map }) => map && state().whiteboards[map]?.node));
  return set && { jid: set.map!, name: set.name };
};
/** As the page reports what somebody has tapped. */
const tapped = (drawing: AnnotationFeature): SelectedFeature => ({
  ...drawing,
  label: '',
  layer: { id: 'annotations', type: Layer.Annotation, remote: false },
});
/**
 * Leaves out drawings that may not be changed. A map that is not in the state counts as one
 * without drawings.
 */
const drawingOn = ({ pick }: Hand, jid: string) =>
  pick(Object.values(state().whiteboards[jid]?.features ?? {}).filter((drawing) => isChangeable(tapped(drawing))));
/**
 * Drawing, renaming and erasing must all build this same text, or a word would be released at
 * another place than it was given.
 */
const placeOf = (jid: string, id: string) => `drawing ${jid} ${id}`;

const draw: Step = (hand) => {
  const board = boardIn(hand);
  if (!board) return undefined;
  const id = randomString();
  const label = hand.word(true, placeOf(board.jid, id));
  const common = { label, color: 'E33C3C' };
  // All three candidates are built before one is picked, so the five places take ten random
  // numbers whichever shape wins.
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
  // Lines cannot be dragged here. A missing board or drawing ends here too, which is why the later
  // steps may take the board for granted.
  if (drawing?.geometry.type !== 'Point') return undefined;
  const way = [near(hand), near(hand), near(hand)];
  const follow = async () => {
    for (const coordinates of way) {
      // Looked up anew before each move, as the drawing may have been erased during the wait.
      if (!state().whiteboards[board!.jid]?.features?.[drawing.id]) return;
      dispatch(updateFeatures(board!.jid, [{ id: drawing.id, geometry: { type: 'Point', coordinates } }]));
      await wait(60);
    }
  };
  // The step returns its sentence while the later moves are still to come, so other steps can fall
  // in between.
  void follow();
  return `drags "${drawing.properties.label ?? drawing.id}" over the map of ${board!.name}`;
};

const rename: Step = (hand) => {
  const board = boardIn(hand);
  const drawing = board && drawingOn(hand, board.jid);
  if (!drawing) return undefined;
  // The old label disappears with this change, so it is released before the new word is registered
  // at the same place.
  hand.release(drawing.properties.label ?? '');
  const label = hand.word(true, placeOf(board.jid, drawing.id));
  dispatch(updateFeatures(board.jid, [{ id: drawing.id, properties: { label } }]));
  return `calls "${drawing.properties.label ?? drawing.id}" on the map of ${board.name} "${label}"`;
};

const erase: Step = (hand) => {
  const board = boardIn(hand);
  const drawing = board && drawingOn(hand, board.jid);
  if (!drawing) return undefined;
  // Released by place and not by label, which covers the words given there by drawing and by
  // renaming.
  hand.release(placeOf(board.jid, drawing.id));
  dispatch(removeFeatures(board.jid, [drawing]));
  return `erases "${drawing.properties.label ?? drawing.id}" from the map of ${board.name}`;
};

/** On the map of the set in which I work now. */
const lock: Step = ({ pick }) => {
  // The right counts as given when its key is there; the value is not looked at.
  const mayLock = ({ map = '' }) => 'objects.lock_annotation' in (state().objects.get(map)?.permissions ?? {});
  const set = pick(Object.values(myGroups(state())).filter(mayLock));
  const drawing = pick(Object.values(state().whiteboards[set?.map ?? '']?.features ?? {}));
  if (!set?.map || !drawing) return undefined;
  dispatch(toggleActiveGroup(set.jid));
  // A toolbar with no page behind it: what it would send to the map goes nowhere, and it only
  // serves to hold the selection.
  const toolbar = createToolbar({ type: 'map', jid: set.map, view: set.jid, injectScript: noop, addIconData: noop });
  toolbar.set({ selection: [tapped(drawing)] });
  // The filter above asked only about the map; this asks about the drawing that is selected.
  if (!rightsOf(toolbar).canLock) return undefined;
  lockSelection(toolbar);
  return `${drawing.properties.lock ? 'unlocks' : 'locks'} "${drawing.properties.label ?? drawing.id}" on the map of ${set.name}`;
};

const keepAsLayer: Step = ({ release }) => {
  // The layer is created without naming a set, so this step goes by the active one instead of
  // picking.
  const set = activeWorkspace(state());
  if (!set?.map) return undefined;
  // It is named after the set.
  release(set.name ?? '');
  createFeatureLayer();
  return `keeps the drawings of ${set.name} as a layer`;
};

const takeOver: Step = (hand) => {
  const layer = fileFor(hand, 'view', ({ type }) => type === FEATURE_LAYER);
  // A layer belongs to the set whose root node is the last entry of its tree path. Both are
  // compared as text, so 12 and "12" match. Without a layer the right side reads "undefined",
  // which a set without a root node would match, so the check for a layer below is needed.
  const set = hand.pick(
    Object.values(myGroups(state())).filter(({ rootNodeId }) => String(rootNodeId) === String(layer?.tree_path.at(-1))),
  );
  if (!layer || !set || !isImportable(layer.featureslayerobject_data?.geojson_data_source, state())) return undefined;
  void dispatch(importFeatureLayer(set, layer));
  return `draws "${layer.name}" on the map of ${set.name}`;
};

/**
 * In an even pick among these eight, drawing comes up twice as often as erasing.
 */
export const drawings: Step[] = [draw, draw, drag, rename, erase, lock, keepAsLayer, takeOver];
