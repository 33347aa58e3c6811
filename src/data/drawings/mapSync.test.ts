/*
 * Dispatches actions to the real store and checks which commands an open map page receives and
 * what it then shows. `openPage` subscribes like a page and applies the commands to a map of
 * items, while `after` dispatches actions and returns the visible ids with the number of commands.
 * Counting matters as much as the result, since a needless redraw would leave the same picture.
 * The store is shared by the tests, so it is put back to `START` before each of them.
 */
import { AppStore } from '../../root/store';
import { LargeMap } from '../../core/largeMap';
import { STORE_REHYDRATE } from '../../store/rehydrate';
import type { AppAction, State } from '../../store/access';
import { objectUnread } from '../files/objectSlices';
import { BOOKMARK, QM_RAPID_SOS, QM_SITREP } from '../files/objectTypes';
import type { ObjectRecord } from '../files/types';
import { clearLocation, updateIntegrationResources } from '../positions/slices';
import { trailResources } from '../positions/trails';
import { setSitrepTypes } from '../reports/slices';
import { updateDepts } from '../sets/records';
import { registerSideEffects } from '../sideEffects';
import { toggleTrackingTrails } from './actions';
import type { AnnotationFeature } from './feature';
import { doUpdate, MAP_ACTION, readItem, STATIC_ICONS, type ItemFields } from './mapCommands';
import { mapCommandSubscriber } from './mapSync';
import { addFeatures, updateWhiteboard } from './slices';

const { dispatch, getState } = AppStore;
// Done once for the whole file, because all tests use the same store.
registerSideEffects();

const [ME, BOB, CAT, EVE] = ['me@h', 'bob@h', 'cat@h', 'eve@h'];
const [TEAM, OTHER, FIRE, POLICE] = ['g1@group.h', 'g2@group.h', 'i1@incident.h', 'd2@agency.h'];
const [MAP, OTHER_MAP, FIRE_MAP] = ['m1@object.h', 'm2@object.h', 'm3@object.h'];

const set = (jid: string, fields: object) => ({ [jid]: { jid, myAffiliation: 'member', active: true, ...fields } });
const members = (...users: string[]) => users.map((user) => ({ user, member: user, jid: user, affiliation: 'member' }));
/**
 * Everybody starts online at the same place; a test passes only the fields that differ.
 */
const device = (user: string, fields: object = {}) => ({
  [`${user}/hh`]: { full_jid: `${user}/hh`, presence: 'online', lat: 52, lon: 5, source: 'gps', ...fields },
});
/**
 * The path runs from the node itself up to the root: `node(12, TEAM, 10, 1)` has the parent 10 and
 * the path [12, 10, 1]. Without `above` the node has no parent.
 */
const node = (nodeId: number, owner: string, ...above: number[]) => ({
  nodeId,
  parentNodeId: above[0],
  owner,
  tree_path: [nodeId, ...above],
});
const file = (jid: string, fields: Partial<ObjectRecord>) => ({
  [jid]: { jid, name: jid, type: 'application/pdf', mappable: true, longitude: 5, latitude: 52, ...fields } as ObjectRecord,
});
const drawing = (id: string, properties: object = { type: 'circle', radius: 9 }): AnnotationFeature => ({
  id,
  geometry: { type: 'Point', coordinates: [5, 52] },
  properties,
});
const board = (...ids: string[]) => ({ features: Object.fromEntries(ids.map((id) => [id, drawing(id)])) });

/**
 * The overlaps are deliberate cases to keep: drawing `b` lies on two whiteboards and `plan` in two
 * sets, `old` lies in the recycle bin, Cat is only in the other set, and Eve is in neither but
 * belongs to a department.
 */
