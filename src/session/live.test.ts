/*
 * Drives the real store, session, socket and uploads against a test server, from the log-in
 * through lost connections and restarts to the log-out. A test usually goes online, has the server
 * or a colleague do something through server.control, and then waits with until for the store to
 * show the result. The server, the store and auth are shared by all tests and are set up once. So
 * each test is followed by a log-out, and whoever changes a password or a setting on the server
 * puts it back.
 */
import isEqual from 'lodash/isEqual';
import { setTimeout as sleep } from 'node:timers/promises';
import { until } from '../../scripts/testing/appSession';
import { startServer, type Colleague, type TestServer } from '../../scripts/testing/server';
import { flushSaves } from '../core/delayedSaves';
import { nextLogin } from '../core/loginNumber';
import { clearState, setServer, setServers } from '../data/account/actions';
import { syncStore } from '../data/account/remoteSettings';
import { EmergencyAlertActions } from '../data/alerts/emergencyAlert';
import { ContextReceiver, NotificationConfigActions } from '../data/alerts/notificationConfig';
import { sendMessage } from '../data/chat/actions';
import { writeMessage } from '../data/chat/message';
import { clearNewMessages, setMessageDraft } from '../data/chat/slices';
import { handleViewFile } from '../data/files/actions';
import { LOAD_COMPLETED } from '../data/files/objectSlices';
import { indexedObjects } from '../data/files/selectors';
import { fetchGroupData } from '../data/sets/loading';
import { LocalDatabase } from '../net/database';
import { queueNewFile } from '../data/transfers/newFile';
import { State as UploadState } from '../data/transfers/uploadBundle';
import { ApiEndpoints } from '../net/endpoints';
import { fetchWrapper, get, onSignedOut, REQUEST_TIMEOUT } from '../net/request';
import { buildEndpoint } from '../net/servers';
import { xmppEnd } from '../net/xmpp/client';
import { stanzas } from '../net/xmpp/stanzas';
import { getXmppDate, setSystemOffset, toXmppDate } from '../net/xmpp/time';
import { pickedAddress } from '../platform/browserFiles';
import { Files } from '../platform/files';
import { dialogs } from '../platform/overlays';
import * as Toast from '../platform/toast';
import { AppStore } from '../root/store';
import { clearAllNotifications } from '../data/account/sessionActions';
import { ServiceRegistry } from '../data/services';
import type { State } from '../store/access';
import { SessionManager } from './SessionManager';
import { setInitialLogin } from './actions';
import { createAuth } from './authState';
import { reconnect } from './reconnect';
import { cancelReconnect, session } from './session';
import { AuthApi } from './sessionApi';

// Jest moves this call above the imports, and so the factory fetches what it needs by itself. The
// session code registers through onNetwork as usual, and a test calls findNetwork to play the
// phone that finds another network.
jest.mock('../platform/network', () => {
  const { add, emit } = jest.requireActual('../platform/subscription').createListeners();
  return { onNetwork: add, findNetwork: emit };
});
const { findNetwork } = jest.requireMock('../platform/network');

const { dispatch, getState } = AppStore;
const ALPHA = 'g1@group.localhost';
const BRAVO = 'g2@group.localhost';
const CHARLIE = 'g3@group.localhost';
const TEAM_10 = 'g5@group.localhost';
const DIVERS = 'g11@group.localhost';
const TEAM_2 = 'g4@group.localhost';
const PUMPS = 'g8@group.localhost';
const HARBOUR = 'i1@incident.localhost';

let server: TestServer;
let auth: ReturnType<typeof createAuth>;

/**
 * Signs in without connecting, for tests that need the moment between the two. goOnline does both.
 */
const signIn = (username: string) => auth.get().signIn({ type: 'native', username, password: 'password' });
const goOnline = async (username: string) => {
  await signIn(username);
  // A connect that fails resolves to false, and so the wait ends with the first one that succeeds.
  await until(() => dispatch(SessionManager.connect()));
};
/**
 * The bodies of one set's messages. A set without any chat in the store gives an empty list, so
 * that this can be asked before anything is loaded.
 */
const texts = ({ chat }: State, jid = ALPHA) => Object.values(chat[jid] ?? {}).map(({ body }) => body);
const write = (text: string) => server.control('write', { user: 'bob', set: ALPHA, text });
const untilStatus = (status: string) => until(({ authentication }) => authentication.status === status);

/** Long waits pass twenty times as fast: the pauses between attempts, and with them how long a request may take. */
const hurry = () => {
  // Taken before the spy is set, or the replacement would call itself. A wait of 6000 ms becomes
  // 300, provided that it is below REQUEST_TIMEOUT, while one of 4000 ms stays as it is.
  const wait = globalThis.setTimeout;
  // A busy server needs the time that it has for an answer.
  const faster = (work: () => void, ms = 0) => wait(work, ms < 5000 || ms >= REQUEST_TIMEOUT ? ms : ms / 20);
  // The clean-up after each test undoes this, and so every test that wants it has to ask again.
  jest.spyOn(globalThis, 'setTimeout').mockImplementation(faster as typeof setTimeout);
};
/** The attempt that the lost connection has planned, at once. */
const reconnectNow = () => {
  // Without this, the planned attempt could start beside the one that is made here.
  cancelReconnect();
  return reconnect();
};

beforeAll(async () => {
  server = await startServer();
  // The address is known once the server runs, and the server has to be listed before it can be
  // chosen by its key.
  dispatch(setServers({ test: { name: 'Test', address: server.address } }));
  dispatch(setServer('test'));
  auth = createAuth();
});
afterEach(async () => {
  // Mocks and timers go first, so that the log-out below runs with real storage and real pauses
  // even after a test that has replaced them.
  jest.restoreAllMocks();
  jest.useRealTimers();
  await auth.get().signOut(true);
  // signOut does not wait for the server's part of the log-out. Without this line it could reach
  // into the next test.
  await session.serverLogout;
});
afterAll(() => server.stop());

