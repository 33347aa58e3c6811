/*
 * Tests the searches on the map, the home location and the refresh of locations through a real
 * store and toolbar, with the server calls mocked. Each test opens a toolbar, presses an option of
 * the dialog held in the store and submits a text, as a user would. What the page is told to do is
 * collected in calls, and what the user is told is read from the mocked showToast.
 */
import { ProfileApi } from '../../data/account/profileApi';
import { Layer } from '../../data/drawings/layers';
import type { SelectedFeature } from '../../data/drawings/pageContract';
import { WhiteboardApi } from '../../data/drawings/whiteboardApi';
import { GroupApi } from '../../data/sets/requests';
import { RequestError } from '../../net/request';
import { showToast } from '../../platform/toast';
import { AppStore } from '../../root/store';
import { handleSelection, onSelectionEdit } from './editing';
import { handlePanToSearchMarker, openSearchOnMapModal } from './finding';
import { openOptionsMenu } from './modules';
import { setHomeLocation } from './places';
import { createToolbar, hideToolbarMenus, setActiveTool, TOOL_TYPE, type Toolbar } from './toolbar';

jest.mock('../../platform/toast', () => ({ showToast: jest.fn() }));

const { dispatch, getState } = AppStore;
const [SET, DEPT] = ['g1@group.h', 'd@dept.h'];
const LOST = 'Unable to reach the server. Check your connection and try again.';

const OLD: SelectedFeature = {
  id: 'old',
  label: '',
  layer: { id: 'l', type: Layer.Annotation, remote: false },
  geometry: { type: 'Point', coordinates: [4.9, 52.3] },
  properties: { type: 'text' },
};

/**
 * Shared by all toolbars that open creates, and emptied before each test.
 */
let calls: string[] = [];
const open = () =>
  createToolbar({
    type: 'map',
    jid: '5@object.h',
    view: SET,
    // Cuts everything up to the last "bridge.", and a "whiteboard." right after it, so that a
    // script ending in bridge.whiteboard.renderHome(1) is kept as renderHome(1).
    injectScript: (script) => calls.push(script.replace(/.*bridge\.(?:whiteboard\.)?/s, '')),
    addIconData: () => undefined,
  });
const modal = () => getState().modalMetadata as any;
/**
 * Options can be empty where an entry is not offered, hence the careful look at the text.
 */
const press = (text: string) =>
  modal()
    .options.find((option: any) => option?.text === text)
    .onSelect();
const submit = (typed: string) => modal().onSubmit(typed);
/**
 * A timer fires only after the promise callbacks that are already waiting, so mocked answers have
 * been worked through by then.
 */
const settled = () => new Promise((done) => setTimeout(done));

beforeEach(() => {
  calls = [];
  jest.mocked(showToast).mockClear();
  const integrations = [{ integration_id: 4, name: 'rapidsos_integration' }];
  dispatch({ type: 'UPDATE_DEPTS', depts: { [DEPT]: { jid: DEPT, name: 'Fire', use_rapidsos: true, integrations } } } as never);
  dispatch({ type: 'SET_DEFAULT_DEPT', deptJid: DEPT } as never);
  dispatch({ type: 'UPDATE_GROUPS', groups: { [SET]: { jid: SET, name: 'Alpha', type: 'group', map: '5@object.h' } } } as never);
  // The action toggles and the store outlives a test, so a second dispatch would switch the group
  // off again.
  if (!getState().activeGroups.includes(SET)) dispatch({ type: 'TOGGLE_ACTIVE_GROUP', jid: SET } as never);
});

// Words are given where a toast is expected. A refusal with status 400 reads as no data, a network
// failure as a lost connection, and a latitude sent as text still counts as a position.
test.each<[string, () => Promise<any>, string | undefined]>([
  ['is shown where they are', async () => ({ jid: '9@object.h', latitude: '52.3', longitude: 4.9 }), undefined],
  ['has no position yet', async () => ({ jid: '9@object.h', latitude: null }), 'RapidSOS has no data for +31 (0)20'],
  ['is unknown', () => Promise.reject(new RequestError('', { status: 400, reason: 'x' })), 'RapidSOS has no data for +31 (0)20'],
  ['cannot be asked for without a connection', () => Promise.reject(new RequestError('', { reason: 'network' })), LOST],
])('a caller %s', async (_, reply, words) => {
  const ask = jest.spyOn(WhiteboardApi, 'rapidSOSApi').mockImplementation(reply);
  openSearchOnMapModal(open());
  press('RapidSOS');
  submit('+31 (0)20');
  await settled();
  // Only the digits of the number are sent, and the integration id 4 of the department goes along
  // as text.
  expect(ask).toHaveBeenCalledWith('31020', SET, '4');
  expect(jest.mocked(showToast).mock.calls).toEqual(words ? [[words]] : []);
  // A failure leaves the map alone; a success moves it exactly once, with the longitude first.
  expect(calls).toEqual(words ? [] : [expect.stringContaining('[4.9,52.3]')]);
});

