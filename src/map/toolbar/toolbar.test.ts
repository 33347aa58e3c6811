/*
 * Runs the toolbar's functions against the real store, with the queues to the server mocked. Each
 * test takes a toolbar from `holding`, acts as the user would, and plays other users by
 * dispatching to the store directly. What comes of it is read from the store, from the steps for
 * undo and from `calls`, the scripts meant for the page. Timers are fake, because a line style
 * waits before it is applied.
 */
import { Layer } from '../../data/drawings/layers';
import type { SelectedFeature } from '../../data/drawings/pageContract';
import { asTold } from '../../data/drawings/unsent';
import { WhiteboardApi } from '../../data/drawings/whiteboardApi';
import type { ModalMetadata } from '../../data/view/modalMetadata';
import { AppStore } from '../../root/store';
import { deleteSelection, handleDrawn, handleSelection, handleUpdates, lockSelection, saveNotes, undoChange } from './editing';
import { selectionRights } from './permissions';
import { handleLineStyleUpdate, setTextSize, toggleColorPalette, toggleLineStylePalette } from './style';
import { createToolbar } from './toolbar';

const { dispatch, getState } = AppStore;
const [BOARD, SET] = ['5@object.h', 'g1@group.h'];

const feature = (id: string, type: string, properties: object = {}, layer: number = Layer.Annotation) =>
  ({
    id,
    label: '',
    layer: { id: 'l', type: layer, remote: false },
    geometry: { type: 'Point', coordinates: [4.9, 52.3] },
    properties: { type, ...properties },
  }) as SelectedFeature;

const PEN = feature('pen', 'pen');
const RECT = feature('rect', 'rect');
const LOCKED = feature('locked', 'rect', { lock: true });
const PROTECTED = feature('protected', 'pen', { QM_READ_ONLY: true });
const FILE = feature('9@object.h', 'file');
/**
 * The file is not among them: it can be selected, but is no drawing of the whiteboard.
 */
const STORED = [PEN, RECT, LOCKED, PROTECTED];

/**
 * Shared by all toolbars of a test; `holding` empties it once the selection has been reported.
 */
let calls: string[] = [];
/** A toolbar whose page has reported these, without what only the store knows. */
const holding = (...selection: SelectedFeature[]) => {
  const toolbar = createToolbar({
    type: 'map',
    jid: BOARD,
    view: SET,
    // Cuts off all up to the bridge and unescapes the quotes, which leaves the bare call, such as
    // `updateFeature("…")`.
    injectScript: (script) => calls.push(script.replace(/.*bridge\./, '').replaceAll('\\"', '"')),
    addIconData: () => undefined,
  });
  // Only the type is passed on, so a lock or a protection can be noticed only by looking into the
  // store.
  handleSelection(
    toolbar,
    selection.map(({ properties: { type }, ...rest }) => ({ ...rest, properties: { type } })),
  );
  calls = [];
  return toolbar;
};
/**
 * Reads the store anew on each call; keep the result to compare with an earlier moment.
 */
const stored = () => getState().whiteboards[BOARD].features!;

beforeEach(() => {
  jest.useFakeTimers({ doNotFake: ['setImmediate'] });
  // Spying on a method that is already spied on gives the same mock with its old calls, so they
  // are cleared for the test that expects none.
  jest.spyOn(WhiteboardApi, 'queueFeatureUpdate').mockClear().mockReturnValue();
  jest.spyOn(WhiteboardApi, 'queueFeatureDelete').mockReturnValue();
  const features = Object.fromEntries(STORED.map(({ id, geometry, properties }) => [id, { id, geometry, properties }]));
  dispatch({ type: 'UPDATE_WHITEBOARD', jid: BOARD, whiteboard: { [BOARD]: { features } } });
  // The only permission given on the object is that to lock; the rights to draw on the map have to
  // come from the group, whose map this is.
  const permissions = { 'objects.lock_annotation': 1 };
  dispatch({ type: 'UPDATE_OBJECTS', objects: { [BOARD]: { jid: BOARD, name: 'Map', type: 'wb', permissions } } } as never);
  dispatch({ type: 'UPDATE_GROUPS', groups: { [SET]: { jid: SET, name: 'Alpha', type: 'group', map: BOARD } } } as never);
  dispatch({ type: 'TOGGLE_ACTIVE_GROUP', jid: SET } as never);
});
afterEach(() => jest.useRealTimers());

