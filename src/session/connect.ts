import { Config } from '../core/deviceConfig';
import { EmergencyAlertActions } from '../data/alerts/emergencyAlert';
import { sameLogin } from '../core/loginNumber';
import { loadShownData, setRoute } from '../data/view/navigation';
import { setSettings as setPttSettings } from '../data/pushToTalk/slice';
import { setAlias, TRACKING_AUTO, TRACKING_MANUAL, type ResourceRecord } from '../data/positions/slices';
import { CONNECTED_STATES, ROUTES } from '../data/view/route';
import { activeGroupSelector } from '../data/sets/workspaceSelectors';
import { myPrimaryResource } from '../data/positions/selectors';
import { ServiceRegistry } from '../data/services';
import { toggleActiveGroup } from '../data/sets/actions';
import { fetchAffiliations, requestMembers, storeMembers } from '../data/sets/rosters';
import { updateAffiliations } from '../data/sets/membership';
import { storeHistories, storeOrganisation } from '../data/sets/organisation';
import { InviteActions } from '../data/sets/members';
import { setDefaultSite, setMe } from '../data/sets/workspace';
import { updateDepts, updateSites } from '../data/sets/records';
import type { InviteMap, InviteRecord } from '../data/sets/types';
import { setSettings, syncStore } from '../data/account/actions';
import type { Settings } from '../data/account/slices';
import { dispatch, state, type State, type Thunk } from '../store/access';
import { mapValues, pickBy } from '../core/utils';
import { setVigilanceState } from '../data/alerts/vigilance';
import { AudioDeviceManager } from '../platform/audioDevices';
import { BluetoothManager } from '../platform/bluetooth';
import { CrashReporter } from '../platform/crash';
import { Events } from '../platform/events';
import { ScreenAwakeManager } from '../platform/screenAwake';
import { ServiceManager } from '../platform/service';
import { LocalDatabase } from '../net/database';
import { LocationUtils, type LocationRecord } from '../data/positions/records';
import { myFullJid, updateMyResource } from '../data/positions/resources';
import { sendOwnLocation, setTrackingMode } from '../data/positions/tracking';
import { processOfflineQueue } from '../net/queue';
import { LARGE_QUERY_TIMEOUT, loginRequestItems, type ItemQuery, type LoginItemsReply } from '../data/sets/itemQuery';
import { SettingsApi } from '../data/account/serverApi';
import { requestServerTime, xmppConnect } from '../net/xmpp/client';
import { connecting, FirstLogin, forgetLastAccount, loginComplete, loginFailure, passwordMemoryAllowed, setInitialLogin } from './actions';
import { createLoginPayload, type AuthState } from './credentials';
import { hydrateStore } from './hydration';
import { auth } from './login';
import { LoginException } from './loginErrors';
import { fillGaps, noteGaps, rememberChat } from '../data/chat/missedMessages';
import { announceNews } from './news';
import { configurePushToTalk, mergeIntegrations } from './outsideServices';
import { session } from './session';

const settings = LocalDatabase.getTable('settings');

/** The account that this run of the app has served last. */
let lastMe: string | undefined;

const startServices = async () => {
  try {
    const [audio, buttons] = await Promise.all([
      LocalDatabase.getTable('audioConfig').getDict(),
      LocalDatabase.getTable('pttButtons').getDict(),
    ]);
    await ServiceManager.startService();
    await BluetoothManager.start(buttons);
    await BluetoothManager.startSync();
    await AudioDeviceManager.start(audio);
  } catch (error) {
    const { code, message, stack } = error as { code?: string } & Error;
    throw new LoginException(code ?? 'UNKNOWN_ERROR', message, stack);
  }
};

/** What one person wrote and saw is not the next one's affair, even on the same phone. */
const becomeMe = (jid: string) => {
  if (lastMe && lastMe !== jid) dispatch(forgetLastAccount());
  lastMe = jid;
  dispatch(setMe(jid));
};

const createMyResource = () => {
  const { resources, defaultDept } = state();
  const id = myFullJid(state());
  const resource = { ...resources[id], full_jid: id, timestamp: new Date().toISOString(), presence: 'online', dept: defaultDept };
  dispatch(updateMyResource({ id, resource }));
};

/** An account that has settings of its own keeps them: the server's defaults come before them, at the first connect alone. */
const storeSettings = ({ map_defaults_json: defaults, ...others }: Settings, isFirst: boolean) => {
  dispatch(setSettings(isFirst ? { ...others, map_defaults_json: defaults } : others));
  dispatch(others.panicButtonEnabled === true ? EmergencyAlertActions.enable() : EmergencyAlertActions.disable());
};