test('a place without an address is named as one types it, the latitude first', async () => {
  jest.spyOn(WhiteboardApi, 'geocode').mockResolvedValue({ status: 200, body: {} });
  openSearchOnMapModal(open());
  press('Lookup Coordinates');
  submit('52.3796, 4.908');
  await settled();
  // The marker takes the longitude first, while its label keeps the order in which people type.
  expect(calls).toContainEqual(expect.stringContaining('renderLookup([4.908,52.3796], "52.3796° N, 4.908° E"'));
});

test.each<[string, (toolbar: Toolbar) => void]>([
  [
    'draws',
    (toolbar) => {
      // The new line is held as soon as it has been drawn.
      for (const tool of [TOOL_TYPE.PEN, TOOL_TYPE.SELECT]) setActiveTool(toolbar, tool);
    },
  ],
  ['selects another drawing', (toolbar) => handleSelection(toolbar, [{ ...OLD, id: 'new' }])],
  [
    'writes notes on the one that was selected',
    (toolbar) => {
      onSelectionEdit(toolbar);
      // A touch of the map only hides them.
      hideToolbarMenus(toolbar);
    },
  ],
])('whoever %s while an address is looked up keeps it, and the map below it', async (_, work) => {
  // The promise hands out its resolve function at once, so the test decides when the address
  // arrives and can do other work before it.
  let answer!: (reply: object) => void;
  jest.spyOn(WhiteboardApi, 'geocode').mockReturnValue(new Promise((resolve) => (answer = resolve as typeof answer)));
  const toolbar = open();
  setActiveTool(toolbar, TOOL_TYPE.SELECT);
  handleSelection(toolbar, [OLD]);
  openSearchOnMapModal(toolbar);
  press('Lookup Coordinates');
  submit('52.3796, 4.908');
  work(toolbar);
  // Forgets what the work itself has caused; only what the late answer does is left to be
  // compared.
  calls = [];
  answer({ status: 200, body: { address: 'Quay 1' } });
  await settled();
  // The marker is still drawn, but nothing else happens: no move of the map and no change of tool
  // or selection.
  expect(calls).toEqual([expect.stringContaining('renderLookup')]);
});

test('an address without a place takes the one before it off the map, and cannot become the home', () => {
  const toolbar = open();
  handlePanToSearchMarker(toolbar, [4.9, 52.3], '1. Quay');
  handlePanToSearchMarker(toolbar, undefined, '2. Old Quay');
  // The place is gone from the state as well as from the map, and it is the state that the home is
  // taken from.
  expect([toolbar.state().search?.place, calls.at(-1)]).toEqual([undefined, expect.stringContaining('removeMarker')]);
});

test('an empty record among the found addresses hides none of the others', async () => {
  const found = (name: string) => ({ name, lat: 52.3, lon: 4.9 });
  jest.spyOn(WhiteboardApi, 'geocode').mockResolvedValue({ status: 200, body: [found('Quay'), null, found('Old Quay')] });
  const toolbar = open();
  openSearchOnMapModal(toolbar);
  press('Lookup Address');
  submit('Quay');
  await settled();
  // The numbering closes the gap: the third record becomes number 2.
  expect(toolbar.state().search?.results?.map(({ label }) => label)).toEqual(['1. Quay', '2. Old Quay']);
});

test('an answer that cannot be read ends the search', async () => {
  // The body is an object where a list is expected, so reading it throws.
  jest.spyOn(WhiteboardApi, 'geocode').mockResolvedValue({ status: 200, body: { success: false } });
  const toolbar = open();
  openSearchOnMapModal(toolbar);
  press('Lookup Address');
  submit('Quay');
  // Looked at before anything is awaited: the search is marked as running as soon as the text is
  // submitted.
  expect(toolbar.state().search).toEqual({ running: true });
  await settled();
  expect(toolbar.state().search?.error?.reason).toBe('Sorry, something went wrong.');
});

test('a home that the server has not taken does not stay on the map', async () => {
  // The first reply is empty and counts as not taken, the second one succeeds.
  jest.spyOn(ProfileApi, 'updateProfile').mockResolvedValueOnce(undefined).mockResolvedValueOnce({ success: true });
  const toolbar = open();
  setHomeLocation(toolbar, [4.9, 52.3], 1);
  await settled();
  expect(calls.at(-1)).toContain('removeMarker');
  setHomeLocation(toolbar, [4.9, 52.3], 1);
  await settled();
  expect(calls.at(-1)).toContain('renderHome');
  // One toast for each attempt, in their order.
  expect(jest.mocked(showToast).mock.calls).toEqual([[LOST], ['Successfully updated "Home Location"!']]);
});

test('nobody is asked for their place in silence when the connection is lost', async () => {
  // An error without a status or a reason is also told as a lost connection.
  jest.spyOn(GroupApi, 'groupCheckout').mockRejectedValue(new RequestError('No answer'));
  openOptionsMenu(open());
  press('Refresh Locations');
  await settled();
  expect(jest.mocked(showToast).mock.calls).toEqual([[LOST]]);
});