const START: Partial<State> = {
  me: ME,
  myResource: 'hh',
  appInForeground: true,
  users: { ...set(ME, {}), ...set(BOB, { alias: 'Bob' }), ...set(CAT, {}), ...set(EVE, { defaultDept: POLICE }) },
  groups: { ...set(TEAM, { map: MAP, rootNodeId: 1, incident: FIRE }), ...set(OTHER, { map: OTHER_MAP, rootNodeId: 2 }) },
  incidents: set(FIRE, { map: FIRE_MAP }),
  affiliations: { [TEAM]: members(ME, BOB), [OTHER]: members(ME, BOB, CAT) },
  resources: { ...device(ME), ...device(BOB), ...device(CAT), ...device(EVE) },
  objects: new LargeMap<ObjectRecord>().with({
    ...file('bin', { type: 'folder', mappable: false, is_recycle_bin: true, nodes: [node(10, TEAM, 1)] }),
    ...file('plan', { nodes: [node(11, TEAM, 1), node(21, OTHER, 2)] }),
    ...file('old', { nodes: [node(12, TEAM, 10, 1)] }),
    ...file('hose', { nodes: [node(22, OTHER, 2)] }),
  }),
  whiteboards: { [MAP]: board('a', 'b'), [OTHER_MAP]: board('b', 'c'), [FIRE_MAP]: board('d') } as State['whiteboards'],
};

/** What a page does with the commands. */
const openPage = (page = { board: MAP, owner: TEAM as string | undefined }) => {
  // Keyed by the id of the command, so drawing the same id again replaces the item instead of
  // adding one.
  const items = new Map<string, Partial<ItemFields> & Record<string, unknown>>();
  let count = 0;
  // The observer is called during `subscribe` itself, so the items are filled before `openPage`
  // returns.
  const { unsubscribe } = mapCommandSubscriber.subscribe(page, (commands) => {
    for (const { type, id, props } of commands) {
      // Counts a deletion too when the page has no such item; otherwise superfluous commands would
      // go unnoticed.
      count += 1;
      if (type === MAP_ACTION.DELETE) items.delete(id);
      else if (typeof props![0] === 'string') doUpdate({ set: (name, value) => (items.get(id)![name] = value) }, props!);
      else {
        // The round trip through JSON leaves only what survives as text: an undefined entry in a
        // list becomes null, and an undefined field disappears.
        const { type, fields } = readItem(JSON.parse(JSON.stringify(props)));
        // A trail adds its fields to the item that is there, so the person keeps icon and
        // position. Anything else replaces the item as a whole, and fields that are no longer sent
        // vanish.
        items.set(id, type === 'trail' ? { ...items.get(id), ...fields } : fields);
      }
    }
  });
  // A page left open would go on receiving the changes of later tests.
  closing.push(unsubscribe);
  // Shortens `bob@h/hh` to `bob` and sorts, so the expectations do not depend on the order of the
  // commands.
  const shown = () => [...items.keys()].map((id) => id.replace(/@h\/hh$/, '')).sort();
  return {
    shown,
    item: (id: string) => items.get(id),
    all: () => Object.fromEntries(items),
    /** What the page shows after that, and how many commands it took. */
    after: (...actions: AppAction[]) => {
      // Starts from zero each time, which leaves out the first drawing and earlier calls.
      count = 0;
      actions.forEach((action) => dispatch(action));
      return [shown().join(' '), count];
    },
  };
};
let closing: (() => void)[] = [];

beforeEach(() => {
  // Comes before the store is cleared, so that old pages do not observe the reset.
  closing.forEach((close) => close());
  closing = [];
  // `START` covers only some parts of the state; clearing first keeps the rest from carrying over
  // from the test before.
  dispatch({ type: 'CLEAR_STATE' });
  dispatch({ type: STORE_REHYDRATE, payload: { ...getState(), ...START } as State });
});

const view = (props: object): AppAction => ({ type: 'UPDATE_WHITEBOARD_VIEW', jid: TEAM, props });
/**
 * Names all three kinds, so choosing one empties the other two, and `overlay('files')` without
 * sets takes every overlay away.
 */
const overlay = (kind: string, ...jids: string[]) => ({
  otherGroupOverlays: { files: {}, locations: {}, annotations: {}, [kind]: Object.fromEntries(jids.map((jid) => [jid, jid])) },
});
const move = (user: string, resource: object) => ({ id: `${user}/hh`, resource });
const moves = (...resources: { id: string; resource: object }[]): AppAction => ({ type: 'BATCH_UPDATE_RESOURCES', resources });