/**
 * The fixed id lets a test find the message as chat[set].own until the server has taken it. Sender
 * and device come from the store, and so this needs somebody who is signed in.
 */
const written = (body: string, to = ALPHA) => {
  const { me, myResource } = getState();
  return writeMessage({ id: 'own', type: 'text', to, from: `${me}/${myResource}`, body, delay: getXmppDate() });
};

test('after the log-in everything is there, and what others do follows', async () => {
  await goOnline('alice');
  // Taken as soon as the connect has succeeded: what is checked on this snapshot must be there by
  // then, while the waits further down allow for what comes later.
  const state = getState();
  expect(state.authentication.status).toBe('complete');
  expect(state).toMatchObject({ initialLogin: false, activeGroups: ['alice@localhost'], myAlias: 'Alice' });
  expect(state.groupFilters['i1@incident.localhost']).toContain('i1@incident.localhost');
  expect(state.invites[CHARLIE]).toHaveProperty('alice@localhost');
  // The newest ten, and twice as many from before: a call for help may lie there.
  await until((now) => texts(now).length === 30);
  await write('Good morning');
  await until((now) => texts(now).includes('Good morning'));
  await server.control('invite', { user: 'alice', set: DIVERS });
  await until(({ invites }) => invites[DIVERS]?.['alice@localhost']);
});

/**
 * Waits until the app has noticed, so that whatever a test does next really happens without a
 * session.
 */
const drop = async () => {
  await server.control('drop');
  await untilStatus('disconnected');
};
/** Each lets others write while the session is lost. */
const LOSSES: Record<string, (writeAll: () => Promise<void>) => Promise<void>> = {
  'whose socket is cut': async (writeAll) => {
    await drop();
    await writeAll();
  },
  'that falls silent': async (writeAll) => {
    await server.control('push', { frame: '<presence/>' });
    // There is no wait for a status here, unlike in the other cases: the app has to find out by
    // itself, while the others are already writing.
    await server.control('silence');
    await writeAll();
  },
  'without a network for a while': async (writeAll) => {
    await server.control('unreachable', { unreachable: true });
    await untilStatus('disconnected');
    await writeAll();
    // The network stays away until session.justReconnected is false, so that the loss outlasts
    // that state.
    await until(() => !session.justReconnected);
    await server.control('unreachable', { unreachable: false });
  },
  'whose server is up but broken': async (writeAll) => {
    // Both are set before the connection is cut, so that the first attempt to come back already
    // meets them.
    await server.control('spoil', { path: '/user/login', status: 500 });
    await server.control('spoil', { path: '/settings', status: 500 });
    await drop();
    await writeAll();
  },
};

test.each(Object.keys(LOSSES))('a session %s is whole again by itself, with all that was written meanwhile', async (name) => {
  await goOnline('alice');
  hurry();
  // The name of the case keeps these texts apart from those of the other cases, which go to the
  // same set on the same server. Twenty-five are more than the ten newest that come first, and so
  // the gap behind those has to be filled as well.
  const missed = Array.from({ length: 25 }, (_, i) => `${name} ${i}`);
  await LOSSES[name](async () => {
    for (const text of missed) await write(text);
  });

  await untilStatus('reconnect complete');
  await until((now) => missed.every((text) => texts(now).includes(text)));
  // All are there by now. The exact number shows that none was stored twice, although parts of the
  // history may be read more than once.
  expect(texts(getState()).filter((text) => missed.includes(text))).toHaveLength(missed.length);
  // The path is given as a list because the address contains a dot, at which a plain string would
  // be split.
  expect(getState().newMessages).toHaveProperty([ALPHA]);
});

/**
 * Queues a small file for the top folder of ALPHA and returns at once. The folder's number comes
 * from the store, and so the group has to be known already. Whoever needs the file on the server
 * waits with untilStored.
 */
const sendFile = (name: string) => {
  const { rootNodeId: parentNode } = getState().groups[ALPHA];
  const file = { name, uri: pickedAddress(new File([name], name)), size: name.length, type: 'text/plain' };
  queueNewFile({ file, setJid: ALPHA, parentNode });
};
/**
 * A file is in the store as pending while it is still on its way, and so its name alone would
 * prove nothing.
 */
const untilStored = (wanted: string) =>
  until(({ objects }) => [...objects.values()].some(({ name, pending }) => name === wanted && !pending));

test('a picked file that is still being copied at the log-out goes out with the next log-in, whoever signs in between', async () => {
  await goOnline('alice');
  const copy = Files.copy;
  let goOn = () => {};
  const begun = new Promise<void>((resolve) => {
    // Holds the first copy alone; later ones run as usual. The test goes on once begun is
    // resolved, and by then goOn has been set too, because the rest of this function up to its
    // await runs before anybody who waits for begun.
    jest.spyOn(Files, 'copy').mockImplementationOnce(async (...paths) => {
      resolve();
      await new Promise<void>((next) => (goOn = next));
      return copy(...paths);
    });
  });
  sendFile('plan.txt');
  await begun;
  await auth.get().signOut();
  // Not awaited, because this log-in is expected to stand still until the copy is released below.
  const next = goOnline('bob');
  // If nobody waited for the copy, the other account would be open by then.
  await Promise.race([next, sleep(1000)]);
  goOn();
  await next;
  await goOnline('alice');
  await untilStored('plan.txt');
});