// Each row lists all rights that are granted, so one too many fails as well as one too few. Among
// several drawings, transforming and line styles fall away.
test.each([
  ['a pen', [PEN], 'canColor canDelete canTransform canSetLineStyle canSetLineEndings canLock'],
  ['a locked drawing', [LOCKED], 'canLock'],
  ['a protected one', [PROTECTED], ''],
  ['a protected one among others', [PROTECTED, PEN, FILE], 'canColor canDelete canLock'],
  ['a file', [FILE], 'canOpen'],
  ['somebody', [feature('bob@h/1', 'resource')], 'canFollow canGetNavMenu'],
  ['an address', [feature('lookupMarker', 'marker', { address: 'Quay 1' }, Layer.Marker)], 'canHide canCopyAddress canGetDirections'],
])('what can be done with %s', (_, selection, expected) => {
  const rights = selectionRights(getState(), { type: 'map', jid: BOARD } as never, selection);
  const granted = Object.entries(rights).flatMap(([name, isGranted]) => (isGranted ? name : []));
  // Both sides are sorted, as the order means nothing. The filter makes an empty text an empty
  // list instead of one empty name.
  expect(granted.sort()).toEqual(expected.split(' ').filter(Boolean).sort());
});

test('an image is drawn on by those who may change it', () => {
  // The same pen on the same object as in the table above; only the type of the screen differs.
  const rights = selectionRights(getState(), { type: 'whiteboard', jid: BOARD } as never, [PEN]);
  expect(rights).toMatchObject({ canDelete: false, canColor: false, canTransform: false, canSetLineStyle: false });
});

test('deleting takes only what is neither locked nor protected nor a file, and can be taken back', () => {
  const toolbar = holding(PEN, LOCKED, PROTECTED, FILE);
  deleteSelection(toolbar);
  // Of the four that were held only the pen has gone; 'rect' was never selected.
  expect(Object.keys(stored()).sort()).toEqual(['locked', 'protected', 'rect']);
  // What could not be deleted stays selected.
  expect(toolbar.state().selection.map(({ id }) => id)).toEqual(['locked', 'protected', FILE.id]);
  undoChange(toolbar);
  expect(stored().pen.properties).toEqual(PEN.properties);
  expect(calls.at(-1)).toContain('createFeature');
});

test('what others have deleted or locked meanwhile is neither changed nor taken back', () => {
  const toolbar = holding(PEN, RECT);
  const geometry = { type: 'Point', coordinates: [5, 53] };
  // Reports a new place as the page does, with no more than the type among the properties.
  const move = (...features: SelectedFeature[]) =>
    handleUpdates(toolbar, { features: features.map(({ id, properties: { type } }) => ({ id, geometry, properties: { type } })) });
  handleDrawn(toolbar, 'rect');
  move(PEN, RECT);
  // Dispatched directly, as if by others: the pen disappears and the rectangle is locked after
  // both have been moved.
  dispatch({ type: 'REMOVE_FEATURES', jid: BOARD, features: ['pen'] });
  dispatch({ type: 'ADD_FEATURE', jid: BOARD, feature: { ...stored().rect, properties: { type: 'rect', lock: true } } });
  // Taken after the work of the others, so any trace of the move or the undo below would show.
  const now = stored();
  move(PEN);
  undoChange(toolbar);
  expect(stored()).toEqual(now);
  // One undo has also dropped the steps that could no longer be taken back, instead of leaving
  // them for further presses.
  expect(toolbar.state().steps).toEqual([]);
});

test('undo takes back only what others have left as it was', () => {
  // The layer is taken off because stored drawings have none.
  const { layer, ...circle } = feature('circle', 'circle', { color: '0000FF', radius: 5, label: '' });
  const place = (lon: number) => ({ type: 'Point', coordinates: [lon, 53] });
  dispatch({ type: 'ADD_FEATURE', jid: BOARD, feature: circle });
  const toolbar = holding();
  handleDrawn(toolbar, 'circle');
  // One step changes two things: the place, and the radius from 5 to 9.
  handleUpdates(toolbar, { features: [{ id: 'circle', geometry: place(5), properties: { type: 'circle', radius: 9 } }] });
  const { properties } = asTold(stored().circle);
  // Bob moves the circle again and recolours it, but leaves the radius at 9.
  const byBob = { geometry: place(6), properties: { ...properties, color: 'FF0000', modifiedBy: 'bob@h/1' } };
  dispatch({ type: 'ADD_FEATURE', jid: BOARD, feature: { id: 'circle', ...byBob } });
  undoChange(toolbar);
  // Only the radius goes back, to 5. The place and the colour are Bob's by now, and he remains the
  // last author.
  expect(stored().circle).toEqual({ id: 'circle', ...byBob, properties: { ...byBob.properties, radius: 5 } });
  // What he has worked on does not go either.
  undoChange(toolbar);
  expect(stored()).toHaveProperty('circle');
});