test('a map shows the people, files and drawings of its set, an image only what is drawn on it', () => {
  // `d` comes from the whiteboard of the incident that the set belongs to. Cat, Eve and `old` are
  // absent, for the reasons laid out in `START`.
  expect(openPage().shown()).toEqual(['a', 'b', 'bob', 'd', 'me', 'plan']);
  // Without an owner there are no people, files or incident, just the drawings of the one
  // whiteboard.
  expect(openPage({ board: OTHER_MAP, owner: undefined }).shown()).toEqual(['b', 'c']);
});

test('one moved person is one command, and one who goes offline or leaves is gone', () => {
  const page = openPage();
  // Bob is named twice in one batch and must still cost one command; Cat moves as well but is not
  // on this map.
  const BATCH = moves(move(BOB, { lat: 53, lon: 6 }), move(BOB, { presence: 'unavailable' }), move(CAT, { lat: 53 }));
  expect(page.after(BATCH)).toEqual(['a b bob d me plan', 1]);
  // The second word about Bob does not bring him back to where he was.
  expect(page.item(`${BOB}/hh`)).toMatchObject({ coordinates: [6, 53], label: 'Bob', colors: [null, null, '#FA9F1B', '#ccc'] });
  // Offline takes him off the map, whereas unavailable above left him on it.
  expect(page.after(moves(move(BOB, { presence: 'offline' })))).toEqual(['a b d me plan', 1]);
  // Zero is a real coordinate, so a check for truthy values would wrongly lose him here.
  expect(page.after(moves(move(BOB, { presence: 'online', lat: 0, lon: 0 })))).toEqual(['a b bob d me plan', 1]);
  expect(page.after({ type: 'UPDATE_USERS', users: { [BOB]: { alias: 'Robert' } } })).toEqual(['a b bob d me plan', 1]);
  expect(page.item(`${BOB}/hh`)).toMatchObject({ coordinates: [0, 0], label: 'Robert' });
  // Only the membership changes; his device is still online with a position.
  const leave: AppAction = { type: 'UPDATE_AFFILIATIONS', sets: { [TEAM]: [{ user: BOB, affiliation: 'none' }] } };
  expect(page.after(leave)).toEqual(['a b d me plan', 1]);
});

// Each row has a title, the choice, the ids then shown and the number of commands. Other drawings
// take two commands for one new id: `b` is drawn again along with `c`, because all features of a
// newly shown whiteboard count as changed. Moving the view takes none.
test.each([
  ['other people', view(overlay('locations', OTHER)), 'a b bob cat d me plan', 1],
  ['other drawings', view(overlay('annotations', OTHER)), 'a b bob c d me plan', 2],
  ['other files', view(overlay('files', OTHER)), 'a b bob d hose me plan', 1],
  ['another department', view({ externalDepts: [POLICE] }), 'a b bob d eve me plan', 1],
  ['another place', view({ center: [5, 52] }), 'a b bob d me plan', 0],
])('with %s chosen, only what is new is drawn, and it goes when it is chosen no more', (_, choice, shown, commands) => {
  const page = openPage();
  expect(page.after(choice)).toEqual([shown, commands]);
  // `b` must survive this, since it also lies on the whiteboard of the page.
  expect(page.after(view({ ...overlay('files'), externalDepts: [] }))[0]).toBe('a b bob d me plan');
});

test('a set that I leave shows nothing any more', () => {
  const page = openPage();
  page.after(view(overlay('files', OTHER)));
  expect(page.after({ type: 'UPDATE_MY_AFFILIATION', jid: OTHER, myAffiliation: 'none' })[0]).toBe('a b bob d me plan');
  expect(page.after({ type: 'UPDATE_MY_AFFILIATION', jid: TEAM, myAffiliation: 'none' })[0]).toBe('');
});

test('a set that is closed takes along what it has laid over the map', () => {
  const page = openPage();
  page.after(view(overlay('annotations', OTHER)));
  // A new name alone leaves the overlay as it is and sends nothing.
  expect(page.after({ type: 'UPDATE_GROUPS', groups: { [OTHER]: { name: 'Closing' } } })).toEqual(['a b bob c d me plan', 0]);
  // One deletion, for `c`; `b` is still found on the page's own whiteboard and is not erased.
  expect(page.after({ type: 'UPDATE_GROUPS', groups: { [OTHER]: { active: false } } })).toEqual(['a b bob d me plan', 1]);
  // Closing the incident takes its drawing `d` along, though the set itself stays open.
  expect(page.after({ type: 'UPDATE_INCIDENTS', incidents: { [FIRE]: { active: false } } })).toEqual(['a b bob me plan', 1]);
});