test('a call for help that was missed alarms once, after a reconnect as after a restart, however much was written behind it', async () => {
  // The alarm makes no sound here, but its calls are counted.
  const alarm = jest.spyOn(ServiceRegistry.Notification, 'startEmergencyAlarm').mockReturnValue(undefined);
  const bob = await server.signIn('bob');
  const callAt = (target: string, at: number) =>
    bob.post('/api/groups/chat/set', { target, text: '(~)EMERGENCY| Help', delay: toXmppDate(at) });
  // Minutes are counted from now: -20 is a call of twenty minutes ago, and 2 one that is dated two
  // minutes ahead.
  const call = (target: string, minutes: number) => callAt(target, Date.now() + minutes * 60_000);
  /** The clocks of the callers are a little ahead, so that each call has a time of its own. */
  const missed = async (...minutes: number[]) => {
    // Too old to count as missed: the check at the end finds ALPHA alone among the events.
    await call(BRAVO, -20);
    for (const ahead of minutes) await call(ALPHA, ahead);
    // Forty-five messages are more than the ten newest and the twenty before them that a log-in
    // brings, and so the call cannot be found among those.
    for (let i = 0; i < 45; i++) await write(`Behind the call ${i}`);
  };
  const alarms = async (count: number) => {
    // This waits for at least so many alarms; that there were no more is checked at the end. The
    // answer then clears the way for the next alert.
    await until(({ emergencyAlert }) => emergencyAlert.alert === ALPHA && alarm.mock.calls.length >= count);
    dispatch(EmergencyAlertActions.alertResponse());
  };

  await call(ALPHA, -1);
  await server.control('emergency', { user: 'carol', set: ALPHA });
  await goOnline('grace');
  await drop();
  // In the second of the newest message that this phone's first log-in has found.
  await callAt(ALPHA, getState().emergencyAlert.begun!);
  await missed();
  await reconnectNow();
  await alarms(1);

  await auth.get().signOut();
  await missed(2, 3);
  await goOnline('grace');
  await alarms(3);

  // One more loss with no new call. The message has to arrive before the alarms are counted, or a
  // late one could be missed.
  await drop();
  await reconnectNow();
  await write('Back again');
  await until((now) => texts(now).includes('Back again'));
  // One for the call during the first loss, and two for those dated 2 and 3 minutes ahead. A
  // fourth would mean that a call has rung twice.
  expect(alarm).toHaveBeenCalledTimes(3);
  expect(Object.keys(getState().emergencyAlert.events)).toEqual([ALPHA]);
});

test('a call for help that was missed, or comes in the middle of a log-in, alarms before everything is loaded', async () => {
  const alarm = jest.spyOn(ServiceRegistry.Notification, 'startEmergencyAlarm').mockReturnValue(undefined);
  await goOnline('grace');
  await auth.get().signOut();
  await server.control('emergency', { user: 'alice', set: BRAVO });
  // Nor does it wait for the server's time.
  jest.spyOn(stanzas, 'time').mockReturnValue(stanzas.refreshPresence());
  await signIn('grace');
  await server.control('spoil', { path: '/settings', delay: 500 });
  // The members of my sets are long in coming, and so are older messages, whatever else is asked for meanwhile.
  const send = globalThis.fetch;
  let letGo = () => {};
  const held = new Promise<void>((resolve) => (letGo = resolve));
  // Requests that mention affiliates or seq in their body wait until letGo is called, and all
  // others go through. So the log-in gets far enough to hear of calls, but cannot finish.
  jest.spyOn(globalThis, 'fetch').mockImplementation(async (url, options) => {
    if (/affiliates|seq/.test(String(options?.body))) await held;
    return send(url, options);
  });
  // Not awaited, as it cannot end before letGo. The wait for the own presence tells instead when
  // the socket takes part.
  void dispatch(SessionManager.connect());
  await until(({ resources, me, myResource }) => resources[`${me}/${myResource}`]?.presence === 'online');
  // Five minutes ahead, and so newer than whatever the server has already stored for this set.
  const stamp = toXmppDate(Date.now() + 300_000);
  const call = `<message id="99001" type="group" to="${ALPHA}" from="${ALPHA}/bob@localhost/hh.bob"><body>(~)EMERGENCY| Help</body><delay stamp="${stamp}"/></message>`;
  const frame = `<message><event><items node="group:${ALPHA}:chat"><item>${call}</item></items></event></message>`;
  await server.control('push', { user: 'grace', frame });
  await server.control('vigilance', { user: 'grace', state: 'pending' });
  // ALPHA has come over the socket, while the call in BRAVO was made before the log-in and has to
  // be asked for.
  await until(({ emergencyAlert }) => ALPHA in emergencyAlert.events && BRAVO in emergencyAlert.events);
  // That initialLogin is still true proves that the alarms did not wait for the rest.
  expect(getState()).toMatchObject({ initialLogin: true, vigilance: 'pending' });
  letGo();
  await server.control('vigilance', { user: 'grace', state: 'active' });
  // One for each of the two calls. Loading the rest afterwards must not ring for them again.
  expect(alarm).toHaveBeenCalledTimes(2);
});

test('a full phone signs in, and comes back after a lost connection; what somebody writes or chooses there and it cannot keep is told', async () => {
  await goOnline('alice');
  await auth.get().signOut(true);
  const notices = jest.spyOn(Toast, 'showToast');
  // Set on the prototype, and so it affects every table: each put fails the way it does in a
  // browser without space, while reading goes on as before.
  jest.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('', 'QuotaExceededError');
  });
  await goOnline('alice');
  await drop();
  await reconnectNow();
  await untilStatus('reconnect complete');
  // What the app saves on its own account may fail silently, since nobody has asked for it. From
  // here on somebody does something, and has to be told.
  expect(notices).not.toHaveBeenCalled();

  const { notificationConfig } = getState();
  const NO_ROOM = 'There is no room left on this device.';
  dispatch(sendMessage(ALPHA, written('Can you hear me?')));
  await until(({ chat }) => chat[ALPHA].own.refused === NO_ROOM);
  dispatch(NotificationConfigActions.update({ ...notificationConfig, sound: false }));
  await until(() => notices.mock.calls.length);
  expect(notices).toHaveBeenCalledWith(NO_ROOM);

  await auth.get().signOut(true);
  // The lack of room shows in a dialog here, at the log-in itself and without any connect. No
  // other test uses this account.
  await signIn('henry');
  expect(dialogs.entries().at(-1)?.value.title).toBe(NO_ROOM);
});

