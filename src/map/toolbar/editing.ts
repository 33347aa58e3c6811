import isEqual from 'lodash/isEqual';
import isNil from 'lodash/isNil';
import omit from 'lodash/omit';
import omitBy from 'lodash/omitBy';
import pick from 'lodash/pick';
import { removeFeatures, updateFeatures, type FeatureChange } from '../../data/drawings/actions';
import type { AnnotationFeature, FeatureProperties } from '../../data/drawings/feature';
import { FeatureType, kindOf } from '../../data/drawings/kinds';
import { Layer } from '../../data/drawings/layers';
import { MapCommands, type MapCommand } from '../../data/drawings/mapCommands';
import { draw } from '../../data/drawings/mapDrawings';
import type { SelectedFeature } from '../../data/drawings/pageContract';
import { asTold } from '../../data/drawings/unsent';
import { dispatch, state } from '../../store/access';
import { isChangeable, isOneOf, isReadOnly } from './permissions';
import { selectionOf } from './selection';
import { clearSelection, setActiveTool, TOOL_TYPE, type Step, type Toolbar } from './toolbar';

const isFile = isOneOf(FeatureType.FILE);

/** How a line is drawn that does not say it. */
const PLAIN: FeatureProperties = { lineWidth: 4, lineStart: 1, lineEnd: 1 };

/** The next drawing goes on with the colours and the line of the one that has been tapped. */
const takeStyle = (toolbar: Toolbar, feature: SelectedFeature) => {
  const { color, fill, lineWidth = PLAIN.lineWidth, lineStart = PLAIN.lineStart, lineEnd = PLAIN.lineEnd } = feature.properties;
  const kind = kindOf(feature.properties.type);
  if (kind && !kind.keepsColours) {
    const [penColor, fillColor] = [color ? `#${color}` : '#00f', fill ? `#${fill}` : '#00000044'];
    toolbar.set({ penColor, fillColor });
    toolbar.call('setColor', penColor);
    toolbar.call('setFillColor', fillColor);
  }
  if (kind?.fields.includes('lineWidth')) {
    toolbar.set({ lineEnd, lineStart, lineWidth });
    toolbar.call('setLineEndType', lineEnd);
    toolbar.call('setLineStartType', lineStart);
    toolbar.call('setLineWidthSize', lineWidth);
  }
};

/** Others may restyle what is held: who changes its style begins with what it looks like now. */
export const takeHeldStyle = (toolbar: Toolbar) => {
  const [feature, ...others] = selectionOf(toolbar);
  if (feature && others.length === 0) takeStyle(toolbar, feature);
};

/** The user has tapped these. */
export const handleSelection = (toolbar: Toolbar, selection: SelectedFeature[]) => {
  toolbar.set({ selection, showNotesMenu: false, lineStylePalette: false });
  takeHeldStyle(toolbar);
};

const storedIn = (jid: string) => state().whiteboards[jid]?.features ?? {};

/** What a drawing is like, field by field. */
const fieldsOf = ({ geometry, properties }: AnnotationFeature): FeatureProperties => ({ ...PLAIN, ...omitBy(properties, isNil), geometry });

/** The fields in which two states of a drawing differ. */
const differences = (one: AnnotationFeature, other: AnnotationFeature) => {
  const [left, right] = [fieldsOf(one), fieldsOf(other)];
  return Object.keys({ ...left, ...right }).filter((name) => !isEqual(left[name], right[name]));
};

const STEPS = 20;
const remember = (toolbar: Toolbar, step: Step) => toolbar.set({ steps: [...toolbar.state().steps, step].slice(-STEPS) });

/** Something has just been drawn. */
export const handleDrawn = (toolbar: Toolbar, id: string) =>
  remember(toolbar, { before: {}, after: pick(storedIn(toolbar.host().jid), id) });

/** Keeps changed drawings, and sends them when there is a connection. */
export const handleUpdates = (toolbar: Toolbar, { features }: { features: FeatureChange[] }, jid = toolbar.host().jid) => {
  const stored = storedIn(jid);
  // A piece of what somebody has just deleted must not come back as a drawing.
  const changes = features.filter(({ id, properties = {} }) => stored[id] && !isFile({ properties }));
  dispatch(updateFeatures(jid, changes));
  const ids = changes.map(({ id }) => id);
  const [before, after] = [pick(stored, ids), pick(storedIn(jid), ids)];
  if (ids.some((id) => differences(before[id], after[id]).length > 0)) remember(toolbar, { before, after });
};

/** The page hears of no drawing that the app itself has made or changed. */
export const drawOnPage = (toolbar: Toolbar, ids: string[]) => {
  const { jid } = toolbar.host();
  for (const feature of Object.values(pick(storedIn(jid), ids))) {
    const { id, props = [] } = draw(feature, true);
    toolbar.call('createFeature', [id, ...props]);
  }
};

const isKept = ({ properties }: AnnotationFeature) => !!properties.lock || !!properties.QM_READ_ONLY;
/** Somebody may have deleted or locked it while the user was choosing. A locked one can be unlocked. */
const takes = (drawing: AnnotationFeature | undefined, properties: FeatureProperties = {}) =>
  'lock' in properties || (!!drawing && !isKept(drawing));