/** Invitations are pushed only while I am online: of those stored before, the ones not named any more have been withdrawn. */
const storeInvites = (given: InviteMap, stored: InviteMap, isComplete: (target: string, invitee: string) => boolean) => {
  const withdrawn = Object.entries(stored).flatMap(([targetId, invites]) =>
    Object.keys(invites)
      .filter((inviteeId) => isComplete(targetId, inviteeId) && !given[targetId]?.[inviteeId])
      .map((inviteeId) => ({ targetId, inviteeId })),
  );
  const named = pickBy(given, (invites) => Object.keys(invites).length > 0);
  if (withdrawn.length > 0) dispatch(InviteActions.delete(withdrawn));
  if (Object.keys(named).length > 0) dispatch(InviteActions.add(named));
};

const storeMyInvites = (invites: Record<string, InviteRecord> | undefined, stored: InviteMap) => {
  if (!invites) return;
  const { me } = state();
  const mine = mapValues(invites, (invite, jid) => ({ [me]: { ...invite, jid } }));
  storeInvites(mine, stored, (_, invitee) => invitee === me);
};

const storeLoginItems = (reply: LoginItemsReply, { external_integrations }: Settings) => {
  const { users, depts, query } = reply;
  const { me, site } = query;
  const { jid: dept, externalIntegrationsData } = me.defaultDept;
  const integrations = mergeIntegrations(external_integrations, externalIntegrationsData);
  if (state().passwordMemoryAllowed.site === true) {
    dispatch(passwordMemoryAllowed({ depts: mapValues(depts, ({ allow_password_memory }) => !!allow_password_memory) }));
  }
  if (site) {
    dispatch(setDefaultSite(site.jid));
    dispatch(updateSites({ [site.jid]: { type: 'site', name: 'common:labels:siteResources', ...site } }));
  }
  dispatch(storeOrganisation({ ...reply, depts: { ...depts, [dept]: { ...depts[dept], external_integrations: integrations } } }));
  dispatch(setAlias(users[me.jid]?.alias ?? ''));
  return integrations;
};

/** My sets, each with how far its content has come. */
const containersOf = ({ query: { me } }: LoginItemsReply) => {
  const hasBroadcasts = state().capabilities.Chat?.Broadcasts?.Agency === true;
  return [me, ...me['groups(mine)'], ...me['incidents(mine)'], ...((hasBroadcasts && me.depts) || [])];
};

/** Sets that are missing have let me go while I was away. */
const leaveSets = (seen: Set<string>) => {
  const { me, groups, incidents } = state();
  for (const setJid of Object.keys({ ...groups, ...incidents })) {
    if (seen.has(setJid)) continue;
    dispatch(updateAffiliations({ setJid, affiliations: [{ affiliation: 'none', jid: me }] })).catch(CrashReporter.report);
  }
};

const configureTrackingMode = async () => {
  const current = sameLogin();
  const saved = await settings.get('trackingMode');
  // Earlier versions had one mode more.
  if (current()) await setTrackingMode(!saved || saved === 'TRACKING_BATTERY_SAVE' ? TRACKING_AUTO : saved);
};

const setUpPushToTalk = async (integrations: ReturnType<typeof mergeIntegrations>, isWanted: () => boolean) => {
  const [password, saved] = await Promise.all([settings.get<string>('password'), LocalDatabase.getPTTSettings()]);
  if (!isWanted()) return;
  if (saved) dispatch(setPttSettings(saved));
  configurePushToTalk(session.username, password, integrations, saved?.enabled ?? state().pushToTalk.enabled);
};

const ownLocation = (resource: ResourceRecord, trackingMode: string): LocationRecord & { no_loc?: string } => {
  const { timestamp, source, lat, lon, speed, bearing, altitude, isEmergency } = resource;
  const accuracy = Number.isFinite(Number(resource.accuracy ?? NaN)) ? Number(resource.accuracy) : undefined;
  const mode = source ? (resource.mode ?? (trackingMode === TRACKING_MANUAL ? 'manual' : 'auto')) : 'manual';
  const record = { timestamp, mode, source: source ?? 'user', accuracy, altitude, lat, lon, speed, bearing, isEmergency };
  return lat && lon ? record : { ...record, no_loc: 'True' };
};

/** The server may have forgotten where I am while I was away. */
const sendMyResource = async () => {
  const mine = myPrimaryResource(state());
  if (!mine) return;
  const record = ownLocation(mine, state().trackingMode);
  if (LocationUtils.isValid(record)) await sendOwnLocation(mine.full_jid, record, false);
};

/** The members and invitations of my sets, and the roster of my department. */
const membersQuery = ({ groups, incidents }: LoginItemsReply, dept: string): ItemQuery => {
  const withInvites = state().capabilities.Groups?.Invites === true;
  const terms: ItemQuery[string] = withInvites ? { affiliates: 1, invites: 1 } : { affiliates: 1 };
  return { ...mapValues({ ...groups, ...incidents }, () => terms), [dept]: { affiliates: 1 } };
};