/** The system ends an app in the background without asking it. */
const endApp = () => {
  // Saving comes first, while the login number is still the one that the pending saves belong to.
  // Then nextLogin makes work that is still running outdated, such as a hydrateStore in the middle
  // of its reading. The store is emptied last, as a fresh start would find it. No log-out is run,
  // and so the database keeps what the account has stored.
  flushSaves();
  nextLogin();
  session.sessionActive = false;
  cancelReconnect();
  xmppEnd();
  dispatch(setInitialLogin(true));
  dispatch(clearState());
};

test('after a restart exactly that is marked which was marked before it, or has come since', async () => {
  await goOnline('alice');
  // By the whole seconds of the server, what came just before the last log-out may have come after it.
  dispatch(clearAllNotifications());
  await dispatch(fetchGroupData({ [ALPHA]: true, [BRAVO]: true }));
  const bob = await server.signIn('bob');
  // Publishes a folder and waits until this app has received it, so that a later endApp cannot
  // come before its arrival. The number before the @ in the answer is the node: 57@x would give
  // 57.
  const publish = async (colleague: Colleague, set: string, name: string) => {
    const item = `<item><object xmlns="ostrevan"><name>${name}</name><type>folder</type></object></item>`;
    const { reply } = await colleague.post('/api/objects/publish', { set, container: 'share', item });
    const node = Number(reply.result[0].split('@')[0]);
    await until((now) => indexedObjects(now).nodeId.get(node));
    return { node, jid: reply.result2[0].json.jid as string };
  };
  // Four kinds of news follow before the end of the app: read, unread, written by the account
  // itself, and sent from its other device. Only the unread kind may be marked afterwards.
  await server.control('write', { user: 'bob', set: TEAM_2, text: 'Read' });
  await until(({ newMessages }) => newMessages[TEAM_2]);
  dispatch(clearNewMessages([TEAM_2]));
  await write('Not read');
  dispatch(sendMessage(BRAVO, written('My own', BRAVO)));
  // The message has its own id until the server has confirmed it. Ending the app earlier would
  // leave it unsent.
  await until(({ chat }) => !chat[BRAVO].own);
  await publish(await server.signIn('alice', 'password', 'hh.tablet'), BRAVO, 'Mine');
  const [seen, unseen, deleted] = [
    await publish(bob, ALPHA, 'Seen'),
    await publish(bob, ALPHA, 'Unseen'),
    await publish(bob, ALPHA, 'Old'),
  ];
  dispatch(handleViewFile(ALPHA, seen.node));
  endApp();

  // It counts the second in which it last heard of the server as seen.
  const { chatNotifications = '' } = (await LocalDatabase.getContainerState())![HARBOUR];
  await until(() => Date.now() > Date.parse(chatNotifications));
  // These three happen while the app is closed: a message, a new membership, and the deletion of a
  // folder that was still unseen.
  await server.control('write', { user: 'bob', set: HARBOUR, text: 'Missed' });
  await server.control('join', { user: 'alice', set: DIVERS, affiliation: 'member' });
  await bob.post('/api/objects/delete', { items: JSON.stringify([deleted.jid]), true_delete: '1' });
  // The second start shows that the first one has neither used up the marks nor added any.
  for (let start = 0; start < 2; start++) {
    await goOnline('alice');
    await dispatch(fetchGroupData({ [ALPHA]: true, [BRAVO]: true }));
    const { newMessages, newFiles, newGroups } = getState();
    // TEAM_2 was read and BRAVO holds only the account's own things, and so neither is listed. Of
    // the files, Seen was opened, Old is deleted and Mine came from the account's tablet, which
    // leaves Unseen. DIVERS is there for the membership gained meanwhile, and CHARLIE has an open
    // invitation.
    expect([Object.keys(newMessages).sort(), newFiles, Object.keys(newGroups)]).toEqual([
      [ALPHA, HARBOUR],
      { [ALPHA]: [unseen.node] },
      [DIVERS, CHARLIE],
    ]);
    endApp();
  }
});

test('who is only in a group of an incident has its news and calls for help after a restart, until they leave the group', async () => {
  jest.spyOn(ServiceRegistry.Notification, 'startEmergencyAlarm').mockReturnValue(undefined);
  const say = (text: string) => server.control('write', { user: 'bob', set: HARBOUR, text });
  const isMarked = () => HARBOUR in getState().newMessages;
  const restart = async () => {
    endApp();
    await goOnline('carol');
  };
  await goOnline('carol');
  expect(isMarked()).toBe(false);
  await say('Not read');
  await until(isMarked);
  await restart();
  expect(isMarked()).toBe(true);
  dispatch(clearNewMessages([HARBOUR]));
  await restart();
  expect(isMarked()).toBe(false);

  // The app ends before its stored times are read, as they could still change while it runs.
  endApp();
  const { chatNotifications = '' } = (await LocalDatabase.getContainerState())![HARBOUR];
  // A message is dated by its whole second.
  await until(() => Math.floor(Date.now() / 1000) * 1000 > Date.parse(chatNotifications));
  await say('(~)EMERGENCY| Help');
  await goOnline('carol');
  expect(isMarked()).toBe(true);
  // The call was written to the incident, but it is listed under the group through which this
  // account hears of it.
  expect(getState().emergencyAlert.events).toHaveProperty([PUMPS]);

  // Without the group nothing links the account to the incident any more, and the mark has to go
  // while the app is online, without a restart.
  await server.control('join', { user: 'carol', set: PUMPS, affiliation: 'none' });
  await until(() => !isMarked());
});

