/*
 * Tests how RoomManager reconciles what the user wishes with what the service announces, and what
 * the screen hears of it. Wishes go through the controller, while announce and list play the
 * service, so a test decides how late and in which order answers come. Requests gather by name in
 * sent, and the screen's news in heard. A room from start is settled in the lobby; one from open
 * still waits for its first answers.
 */
import { Watch } from './peers';
import { RoomManager, type RoomEmitters } from './room';
import type { Role } from './types';

/**
 * The emitters for offers, answers and candidates are left out: nobody else watches while this
 * device broadcasts, and onOffer is mocked where offers come, so no link is opened.
 */
const EMITTERS = ['lobby', 'callJoin', 'watcher', 'broadcaster', 'callLeave', 'leave', 'kick', 'requestCallLimit', 'requestMembership'];

const STREAM = { getTracks: () => [] as MediaStreamTrack[] } as MediaStream;

/** Tells how many of its tracks were stopped. */
const createStream = () => {
  const stop = jest.fn();
  return { stop, stream: { getTracks: () => [{ stop }] } as unknown as MediaStream };
};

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
  // Emptied in place, because the emitters and listeners go on writing to these same arrays.
  opened.sent.length = opened.heard.length = 0;
  return opened;
};

test('who is removed from the call is told, and is not who leaves it', () => {
  const { controller, announce, sent, heard } = start();
  controller.watch();
  announce('watcher');
  // With no wish open, a lobby for a device in the call means removal. The room tells of it while
  // still handling the update, so kicked is heard before lobby, and nothing is sent.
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
  // Four wishes are open, and each answer strikes out the oldest: after the first, lobby, watcher
  // and broadcaster remain. As long as one is left, the screen is shown the last wish instead of
  // the answer.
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
  // The answer to requestMembership goes on in a promise. If this device were missing from the
  // list, the lobby would be asked for again, and sent would show it.
  await new Promise(setImmediate);
  expect(heard).toEqual(Array(4).fill('watcher'));
  expect(sent).toEqual(['lobby', 'requestCallLimit', 'requestMembership', 'callJoin', 'watcher']);
});

test.each([
  ['while there is no connection', ['disconnect', 'join']],
  ['before the phone notices that there is none', ['join', 'disconnect']],
])('who joins %s is in the call as soon as it is back', async (_, steps) => {
  const { room, controller, announce, list, sent, heard } = start();
  for (const step of steps)
    if (step === 'join') controller.watch();
    else room.pump({ type: 'disconnect' });
  sent.length = 0;
  // Watcher is still the newest open wish, so the room repeats the whole way in and then awaits
  // lobby and watcher, in this order.
  room.pump({ type: 'connect', payload: { sid: 'me' } });
  announce('lobby');
  list('lobby');
  announce('watcher');
  await new Promise(setImmediate);
  expect(heard).toEqual(Array(3).fill('watcher'));
  expect(sent).toEqual(['lobby', 'callJoin', 'watcher', 'requestCallLimit', 'requestMembership']);
});

test('a connection that comes back leads through the lobby before the list is asked for, or news of the others would be missed', () => {
  const { room, controller, announce, sent } = start();
  controller.watch();
  announce('watcher');
  sent.length = 0;
  room.pump({ type: 'disconnect' });
  // The service had confirmed the watching before the break, so no wish is open and the device
  // goes back to the lobby instead of joining again.
  room.pump({ type: 'connect', payload: { sid: 'next' } });
  expect(sent).toEqual(['lobby', 'callLeave', 'requestCallLimit', 'requestMembership']);
});

test('who leaves and joins while a colleague begins to broadcast stays in the call', () => {
  const { controller, announce, heard } = start();
  controller.broadcast(STREAM);
  announce('broadcaster');
  controller.lobby();
  controller.watch();
  // Lobby and watcher are awaited, but this watcher comes from the colleague's broadcast. Counted
  // as an answer, it would strike out both wishes, and the lobby after it would look like a
  // removal.
  announce('watcher');
  announce('broadcaster', 'ann');
  announce('lobby');
  announce('watcher');
  expect(heard).toEqual(['broadcaster', ...Array(4).fill('watcher')]);
});

test('who closes the window, opens it again and joins at once stays in the call, and sees nobody who has left meanwhile', () => {
  const { room, controller, announce } = open();
  controller.close();
  const heard: string[] = [];
  const again = room.createController({
    onKicked: () => heard.push('kicked'),
    onMembershipUpdate: (membership) => heard.push(`${membership.me.role} of ${Object.keys(membership).join()}`),
  });
  room.pump({ type: 'connect', payload: { sid: 'me' } });
  // The connection is the same, so two lobbies are awaited, one for each opening of the window.
  // This answers the first; the one after watch answers the second and leaves watcher open.
  announce('lobby');
  announce('lobby', 'ann');
  again.watch();
  announce('lobby');
  // Ann is missing from this whole list, so the room treats her as if she had been announced with
  // the role none.
  room.pump({ type: 'membership_update', payload: { me: { id: 'me', userId: 'me@quelm.test/hh.1', role: 'lobby' } }, isWhole: true });
  announce('watcher');
  expect(heard.slice(2)).toEqual(['watcher of me,ann', 'watcher of me', 'watcher of me']);
});

test('what is recorded while there is no connection is switched off with the broadcast', () => {
  const { room, controller } = start();
  const [camera, screen] = [createStream(), createStream()];
  room.pump({ type: 'disconnect' });
  // Without a connection there is no Broadcast to stop the camera, so the room does it itself when
  // the screen replaces it, and stops the screen when the user leaves.
  controller.broadcast(camera.stream);
  controller.replaceStream(screen.stream);
  expect([camera, screen].map(({ stop }) => stop.mock.calls.length)).toEqual([1, 0]);
  controller.lobby();
  expect(screen.stop).toHaveBeenCalled();
});

test('a camera that opens after a lost connection has ended the broadcast begins it anew', () => {
  const { room, controller, announce, sent } = start();
  controller.broadcast(STREAM);
  announce('broadcaster');
  room.pump({ type: 'disconnect' });
  room.pump({ type: 'connect', payload: { sid: 'next' } });
  sent.length = 0;
  // The new connection has led back to the lobby, so replacing the stream also has to wish for
  // broadcaster.
  controller.replaceStream(STREAM);
  expect(sent).toEqual(['callJoin', 'broadcaster']);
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
  // A new offer throws away what was kept for ann, the candidate of the first offer included.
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