test('a file comes and goes with its places, and others stay out of it', () => {
  const page = openPage();
  const update = (objects: Record<string, ObjectRecord>): AppAction => ({ type: 'UPDATE_OBJECTS', objects });
  const [shown, gone] = ['a b bob d me plan', 'a b bob d me'];
  // Node 10 is the recycle bin, so having it in the path is what hides the file.
  expect(page.after(update(file('plan', { nodes: [node(11, TEAM, 10, 1)] })))).toEqual([gone, 1]);
  expect(page.after(update(file('plan', { nodes: [node(11, TEAM, 1)] })))).toEqual([shown, 1]);
  // `hose` lies only in the other set, which is not chosen here, so even a new record for it sends
  // nothing.
  expect(page.after(update(file('hose', { nodes: [node(22, OTHER, 2)] })))).toEqual([shown, 0]);
  expect(page.after(update(file('plan', { mappable: false, nodes: [node(11, TEAM, 1)] })))).toEqual([gone, 1]);
  // Puts the file back, so that the retraction below has something to erase.
  page.after(update(file('plan', { nodes: [node(11, TEAM, 1)] })));
  expect(page.after({ type: 'RETRACT_NODES', payload: { nodes: [[11, ['plan', TEAM]]] } })).toEqual([gone, 1]);
});

test('a file that was thrown away here shows as long as the other set that has it does', () => {
  const page = openPage();
  // Node 13 lies in the bin of this set, node 23 at the root of the other one.
  const both = file('both', { nodes: [node(13, TEAM, 10, 1), node(23, OTHER, 2)] });
  expect(page.after({ type: 'UPDATE_OBJECTS', objects: both })[0]).toBe('a b bob d me plan');
  // Two commands, for `both` and `hose`. `plan` is in the other set too, but is on the map already
  // and is not sent again.
  expect(page.after(view(overlay('files', OTHER)))).toEqual(['a b bob both d hose me plan', 2]);
  expect(page.after(view(overlay('files')))).toEqual(['a b bob d me plan', 2]);
});

/**
 * These files are stored before the page opens, so the changes below meet them as items already
 * drawn.
 */
const FILES = {
  ...file('smoke', { type: QM_SITREP, sitreptype: 'fire', sitrep_status: 'on', nodes: [node(14, TEAM, 1)] }),
  ...file('call', { type: QM_RAPID_SOS, _read: true, nodes: [node(15, TEAM, 1)] }),
};
const KIND = { jid: 'fire', statuses: { on: { color: '#ff0000' }, off: { color: '#00ff00' } } };
/**
 * The feed id 2 matches the overlay chosen in the test below; without that match the boat would
 * not be drawn.
 */
const feed = (longitude: number): AppAction =>
  updateIntegrationResources('7', { boat: { id: 'boat', feed_ids: [2], label: 'Boat 7', longitude, latitude: 52 } });