test('on a shared phone everybody has notification settings of their own', async () => {
  await goOnline('alice');
  const start = getState().notificationConfig;
  const own = { ...start, categories: { ...start.categories, messages: ContextReceiver.None } };
  dispatch(NotificationConfigActions.update(own));
  // The order matters: Grace comes right after Alice's change and must still find the settings
  // from the start, and then Alice must get her own back.
  for (const [username, config] of Object.entries({ grace: start, alice: own })) {
    await auth.get().signOut(true);
    await goOnline(username);
    expect(getState().notificationConfig).toEqual(config);
  }
});

test('what has been seen until the log-out is told by the clock of the server', async () => {
  await goOnline('alice');
  const serverTime = Date.now() + 3_600_000;
  // From now on the app takes the server to be an hour ahead of this device.
  setSystemOffset(performance.now(), serverTime);
  await auth.get().signOut();
  const seen = (await LocalDatabase.getContainerState())![ALPHA].chatNotifications!;
  // The device's own clock would be off by 3,600,000 ms. A minute is left for the time that the
  // log-out takes.
  expect(Math.abs(Date.parse(seen) - serverTime)).toBeLessThan(60_000);
  // The offset is not a mock, and so the clean-up after each test would leave it as it is.
  setSystemOffset(performance.now(), Date.now());
});

test.each([
  ['ahead', 60_000],
  ['slow', -60_000],
])('on a phone whose clock is %s exactly that is marked which comes after the start', async (_, wrong) => {
  await goOnline('alice');
  await write('Read');
  await until((state) => texts(state).includes('Read'));
  dispatch(clearAllNotifications());
  endApp();
  // It counts the second in which it last heard of the server as seen.
  const { objectNotifications = '' } = (await LocalDatabase.getContainerState())![TEAM_2];
  await until(() => Date.now() > Date.parse(objectNotifications));
  setSystemOffset(performance.now(), Date.now() + wrong);
  await goOnline('alice');
  // A starting point that is too early would mark the message read before the restart, and one
  // that is too late would miss the folder that is published next.
  const { newMessages, newFiles } = getState();
  expect([newMessages, newFiles]).toEqual([{}, {}]);
  const bob = await server.signIn('bob');
  const item = '<item><object xmlns="ostrevan"><name>Plans</name><type>folder</type></object></item>';
  await bob.post('/api/objects/publish', { set: TEAM_2, container: 'share', item });
  await until((state) => TEAM_2 in state.newFiles);
});

test('who signs out without a connection finds what came since it was lost marked as new', async () => {
  await goOnline('alice');
  await drop();
  await write('Where is everybody?');
  // A minute later.
  setSystemOffset(performance.now(), Date.now() + 60_000);
  // The message is a minute older than this log-out. If the time of the log-out counted as last
  // seen, the message would be taken for read.
  await auth.get().signOut();
  setSystemOffset(performance.now(), Date.now());
  await goOnline('alice');
  expect(getState().newMessages).toHaveProperty([ALPHA]);
});

test('who gets another role in a set while away may do with its files what that role allows', async () => {
  await goOnline('alice');
  await dispatch(fetchGroupData({ [BRAVO]: true }));
  // A permission is held if its name is a key of the object's permissions. The set's map has to be
  // loaded for this, hence the fetch before.
  const mayLock = ({ groups, objects }: State) => 'objects.lock_annotation' in objects.get(groups[BRAVO].map)!.permissions!;
  expect(mayLock(getState())).toBe(false);
  // One role that allows more and then one that allows less, so that both a gain and a loss have
  // to replace what was loaded before.
  for (const [affiliation, allowed] of Object.entries({ 'manager-assistant': true, member: false })) {
    await drop();
    await server.control('join', { user: 'alice', set: BRAVO, affiliation });
    await reconnectNow();
    // Checked without waiting: the new role has to be in effect as soon as the reconnect is done.
    expect(mayLock(getState())).toBe(allowed);
  }
});

test('who comes back into a set while away may do with what it lends to another one what its members may', async () => {
  const becomes = (affiliation: string) => server.control('join', { user: 'alice', set: DIVERS, affiliation });
  await becomes('member');
  await goOnline('alice');
  await dispatch(fetchGroupData({ [ALPHA]: true }));
  // Looks at a file that came with ALPHA, but whose permissions follow the membership in DIVERS.
  const mayRename = ({ objects }: State) => {
    const map = objects.values().find(({ name }) => name === 'Street map.pdf');
    return 'objects.change_object' in map!.permissions!;
  };
  await becomes('none');
  // The loss has to arrive while online. Otherwise the last check could succeed with the old
  // permissions.
  await until((state) => !mayRename(state));
  await drop();
  await becomes('member');
  await reconnectNow();
  expect(mayRename(getState())).toBe(true);
});

test.each([
  ['at once', false, false],
  ['while the connection is lost', true, false],
  ['while the connection is lost, and was let go while the app was closed', true, true],
])('whoever is let into a set again %s is told of the set, and not of its old files', async (_, isLost, wasClosed) => {
  const becomes = (affiliation: string) => server.control('join', { user: 'alice', set: DIVERS, affiliation });
  await becomes('member');
  await goOnline('alice');
  await dispatch(fetchGroupData({ [DIVERS]: true }));
  dispatch(clearAllNotifications());
  if (wasClosed) endApp();
  await becomes('none');
  // In this case the removal is not heard live: the app has to learn of it from the log-in.
  if (wasClosed) await goOnline('alice');
  // The removal has to be complete here before the set is entered again, or the two could pass for
  // no change at all.
  await until(({ permissions }) => !permissions[DIVERS]);
  if (isLost) await drop();
  await becomes('member');
  if (isLost) await reconnectNow();
  await until(({ newGroups }) => DIVERS in newGroups);
  await dispatch(fetchGroupData({ [DIVERS]: true }));
  // Without this, the next check would also succeed if the files had never been loaded.
  expect(getState().objectsLoading[DIVERS]).toBe(LOAD_COMPLETED);
  expect(getState().newFiles).not.toHaveProperty([DIVERS]);
});

