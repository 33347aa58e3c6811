import { signInApp, until } from '../../../scripts/testing/appSession';
import { startServer, type TestServer } from '../../../scripts/testing/server';
import { toasts } from '../../platform/overlays';
import { AppStore } from '../../root/store';
import type { ObjectRecord, RetractedNode } from '../files/types';
import { toggleActiveGroup, updateMyAffiliation } from '../sets/actions';
import { requestItems } from '../sets/itemQuery';
import { fetchGroupData } from '../sets/loading';
import { updateGroups } from '../sets/records';
import { setRoute } from '../view/navigation';
import { parseAddress } from './address';
import { openDeepLink } from './router';

const { dispatch, getState } = AppStore;
const ME = 'alice@localhost';
const [BRAVO, TEAM, COMMAND] = [2, 4, 7].map((number) => `g${number}@group.localhost`);
const HARBOUR_FIRE = 'i1@incident.localhost';
let server: TestServer;

const open = (link: string) => {
  const [path, query] = link.split('?');
  return dispatch(openDeepLink(parseAddress(path.split('/'), Object.fromEntries(new URLSearchParams(query)))!));
};

beforeAll(async () => {
  server = await startServer();
  await signInApp(server, 'alice');
  await dispatch(fetchGroupData({ [BRAVO]: true }));
});
afterAll(() => server.stop());
beforeEach(() => {
  dispatch(toggleActiveGroup(ME));
  dispatch(setRoute('/command/groups'));
  toasts.entries().forEach(({ id }) => toasts.remove(id));
});

test.each([
  ['chat', '/command/text', ME],
  ['chat/user/bob', '/command/text/?recipient=bob@localhost', ME],
  ['chat/group/g2', '/command/text', BRAVO],
  ['group/incident/i1', '/command/groups', 'i1@incident.localhost'],
  ['incident/i1', '/command/groups', 'i1@incident.localhost'],
  ['group/group/g2?nodeId=999999', '/command/files/999999', BRAVO],
  ['group/group/g2?nodeId=-1', '/command/groups', BRAVO],
  ['user/bob', '/userProfile/settings/bob@localhost', ME],
  ['roster/g2', '/command/roster/g2@group.localhost', ME],
  ['archive?nodeId=12', '/command/archive/12', ME],
])('%s leads to %s', (link, route, workspace) => {
  expect(open(link)).toBe(true);
  expect(getState()).toMatchObject({ route, activeGroups: [workspace] });
});

test.each(['chat/group/g99', 'map/1', 'archive/dept/d2', 'editor', 'roster/i1'])('%s is not available', (link) => {
  expect(open(link)).toBe(false);
  expect(toasts.entries()).toHaveLength(1);
  expect(getState().route).toBe('/command/groups');
});

test('a map opens as the link shows it', () => {
  const map = getState().groups[BRAVO].map!.split('@')[0];
  expect(open(`map/${map}?center=4.9,52.3&zoom=x&layer=`)).toBe(true);
  expect(getState().route).toBe('/command/maps');
  expect(getState().whiteboardViews[BRAVO]).toEqual({ center: [4.9, 52.3] });
});

test('a file that the store lacks is looked up, and shown where it lies', async () => {
  const root = getState().groups[BRAVO].rootNodeId;
  const reply = await requestItems({ [BRAVO]: { [`files(nodeId=${root},recursive)`]: 1 } });
  const files = Object.values(reply.query![BRAVO]).find(Array.isArray) as ObjectRecord[];
  const file = files.find(({ name }) => name === 'Quay.png')!;
  const nodes = file.nodes!.map(({ nodeId, owner }): RetractedNode => [nodeId, [file.jid, owner]]);
  dispatch({ type: 'RETRACT_NODES', payload: { nodes } });
  expect(getState().objects.get(file.jid)).toBeUndefined();

  expect(open(`file/${file.jid.split('@')[0]}`)).toBe(true);
  await until(({ route }) => route.startsWith('/command/files'));
  expect(getState()).toMatchObject({ route: `/command/files/${file.nodes![0].nodeId}`, activeGroups: [BRAVO] });
});

test('a file that does not exist is looked for three times, then reported', async () => {
  expect(open('file/nothing')).toBe(true);
  await until(() => toasts.entries().length);
  expect(getState().route).toBe('/command/groups');
});

describe('after I have left a group and an incident, and another group has ended', () => {
  beforeAll(async () => {
    await dispatch(fetchGroupData({ [COMMAND]: true }));
    dispatch(updateMyAffiliation(BRAVO, 'none'));
    dispatch(updateMyAffiliation(HARBOUR_FIRE, 'none'));
    dispatch(updateGroups({ [TEAM]: { active: false } }));
  });

  test.each(['chat/group/g2', 'group/group/g2', 'roster/g2', 'chat/group/g4', 'incident/i1'])('%s is not available', (link) => {
    expect(open(link)).toBe(false);
    expect(getState()).toMatchObject({ route: '/command/groups', activeGroups: [ME] });
  });

  test('nor are their maps', () => {
    const maps = [getState().groups[BRAVO], getState().incidents[HARBOUR_FIRE]].map(({ map }) => map!.split('@')[0]);
    expect(maps.map((map) => open(`map/${map}`))).toEqual([false, false]);
    expect(getState().activeGroups).toEqual([ME]);
  });

  test('a file of the incident opens in the group of mine with which it is shared', () => {
    const [file] = [...getState().objects.values()].filter(({ name }) => name === 'Briefing.pdf');
    const there = file.nodes!.find(({ owner }) => owner === HARBOUR_FIRE)!;
    expect(open(`file/${file.jid.split('@')[0]}?nodeId=${there.nodeId}`)).toBe(true);
    expect(getState().activeGroups).toEqual([COMMAND]);
  });
});