test('one unlocked drawing is enough for all to be locked; a protected one keeps its lock', () => {
  const toolbar = holding(PEN, LOCKED, PROTECTED);
  // A drawing without a lock property counts as unlocked.
  const locks = () => ['pen', 'locked', 'protected'].map((id) => !!stored()[id].properties.lock);
  lockSelection(toolbar);
  // The pen was unlocked, so both are locked. The next call finds no unlocked one that it may
  // change and unlocks them; the protected one is not counted either time.
  expect(locks()).toEqual([true, true, false]);
  lockSelection(toolbar);
  expect(locks()).toEqual([false, false, false]);
});

test('a line style is for the drawing that was selected when it was chosen', () => {
  const toolbar = holding(PEN);
  handleLineStyleUpdate(toolbar, { start: 1, end: 2, thickness: 8 });
  // Within the 300 ms, so thickness 9 takes the place of 8.
  handleLineStyleUpdate(toolbar, { start: 1, end: 2, thickness: 9 });
  // The selection moves on while the style still waits; it must reach the pen all the same.
  handleSelection(toolbar, [RECT]);
  jest.advanceTimersByTime(300);
  expect(stored().pen.properties).toMatchObject({ lineWidth: 9, lineEnd: 2 });
  expect(stored().rect.properties).toEqual(RECT.properties);
});

test('others may restyle or lock the drawing that is held', () => {
  const toolbar = holding(PEN);
  const others = (properties: object) =>
    dispatch({ type: 'ADD_FEATURE', jid: BOARD, feature: { ...PEN, properties: { type: 'pen', ...properties } } });
  others({ lineWidth: 16, color: 'FF0000' });
  toggleLineStylePalette(toolbar, true);
  // The page had told only the type, so the width and the colour can only have come from the
  // store.
  expect(toolbar.state()).toMatchObject({ lineWidth: 16, penColor: '#FF0000' });
  handleLineStyleUpdate(toolbar, { start: 1, end: 1, thickness: 8 });
  // The lock arrives while thickness 8 is waiting. Rights are looked at again when it is applied,
  // so the width stays 16.
  others({ lineWidth: 16, lock: true });
  jest.advanceTimersByTime(300);
  expect(stored().pen.properties.lineWidth).toBe(16);
});

test('who only looks at what a drawing is like does not become its last author', () => {
  const text = feature('text', 'text', { label: 'Gate', color: 'FF0000', fill: '00000040', textSize: 2 });
  dispatch({ type: 'ADD_FEATURE', jid: BOARD, feature: text });
  const line = holding(PEN);
  // The pen has no line properties, and these are the values a new toolbar starts with, so they
  // count as no change.
  handleLineStyleUpdate(line, { start: 1, end: 1, thickness: 4 });
  // Lets the waiting style run out before another toolbar is made.
  jest.advanceTimersByTime(300);
  const toolbar = holding(text);
  setTextSize(toolbar, 2);
  saveNotes(toolbar, { label: 'Gate', notes: '' });
  toggleColorPalette(toolbar);
  const palette = getState().modalMetadata as ModalMetadata;
  // The same colours as stored, written differently: small letters and a full alpha must not pass
  // for a change.
  palette.onColor!({ color: '#ff0000ff', fillColor: '#00000040' });
  expect(WhiteboardApi.queueFeatureUpdate).not.toHaveBeenCalled();
  expect([...line.state().steps, ...toolbar.state().steps]).toEqual([]);
  // What the page has told when it was tapped is older than what it is like now.
  dispatch({ type: 'ADD_FEATURE', jid: BOARD, feature: { ...text, properties: { ...text.properties, textSize: 3 } } });
  // The store says 3 by now, so the same call that did nothing before is a real change.
  setTextSize(toolbar, 2);
  expect(stored().text.properties.textSize).toBe(2);
});

test('the star that tells of notes is only for the page', () => {
  const toolbar = holding(PEN);
  saveNotes(toolbar, { label: 'Gate', notes: 'Key inside' });
  // Comparing the whole list also shows that the page gets nothing else, the notes included.
  expect(calls).toEqual(['updateFeature("["pen",["UpdateLabel","*Gate"]]")']);
  expect(stored().pen.properties).toMatchObject({ label: 'Gate', notes: 'Key inside' });
});