test('whoever sends a file into a group before its files have come finds none of the old ones marked', async () => {
  await goOnline('alice');
  dispatch(clearAllNotifications());
  await drop();
  // The file enters the store while the connection is lost, before the group's other files have
  // been asked for.
  sendFile('early.txt');
  await reconnectNow();
  await dispatch(fetchGroupData({ [ALPHA]: true }));
  expect(getState().newFiles).not.toHaveProperty([ALPHA]);
  await untilStored('early.txt');
});

test('who was removed from a set while away is out of it', async () => {
  await goOnline('alice');
  await drop();
  // Nobody can be known to be online without a connection, and so the loss takes everybody's
  // presence with it.
  expect(Object.values(getState().resources).filter(({ presence }) => presence === 'online')).toEqual([]);
  await server.control('join', { user: 'alice', set: BRAVO, affiliation: 'none' });
  await reconnectNow();
  await until(({ permissions }) => !permissions[BRAVO]);
});

test('an attempt that fails while the phone finds another network is followed by the next one at once', async () => {
  await goOnline('alice');
  await drop();
  await server.control('spoil', { path: '/user/login', status: 503, delay: 200 });
  const attempt = reconnectNow();
  // The attempt is still waiting for its answer, which is held back for 200 ms, when the other
  // network turns up.
  findNetwork();
  const timers = jest.spyOn(globalThis, 'setTimeout');
  await attempt;
  // The last timer set is the one for the next attempt. No delay means that the usual pause is
  // skipped.
  expect(timers.mock.lastCall?.[1]).toBe(0);
  await untilStatus('reconnect complete');
});

test('whoever has changed the password elsewhere is told so once, and the server is asked ever more rarely', async () => {
  await goOnline('alice');
  await drop();
  // Dialogs of earlier tests may still be open, and so only those after this number are looked at.
  const { length: before } = dialogs.entries();
  await server.control('spoil', { path: '/user/login', status: 200, reason: 'Incorrect username or password', times: 2 });
  const timers = jest.spyOn(globalThis, 'setTimeout');
  // When an attempt has failed, the last timer set is the pause before the next one.
  const pauseAfterTry = () => reconnectNow().then(() => timers.mock.lastCall?.[1]);
  const pauses = [await pauseAfterTry(), await pauseAfterTry()];
  // The pauses vary somewhat, and so they are compared in steps of 40 seconds: 50,000 ms counts as
  // 1 and 95,000 ms as 2.
  expect(pauses.map((ms) => Math.floor(Number(ms) / 40_000))).toEqual([1, 2]);
  // The list has to match in length too, and so a second dialog after the second refusal would
  // fail here.
  expect(dialogs.entries().slice(before)).toMatchObject([{ value: { title: 'Invalid password' } }]);
  dialogs.entries().forEach(({ id }) => dialogs.remove(id));
  await reconnectNow();
  await untilStatus('reconnect complete');
});

test('a server that becomes too old or too new for the app during a shift is told once, and the session goes on when it fits again', async () => {
  await goOnline('alice');
  await drop();
  const { length: before } = dialogs.entries();
  await server.control('capabilities', { Incidents: { Version: '3.0' } });
  await reconnectNow();
  // The second attempt meets the same version, and must not open another dialog.
  await reconnectNow();
  expect(dialogs.entries().slice(before)).toMatchObject([{ value: { title: 'Error: Server is outdated' } }]);
  await server.control('capabilities', { Incidents: { Version: '2.0', Invites: true } });
  await reconnectNow();
  await untilStatus('reconnect complete');
});

test('whoever is added to a set or removed from one while the session comes back finds it so', async () => {
  await goOnline('alice');
  await drop();
  // Keeps the reconnect unfinished for 800 ms, so that the two changes below fall into its middle.
  await server.control('spoil', { path: '/settings', delay: 800 });
  const back = reconnectNow();
  await until(({ resources, me, myResource }) => resources[`${me}/${myResource}`].presence === 'online');
  await server.control('join', { user: 'alice', set: DIVERS, affiliation: 'member' });
  await server.control('join', { user: 'alice', set: TEAM_10, affiliation: 'none' });
  await back;
  // What the reconnect has loaded may be older than the news from the socket, and must not replace
  // it. A set that was left stays in the store with the affiliation none.
  await until(({ groups }) => isEqual([groups[DIVERS]?.myAffiliation, groups[TEAM_10].myAffiliation], ['member', 'none']));
});

test('an invitation that came with an attempt which was cut is marked by the next one', async () => {
  // What is written to the incident above this group takes a second question.
  await server.control('join', { user: 'carol', set: PUMPS, affiliation: 'member' });
  await goOnline('carol');
  dispatch(clearAllNotifications());
  await drop();
  await server.control('invite', { user: 'carol', set: CHARLIE });
  // The first answer comes, the second does not.
  await server.control('spoil', { path: ApiEndpoints.REQUEST_ITEMS });
  await server.control('spoil', { path: ApiEndpoints.REQUEST_ITEMS, status: 0 });
  await reconnectNow();
  // The attempt that was cut has already brought the invitation into the store, but not its mark.
  // The next one must not take it for old news because of that.
  await until(({ invites }) => CHARLIE in invites);
  await reconnectNow();
  await until(({ newGroups }) => isEqual(newGroups, { [CHARLIE]: true }));
});

