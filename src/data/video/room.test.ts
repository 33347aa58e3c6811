import { Watch } from './peers';
import { RoomManager, type RoomEmitters } from './room';
import type { Role } from './types';

const EMITTERS = ['lobby', 'callJoin', 'watcher', 'broadcaster', 'callLeave', 'leave', 'kick', 'requestCallLimit', 'requestMembership'];

const STREAM = { getTracks: () => [] as MediaStreamTrack[] } as MediaStream;

/** In a room whose service says only what the test says. */
const open = (connections = ['me']) => {
  const sent: string[] = [];
  const heard: string[] = [];
  const emitters = Object.fromEntries(EMITTERS.map((name) => [name, () => void sent.push(name)])) as unknown as RoomEmitters;
  const room = new RoomManager('g1@group.quelm.test', {}, emitters);
  const controller = room.createController({
    onKicked: () => heard.push('kicked'),
    onMembershipUpdate: (membership) => heard.push(membership.me.role),
  });
  const tell = (role: Role, id: string, isWhole?: true) =>
    room.pump({ type: 'membership_update', payload: { [id]: { id, userId: `${id}@quelm.test/hh.1`, role } }, isWhole });
  const announce = (role: Role, id = 'me') => tell(role, id);
  const list = (role: Role) => tell(role, 'me', true);
  for (const sid of connections) {
    sent.length = 0;
    room.pump({ type: 'connect', payload: { sid } });
  }
  return { room, controller, announce, list, sent, heard };
};

/** The same, when the service has let this device in. */
const start = () => {
  const opened = open();
  opened.announce('lobby');
  opened.list('lobby');
  opened.sent.length = opened.heard.length = 0;
  return opened;
};

test('who is removed from the call is told, and is not who leaves it', () => {
  const { controller, announce, sent, heard } = start();
  controller.watch();
  announce('watcher');
  announce('lobby');
  expect(heard).toEqual(['watcher', 'kicked', 'lobby']);
  controller.watch();
  announce('watcher');
  controller.lobby();
  announce('lobby');
  expect(heard.slice(3)).toEqual(['watcher', 'lobby']);
  expect(sent).toEqual(['callJoin', 'watcher', 'callJoin', 'watcher', 'lobby', 'callLeave']);
});

test('on a slow line the answer to the last press but one throws nobody back', () => {
  const { controller, announce, sent, heard } = start();
  controller.watch();
  controller.lobby();
  controller.watch();
  controller.broadcast(STREAM);
  for (const role of ['watcher', 'lobby', 'watcher', 'broadcaster'] as const) announce(role);
  expect(heard).toEqual(Array(4).fill('broadcaster'));
  announce('watcher');
  expect(sent).toEqual(['callJoin', 'watcher', 'lobby', 'callLeave', 'callJoin', 'watcher', 'broadcaster', 'watcher']);
});

test('of two who broadcast at once, the one whom the service names last goes on', () => {
  const { controller, announce, sent } = start();
  controller.broadcast(STREAM);
  announce('broadcaster', 'ann');
  announce('broadcaster');
  expect(sent).toEqual(['callJoin', 'broadcaster']);
  announce('broadcaster', 'ann');
  expect(sent).toEqual(['callJoin', 'broadcaster', 'watcher']);
});

test.each([
  ['the opening of the window', ['me']],
  ['a new connection', ['before', 'me']],
])('who joins before the service has answered %s stays in the call', async (_, connections) => {
  const { controller, announce, list, sent, heard } = open(connections);
  controller.watch();
  announce('lobby');
  list('lobby');
  announce('watcher', 'ann');
  announce('watcher');
  await new Promise(setImmediate);
  expect(heard).toEqual(Array(4).fill('watcher'));
  expect(sent).toEqual(['lobby', 'requestCallLimit', 'requestMembership', 'callJoin', 'watcher']);
});

test('who joins while there is no connection is in the call as soon as it is back', async () => {
  const { room, controller, announce, list, sent, heard } = start();
  room.pump({ type: 'disconnect' });
  controller.watch();
  sent.length = 0;
  room.pump({ type: 'connect', payload: { sid: 'me' } });
  announce('lobby');
  list('lobby');
  announce('watcher');
  await new Promise(setImmediate);
  expect(heard).toEqual(Array(3).fill('watcher'));
  expect(sent).toEqual(['lobby', 'callJoin', 'watcher', 'requestCallLimit', 'requestMembership']);
});

test('only the pictures of the broadcaster are shown, also when they come before the news of who that is', () => {
  const shown: string[] = [];
  jest.spyOn(Watch.prototype, 'onOffer').mockImplementation((id, { sdp }) => void shown.push(`${id} ${sdp}`));
  jest.spyOn(Watch.prototype, 'onCandidate').mockImplementation(async (id, { candidate }) => void shown.push(`${id} ${candidate}`));
  const { room, controller, announce } = start();
  const offer = (sid: string, sdp: string) => room.pump({ type: 'offer', payload: { sid, offer: { type: 'offer', sdp } } });
  const find = (sid: string, candidate: string) => room.pump({ type: 'candidate', payload: { sid, candidate: { candidate } } });

  controller.watch();
  announce('watcher');
  offer('ann', 'first');
  find('ann', 'old');
  offer('ann', 'second');
  find('ann', 'new');
  offer('bob', 'other');
  expect(shown).toEqual([]);
  announce('broadcaster', 'ann');
  find('ann', 'newer');
  find('bob', 'other');
  expect(shown).toEqual(['ann second', 'ann new', 'ann newer']);
  announce('watcher', 'ann');
  announce('broadcaster', 'bob');
  offer('ann', 'late');
  expect(shown.slice(3)).toEqual(['bob other', 'bob other']);
});