/** What takes a change of a drawing back. What others have made of the same fields since stays theirs. */
const reverseOf = (old: AnnotationFeature, left: AnnotationFeature, now: AnnotationFeature): FeatureChange[] => {
  // The server may have told one of them back.
  const [before, after, current] = [old, left, now].map(asTold);
  const taken = new Set(differences(after, current));
  const names = differences(before, after).filter((name) => !taken.has(name));
  const properties = Object.fromEntries(names.map((name) => [name, old.properties[name] ?? PLAIN[name]]));
  if (names.length === 0 || !takes(now, properties)) return [];
  return [{ id: old.id, ...('geometry' in properties && { geometry: old.geometry }), properties: omit(properties, 'geometry') }];
};

/** Takes the last change back of which something still stands. */
export const undoChange = (toolbar: Toolbar): void => {
  const { steps, selection } = toolbar.state();
  const step = steps.at(-1);
  if (!step) return;
  const { before, after } = step;
  const { jid } = toolbar.host();
  toolbar.set({ steps: steps.slice(0, -1) });
  const stored = storedIn(jid);
  const drawn = Object.values(after).filter((left) => {
    const now = stored[left.id];
    return !before[left.id] && now && !isKept(now) && differences(asTold(left), asTold(now)).length === 0;
  });
  const changes = Object.values(before).flatMap((old): FeatureChange[] => {
    const [left, now] = [after[old.id], stored[old.id]];
    if (left && now) return reverseOf(old, left, now);
    return left || now ? [] : [old];
  });
  if (drawn.length + changes.length === 0) return undoChange(toolbar);
  if (drawn.length > 0) {
    toolbar.set({ selection: selection.filter(({ id }) => !drawn.some((one) => one.id === id)) });
    dispatch(removeFeatures(jid, drawn));
    return;
  }
  dispatch(updateFeatures(jid, changes));
  drawOnPage(
    toolbar,
    changes.map(({ id }) => id),
  );
};

/** No value says the same as an empty one, and a colour the same as its opaque one. */
const meaningOf = (name: string, value: unknown) => {
  const text = String(value || '');
  return name === 'color' || name === 'fill' ? text.toLowerCase().replace(/^(.{6})ff$/, '$1') : text;
};
const isAlready = (drawing: AnnotationFeature | undefined, properties: FeatureProperties) =>
  !!drawing &&
  Object.entries(properties).every(([name, value]) => meaningOf(name, value) === meaningOf(name, drawing.properties[name] ?? PLAIN[name]));

/** Changes drawings where the eye is first: on the page. Who leaves one as it is does not become its last author. */
export const change = (toolbar: Toolbar, wanted: [MapCommand, FeatureProperties][]) => {
  const stored = storedIn(toolbar.host().jid);
  const changes = wanted.filter(([{ id }, properties]) => takes(stored[id], properties) && !isAlready(stored[id], properties));
  for (const [{ id, props = [] }] of changes) toolbar.call('updateFeature', [id, props]);
  handleUpdates(toolbar, { features: changes.map(([{ id }, properties]) => ({ id, properties })) });
};

/** Locks all when one of them is not locked yet, else unlocks them. */
export const lockSelection = (toolbar: Toolbar) => {
  const selection = selectionOf(toolbar).filter((feature) => !isReadOnly(feature));
  const lockable = selection.filter(({ properties }) => kindOf(properties.type));
  if (lockable.length === 0) return;
  const lock = lockable.some(({ properties }) => !properties.lock);
  change(
    toolbar,
    selection.map(({ id }) => [MapCommands.UpdateLock(id, { lock }), { lock }]),
  );
};

/** What is locked or protected stays, and stays selected. */
export const deleteSelection = (toolbar: Toolbar) => {
  const removed = selectionOf(toolbar).filter(isChangeable);
  const isRemoved = new Set(removed.map(({ id }) => id));
  toolbar.set({ selection: toolbar.state().selection.filter(({ id }) => !isRemoved.has(id)) });
  if (removed.length > 0) {
    const { jid } = toolbar.host();
    remember(toolbar, { before: pick(storedIn(jid), [...isRemoved]), after: {} });
    dispatch(removeFeatures(jid, removed));
  }
  if (toolbar.state().currentTool !== TOOL_TYPE.TRANSFORM) return;
  clearSelection(toolbar);
  setActiveTool(toolbar, TOOL_TYPE.SELECT);
};

/** Takes the mark of a home or an address away, which only this user sees. */
export const handleHide = (toolbar: Toolbar) => {
  const [{ id, layer }] = toolbar.state().selection;
  toolbar.call(layer.type === Layer.Marker ? 'removeMarker' : 'removeFeature', id);
  clearSelection(toolbar);
};

export const onSelectionEdit = (toolbar: Toolbar) => {
  const { showNotesMenu, taken } = toolbar.state();
  toolbar.set({ showNotesMenu: !showNotesMenu, taken: taken + 1 });
};
export const closeNotes = (toolbar: Toolbar) => toolbar.set({ showNotesMenu: false });

export const saveNotes = (toolbar: Toolbar, { label, notes }: { label?: string; notes?: string }) => {
  const [{ id }] = toolbar.state().selection;
  // The star tells that there is more to read.
  const shown = notes ? `*${label ?? ''}` : label;
  change(toolbar, [[MapCommands.UpdateLabel(id, { label: shown }), { label, notes }]]);
  closeNotes(toolbar);
};