test('a connection that is lost again while the session comes back costs no message, and the late end of that attempt nothing', async () => {
  await goOnline('alice');
  await drop();
  for (let i = 0; i < 25; i++) await write(`Twice lost ${i}`);

  await server.control('spoil', { path: '/settings', delay: 800 });
  // Kept instead of awaited: the answer to its settings comes after 800 ms, when a second attempt
  // has long taken over.
  const first = reconnectNow();
  await until(({ resources, me, myResource }) => resources[`${me}/${myResource}`].presence === 'online');
  await write('Between');
  await until((now) => texts(now).includes('Between'));
  await drop();
  await reconnectNow();
  await until((now) => texts(now).filter((text) => text.startsWith('Twice lost')).length === 25);
  // Noted before the first attempt ends. If its late end closed the connection of the second one,
  // this number would rise.
  const { closings } = session;
  await first;
  await write('Still there');
  await until((now) => texts(now).includes('Still there'));
  expect(session.closings).toBe(closings);
});

test('a log-in that the server has ended before the first connect begins anew', async () => {
  await signIn('alice');
  await server.control('endSessions');
  await until(() => dispatch(SessionManager.connect()));
  expect(getState()).toMatchObject({ me: 'alice@localhost', authentication: { status: 'complete' } });
});

test('a log-in that the server has ended while the socket lives is renewed as soon as somebody writes', async () => {
  await goOnline('alice');
  hurry();
  await server.control('endSessions', { user: 'alice' });
  const text = 'Still with you';
  dispatch(sendMessage(ALPHA, written(text)));
  // Looked up by its text, since the id changes once the server has taken the message.
  await until(({ chat }) => Object.values(chat[ALPHA]).some(({ body, pending }) => body === text && !pending));
});

test('a question that the server answers with 401 under each log-in counts as refused, and ends no second one', async () => {
  await goOnline('alice');
  hurry();
  const ended = jest.fn();
  const { remove } = onSignedOut(ended);
  const path = '/api/odd';
  await server.control('spoil', { path, status: 401, times: 2 });
  const ask = () => fetchWrapper(buildEndpoint(path), get());
  // The first 401 is put down to the log-in, and so the question stays open for another try.
  await expect(ask()).rejects.toMatchObject({ outcome: 'unanswered' });
  SessionManager.forceReconnect();
  await untilStatus('reconnect complete');
  // The same answer under a new log-in can no longer be the fault of the log-in, and so it is
  // final. The listener has been called for the first one alone.
  await expect(ask()).rejects.toMatchObject({ outcome: 'refused' });
  expect(ended).toHaveBeenCalledTimes(1);
  remove();

  // The log-out forgets it, and what is answered after that.
  await server.control('spoil', { path, status: 401, delay: 300 });
  // This answer comes 300 ms later, after the log-out. If it were still remembered, the next 401
  // would count as the second one and be refused.
  const late = ask();
  await auth.get().signOut();
  await expect(late).rejects.toMatchObject({ status: 401 });
  await goOnline('alice');
  await server.control('spoil', { path, status: 401 });
  await expect(ask()).rejects.toMatchObject({ outcome: 'unanswered' });
});

test('what a failed first connect has planned does not get in the way of the next one', async () => {
  await signIn('alice');
  hurry();
  await server.control('unreachable', { unreachable: true });
  expect(await dispatch(SessionManager.connect())).toBe(false);
  await server.control('unreachable', { unreachable: false });
  // Longer than the pause.
  await server.control('spoil', { path: '/settings', delay: 600 });
  const logIn = jest.spyOn(AuthApi, 'login');
  expect(await dispatch(SessionManager.connect())).toBe(true);
  // If the attempt planned by the failed connect were still alive, it would log in a second time
  // while this one waits for its settings.
  expect(logIn).toHaveBeenCalledTimes(1);
});

/** The store without its times and tokens, which no two log-ins share, and without the older messages that are still being read back. */
const content = () => {
  const { chat, whiteboards: _pictures, ...others } = getState();
  const text = JSON.stringify({ ...others, conversations: Object.keys(chat).sort() });
  // Dates and token values become empty strings, while the names of the fields stay. Parsing the
  // text again gives plain data that can be compared in depth.
  return JSON.parse(text.replace(/\d{4}-\d\d-\d\dT[\d:.]+Z|(?<="token":")[^"]+/g, ''));
};

test('whoever signs in finds nothing of an account that was signed out at any moment of its log-in', async () => {
  let clean: unknown;
  // The first log-ins differ: there are no settings on the device, and what came just before is new. The server tells whole seconds.
  for (let isSettled = false; !isSettled;) {
    await auth.get().signOut(true);
    await goOnline('grace');
    await dispatch(syncStore());
    // Nothing equals the undefined value of the first round, and so this takes at least two
    // log-ins in a row that leave the same store and nothing new.
    isSettled = isEqual(clean, content()) && isEqual(getState().newMessages, {});
    clean = content();
  }

  let finished = false;
  // Signs Alice in, signs her out as soon as hasCome is true, and lets Grace in right behind her.
  // Then it compares the store with that of an undisturbed log-in of Grace.
  const leaveWhen = async (hasCome: () => unknown) => {
    await auth.get().signOut(true);
    const late = signIn('alice').then(async () => {
      if (getState().route === '/permission-wizard') finished = !!(await dispatch(SessionManager.connect()));
    });
    await until(() => finished || hasCome());
    // A draft that survived the change of accounts would show up in the comparison.
    if (getState().me.startsWith('alice')) dispatch(setMessageDraft(ALPHA, 'Do not tell Grace'));
    // Not awaited, so that the next log-in starts while this one is still being taken down.
    void auth.get().signOut(true);
    await goOnline('grace');
    // Alice's log-in may still have answers on their way. They have to be through before the store
    // is compared, or their traces would be missed.
    await late;
    await dispatch(syncStore());
    expect(content()).toEqual(clean);
  };
  for (const path of ['/user/login', '/settings', '/api/requestItems']) {
    // The answer takes 400 ms and the log-out comes after 100, and so each of these requests is
    // still open at that moment.
    await server.control('spoil', { path, delay: 400 });
    await leaveWhen(() => sleep(100, true));
  }
  // Signs out after 1, 8, 15 and so on changes of the store, until a log-in is finished before its
  // number is reached. Counting starts before Grace is signed out, and so the changes of that
  // log-out are included.
  for (let moment = 1; !finished; moment += 7) {
    let changes = 0;
    const stop = AppStore.subscribe(() => (changes += 1));
    await leaveWhen(() => changes >= moment);
    stop();
  }
});

