import { RoomManager, type RoomEmitters } from './room';
import type { Role } from './types';

const EMITTERS = ['lobby', 'callJoin', 'watcher', 'broadcaster', 'callLeave', 'leave', 'kick', 'requestCallLimit', 'requestMembership'];

const STREAM = { getTracks: () => [] as MediaStreamTrack[] } as MediaStream;

/** In a room whose service says only what the test says. */
const start = () => {
  const sent: string[] = [];
  const heard: string[] = [];
  const emitters = Object.fromEntries(EMITTERS.map((name) => [name, () => void sent.push(name)])) as unknown as RoomEmitters;
  const room = new RoomManager('g1@group.quelm.test', {}, emitters);
  const controller = room.createController({
    onKicked: () => heard.push('kicked'),
    onMembershipUpdate: (membership) => heard.push(membership.me.role),
  });
  const announce = (role: Role, id = 'me') =>
    room.pump({ type: 'membership_update', payload: { [id]: { id, userId: `${id}@quelm.test/hh.1`, role } } });
  room.pump({ type: 'connect', payload: { sid: 'me' } });
  announce('lobby');
  sent.length = heard.length = 0;
  return { controller, announce, sent, heard };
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