// Each row is a title and one action. A new kind of change that a map has to show belongs here, as
// the comparison needs no expected values.
test.each<[string, AppAction]>([
  ['the kind of a report, with its colours', setSitrepTypes([KIND])],
  ['a report that is closed elsewhere', { type: 'SET_SITREP', sitrep: { jid: 'smoke', status_color: '#00ff00', longitude: 6 } }],
  ['an emergency call that nobody has looked at', objectUnread('call')],
  ['a renamed file', { type: 'UPDATE_OBJECTS', objects: file('smoke', { name: 'Fire', nodes: [node(14, TEAM, 1)] }) }],
  ['a deleted file', { type: 'RETRACT_NODES', payload: { nodes: [[14, ['smoke', TEAM]]] } }],
  ['the colour of a department', updateDepts({ [POLICE]: { color: '0000ff' } })],
  ['what somebody does', { type: 'UPDATE_USERS', users: { [BOB]: { status: { value: 'busy', color: 'ff0000' } } } }],
  ['a position', moves(move(BOB, { lon: 6 }))],
  ['a position that is gone', clearLocation(`${BOB}/hh`)],
  ['a new member', { type: 'UPDATE_AFFILIATIONS', sets: { [TEAM]: [{ user: CAT, affiliation: 'member' }] } }],
  ['an incident that is left', { type: 'UPDATE_GROUPS', groups: { [TEAM]: { incident: undefined } } }],
  ['an outside position', feed(6)],
  ['a drawing', addFeatures(MAP, { a: drawing('a', { type: 'circle', radius: 20 }) })],
  ['a deleted drawing', { type: 'REMOVE_FEATURES', jid: MAP, features: ['a'] }],
])('an open map shows %s as one that is opened now', (_, change) => {
  dispatch({ type: 'UPDATE_OBJECTS', objects: FILES });
  dispatch(feed(5));
  // The department and the outside group must be chosen before the page opens, or the rows about
  // them would change nothing visible.
  dispatch(view({ externalDepts: [POLICE], integrationOverlays: { 2: { groupId: 2, integrationId: 7 } } }));
  const page = openPage();
  const before = page.all();
  page.after(change);
  // Guards the next line: an action without effect would make both pages equal as well.
  expect(page.all()).not.toEqual(before);
  // The second page draws everything from the present state, so any difference means that the step
  // by step commands missed something.
  expect(page.all()).toEqual(openPage().all());
});

const NO_COLOURS = [null, null];
// Each row gives the file's fields, the icon and the colours expected. A pending upload takes its
// icon from that state, not from its type. For a report the second colour is a darker first one:
// ff becomes 59, that is 255 becomes 89, about 35 percent.
test.each<[string, Partial<ObjectRecord>, number, (string | null)[]]>([
  ['a sound in a container for films', { type: 'audio/ogg' }, STATIC_ICONS.VIDEO, NO_COLOURS],
  ['an upload', { type: 'audio/mpeg', pending: true }, STATIC_ICONS.FILE_PENDING, NO_COLOURS],
  ['a camera by its link', { type: BOOKMARK, sub_type: 'camera' }, STATIC_ICONS.FILE_WEBCAM, NO_COLOURS],
  ['another link', { type: BOOKMARK, sub_type: 'bookmark' }, STATIC_ICONS.FILE_WEBPAGE, NO_COLOURS],
  ['a report of unknown state', { type: QM_SITREP, sitreptype: 'x' }, STATIC_ICONS.FILE_SITREP, ['#ffffff', '#595959']],
  ['a report', { type: QM_SITREP, status_color: '#ff0000' }, STATIC_ICONS.FILE_SITREP, ['#ff0000', '#590000']],
  ['anything else', { type: 'text/plain' }, STATIC_ICONS.FILE_DEFAULT, NO_COLOURS],
])('%s has its own mark', (_, fields, icon, colors) => {
  const page = openPage();
  page.after({ type: 'UPDATE_OBJECTS', objects: file('new', { ...fields, nodes: [node(13, TEAM, 1)] }) });
  expect(page.item('new')).toMatchObject({ icon, colors });
});

test('a whiteboard that is loaded anew loses only what has been deleted', () => {
  const page = openPage();
  page.after(view(overlay('annotations', OTHER)));
  // `a` goes and `x` comes, while `b` stays because the overlaid whiteboard has it too.
  expect(page.after(updateWhiteboard(MAP, board('x')))[0]).toBe('b bob c d me plan x');
  // A reply that could not be read
  expect(page.after(updateWhiteboard(MAP, {}))[0]).toBe('b bob c d me plan x');
});

test('a drawing of this device goes before the server has ever heard of it', () => {
  const page = openPage();
  // This action sends no commands, as the page has drawn the edit itself; the store knows `mine`,
  // but the items here do not.
  dispatch({ type: 'UPDATE_FEATURES', jid: MAP, features: { mine: drawing('mine') } });
  // Both deletions are counted, though `mine` was never among the items.
  expect(page.after({ type: 'REMOVE_FEATURES', jid: MAP, features: ['mine', 'a'] })).toEqual(['b bob d me plan', 2]);
  const notes = { type: 'text', label: 'Gate', notes: 'Blue', rotation: Math.PI / 2, textSize: '2' };
  expect(page.after({ type: 'ADD_FEATURES', jid: MAP, features: { e: drawing('e', notes), f: drawing('f') } })[1]).toBe(2);
  // The notes put the star before the label, π/2 radians become 90 degrees, and the text '2'
  // becomes a number.
  expect(page.item('e')).toMatchObject({ label: '*Gate', rotation: 90, textSize: 2, selectable: true });
});