test('after the server has ended a log-in, files and live video go on with the next one', async () => {
  await server.control('uploadProxy', { entryPoint: '' });
  await goOnline('alice');
  hurry();
  const states: string[] = [];
  const room = await ServiceRegistry.VideoStream.join(ALPHA, { onConnectionState: (state) => states.push(state) });
  await until(() => states.at(-1) === 'connected');
  await server.control('endAccessTokens');
  await server.control('drop');
  await server.control('endSessions', { user: 'alice' });
  // Queued while there is neither a connection nor a valid log-in, and so the next one has to send
  // it.
  sendFile('after.txt');
  await untilStored('after.txt');
  // Being connected at the end is not enough: the list must also show that the connection was down
  // in between.
  await until(() => states.at(-1) === 'connected' && states.includes('disconnected'));
  // A single member means that the broken connection has not stayed in the room beside the new
  // one.
  expect(Object.values(await room.getMembership())).toHaveLength(1);
  await server.control('uploadProxy');
});

test('whom the server no longer lets in is signed out once their department has let them go, too', async () => {
  await goOnline('frank');
  hurry();
  const [OLD, NEW] = ['password', 'another one'];
  // Works from another device with a session of its own, and so the app learns of the change at
  // its next log-in.
  const changePassword = async (current: string, password: string) => {
    const { jid, post } = await server.signIn('frank', current, 'hh.tablet');
    await post(ApiEndpoints.USER_SET_PASSWORD, { jid, current, password });
  };
  await changePassword(OLD, NEW);
  await drop();
  await reconnectNow();
  // One refusal is counted, but while the account still belongs to its department it does not end
  // the session on this device.
  expect([session.refusals, getState().initialLogin]).toEqual([1, false]);
  await changePassword(NEW, OLD);
  await reconnectNow();

  // Read now, because the log-out empties the store and the address is needed again at the end.
  const { defaultDept: set } = getState();
  await server.control('join', { user: 'frank', set, affiliation: 'none' });
  await changePassword(OLD, NEW);
  await server.control('endSessions');
  await until(({ route, chat }) => route === '/login' && isEqual(chat, {}));
  // Puts password and membership back, as the server stays the same for the tests that follow.
  await changePassword(NEW, OLD);
  await server.control('join', { user: 'frank', set, affiliation: 'manager' });
});

test('when the services for files and live video have moved, both go on at the new address with the next log-in', async () => {
  const former = 'https://localhost:1/';
  const { external_integrations: now } = (await (await server.signIn('alice')).get('/settings')).reply;
  const [service] = now.signaling;
  // A copy in which just the address of the first service differs, so that the untouched settings
  // can be put back later.
  const before = { ...now, signaling: [{ ...service, extra: { ...service.extra, uri: former } }] };
  await server.control('uploadProxy', { entryPoint: former });
  await server.control('settings', { external_integrations: before });
  await goOnline('alice');
  hurry();
  // Resolved by the first limit update from the room, which has to wait until the service can be
  // reached.
  const inRoom = new Promise<void>(
    (onLimitUpdate) => void ServiceRegistry.VideoStream.join(ALPHA, { onLimitUpdate: () => onLimitUpdate() }),
  );
  sendFile('moved.txt');
  // The upload has to fail at the former address first, or it would not be shown that it moves on
  // to the new one.
  await until(({ uploads }) => Object.values(uploads.details).some(({ state }) => state === UploadState.ERROR));
  await server.control('uploadProxy');
  await server.control('settings', { external_integrations: now });
  // The cut forces another log-in, and with it the app hears of the new addresses.
  await server.control('drop');
  await untilStored('moved.txt');
  await inRoom;
});

test('reconnects leave nothing behind, and a log-out leaves nothing running', async () => {
  const colleague = await server.signIn('bob');
  // Bob connects before anything is counted, and so his socket belongs to both measurements. His
  // subscription lets him see later that Alice's device goes offline.
  await colleague.connect();
  await colleague.post('/api/session/subscribe', JSON.stringify({ presence: [ALPHA], initial: true }));
  /** Timers, sockets and the like. */
  const running = () => process.getActiveResourcesInfo().length;
  const signedOut = running();
  await goOnline('alice');
  // One reconnect comes before the measurement, so that what it sets up once is not taken for
  // something left behind.
  await reconnectNow();
  const online = running();
  for (let i = 0; i < 20; i++) {
    // The number of closings tells when the forced end has really happened. Without that wait, the
    // next attempt could run into the old connection.
    const { closings } = session;
    SessionManager.forceReconnect();
    await until(() => session.closings > closings);
    await reconnectNow();
  }
  await until(() => running() <= online);

  // Noted before the log-out, which clears the name in the store.
  const device = `alice@localhost/${getState().myResource}`;
  await auth.get().signOut();
  await session.serverLogout;
  await until(() => running() <= signedOut);
  expect(getState()).toMatchObject({ route: '/login', me: '', groups: {}, chat: {}, authentication: { status: 'disconnected' } });
  await colleague.frame(device, 'type="offline"');
  // The clean-up after each test signs out the app but not this colleague, who has a connection of
  // his own.
  colleague.disconnect();
});