/** The server may have ended the log-in while somebody answered the questions about permissions. */
const logInAnew = async () => {
  const { isFirstLogin } = state();
  const saved = await settings.get<AuthState>('auth');
  if (saved) await dispatch(auth(createLoginPayload(saved)));
  if (isFirstLogin) dispatch(FirstLogin.set(true));
};

/** Ends a connect that nobody waits for any more: cancelled, logged out, or its socket has closed. */
class Abandoned extends Error {}

type Attempt = { isCurrent: () => boolean; isWanted: () => boolean };
let running: Attempt | undefined;

const begin = (): Attempt => {
  const isCurrent = sameLogin();
  const { closings } = session;
  return { isCurrent, isWanted: () => isCurrent() && session.closings === closings && state().authentication.status !== 'disconnected' };
};

const fillStore = async (before: State, isWanted: () => boolean) => {
  const isFirst = before.initialLogin;
  const wait = async <T>(work: Promise<T>) => {
    const result = await work;
    if (!isWanted()) throw new Abandoned();
    return result;
  };

  if (isFirst) {
    becomeMe(`${session.username}@${session.xmppDomain}`);
    await wait(startServices());
  }
  rememberChat();
  await wait(xmppConnect(session.username, session.xmppToken, session.xmppDomain, before.myResource));
  createMyResource();

  const knownInvites = state().invites;
  const [serverSettings, reply] = await wait(Promise.all([SettingsApi.settings(), loginRequestItems()]));
  storeSettings(serverSettings, isFirst);
  const integrations = storeLoginItems(reply, serverSettings);
  storeMyInvites(reply.query.me.invites, knownInvites);
  configureTrackingMode().catch(CrashReporter.report);
  void ScreenAwakeManager.init();
  if (isFirst) {
    dispatch(toggleActiveGroup(state().me));
    await wait(setUpPushToTalk(integrations, isWanted));
  }

  const containers = containersOf(reply);
  dispatch(announceNews(containers, (await wait(LocalDatabase.getContainerState())) ?? {}));
  session.newsMarked = true;
  noteGaps(containers);
  dispatch(storeHistories(containers));
  leaveSets(new Set(containers.map(({ jid }) => jid)));

  requestServerTime(state().settings.domain);
  const { me, defaultDept } = state();
  dispatch(setVigilanceState(reply.users[me]?.vigilanceState ?? null));
  const storedInvites = state().invites;
  const members = await wait(requestMembers(membersQuery(reply, defaultDept), LARGE_QUERY_TIMEOUT));
  dispatch(storeMembers(members));
  const answered = pickBy(
    mapValues(members.query ?? {}, ({ invites }) => invites),
    (invites) => !!invites,
  ) as InviteMap;
  storeInvites(answered, storedInvites, (target) => target in answered);
  dispatch(updateDepts(pickBy(members.depts, (_, jid) => jid !== defaultDept)));

  Events.emit('connected', true);
  if (isFirst) dispatch(setInitialLogin(false));
  else {
    void dispatch(fetchAffiliations(activeGroupSelector(state()) ?? me));
    sendMyResource().catch(CrashReporter.report);
  }
  // Once it has succeeded, what is changed here without a connection must not be undone.
  if (!session.storeSynced) void dispatch(syncStore()).then((synced) => (session.storeSynced ||= synced));
  await wait(dispatch(hydrateStore()));

  dispatch(loadShownData(state().route));
  dispatch(loginComplete());
  fillGaps().catch(CrashReporter.report);
  void Config.set('username', session.username);
  processOfflineQueue(() => CONNECTED_STATES.has(state().authentication.status));
  if (!isFirst) ServiceRegistry.Upload.start();
};

/**
 * Makes a working session of a log-in. Completes with true when it stands, with false when it can be tried again, and with nothing
 * while another attempt is under way. Fails with a `LoginException` when trying again is of no use.
 */
export const connect = (): Thunk<Promise<boolean | undefined>> => async () => {
  if (running?.isWanted()) return undefined;
  // What an earlier attempt has planned would log in again in the middle of this one, or end what it has brought about.
  clearTimeout(session.reconnectTimer);
  dispatch(connecting());
  const mine = (running = begin());
  try {
    if (session.loginIsStale) await logInAnew();
    if (!mine.isWanted()) return false;
    await fillStore(state(), mine.isWanted);
    return true;
  } catch (error) {
    if (mine.isCurrent()) session.loginIsStale = true;
    if (!mine.isWanted()) return false;
    CrashReporter.report(error);
    if (!(error instanceof LoginException) || error.code === 'NETWORK_ERROR') return false;
    session.sessionActive = false;
    dispatch(loginFailure(error));
    dispatch(setRoute(ROUTES.login));
    throw error;
  } finally {
    if (running === mine) running = undefined;
  }
};