test('what outside services report appears with the chosen groups', () => {
  const feeds = (integrationResources: Record<string, object>): AppAction => ({
    type: 'UPDATE_INTEGRATION_RESOURCES',
    integrationId: '7',
    integrationResources,
  });
  // The boat belongs to two feeds, but only group 2 is chosen later, which gives the icon `7:2`.
  const boat = { id: 'boat', feed_ids: [1, 2], label: 'Boat 7', longitude: 5, latitude: 52, course: 90 };
  const group = { groupId: 2, integrationId: 7, iconColor: '00c8ff', orientation: 'course', presentation: 'ROTATE' };
  const page = openPage();
  // The position is stored, yet no group is chosen, so the page hears nothing.
  expect(page.after(feeds({ boat }))[1]).toBe(0);
  expect(page.after(view({ integrationOverlays: { 2: group } }))[1]).toBe(1);
  // The id joins the boat and its integration. The rotation of 90 comes from `course`, the field
  // that the group names as its orientation.
  expect(page.item('boat@7')).toMatchObject({ icon: '7:2', presentation: 3, colors: ['#00c8ff'], rotation: 90, label: 'Boat 7' });
  expect(page.after(feeds({ boat: { ...boat, longitude: 6 } }))[1]).toBe(1);
  // The record still has a position; `retract` alone takes the boat away.
  expect(page.after(feeds({ boat: { ...boat, retract: true } }))).toEqual(['a b bob d me plan', 1]);
});

test('a trail has its first leg when the map is opened again, also the second one from the same place', () => {
  const id = `${BOB}/hh`;
  dispatch({ type: 'SET_ROUTE', route: '/command/maps' });
  // The hour serves as longitude and as time, so the legs are easy to read; it must be a single
  // digit. The position is stored first and then handed to the trails.
  const go = (hour: number) => {
    const resource = { lat: 52, lon: hour, timestamp: `2027-01-01T0${hour}` };
    dispatch(moves(move(BOB, resource)));
    dispatch(trailResources([{ id, resource }]));
  };
  go(1);
  dispatch(toggleTrackingTrails(TEAM, id));
  go(2);
  // The leg starts at 1, where Bob stood when the trail was switched on, not at the first move
  // after it.
  expect(openPage().item(id)!.trail).toEqual([[[1, 52], [2, 52]]]); // prettier-ignore
  dispatch(toggleTrackingTrails(TEAM, id));
  // Switched off just before and on again here, with no move between, so the new trail has to
  // begin at the place 2.
  dispatch(toggleTrackingTrails(TEAM, id));
  go(3);
  expect(openPage().item(id)!.trail!.at(-1)).toEqual([[2, 52], [3, 52]]); // prettier-ignore
});

test('a trail begins where it was switched on, and a lost connection breaks it', () => {
  const id = `${BOB}/hh`;
  // Spreading `false` adds nothing, so only the third point carries `trailEnd`.
  const points = [1, 2, 3, 4].map((n) => ({ lon: n, lat: 52, timestamp: `2027-01-0${n}`, ...(n === 3 && { trailEnd: true as const }) }));
  dispatch({ type: 'STORE_LOCATIONS', locations: { [id]: points } });
  dispatch(view({ trackingTrails: { [id]: '2027-01-02' } }));
  const page = openPage();
  // The first point is older than the start of the trail and is left out. The third ends its line,
  // so the fourth begins a new one instead of being joined to it.
  expect(page.item(id)).toMatchObject({ trailed: true, trail: [[[2, 52], [3, 52]], [[4, 52]]] }); // prettier-ignore
  expect(page.after({ type: 'UNSYNC_STATE' })[1]).toBe(1);
  expect(page.item(id)!.endTrail).toBe(true);
  expect(page.after(view({ trackingTrails: {} }))[1]).toBe(1);
  // Switching the trail off changes the item but leaves Bob on the map.
  expect(page.item(id)!.trailed).toBe(false);
});
