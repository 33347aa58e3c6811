import { Config } from '../core/deviceConfig';
import { mapValues, wait } from '../core/utils';
import { setSettings } from '../data/account/actions';
import { syncStore } from '../data/account/remoteSettings';
import { mergeIntegrations } from '../data/account/integrations';
import { SettingsApi } from '../data/account/serverApi';
import { hasConnection } from '../data/account/slices';
import { alarmForMissedCalls, beginAlarms } from '../data/alerts/alarms';
import { resumeCallsForHelp } from '../data/alerts/callForHelp';
import { EmergencyAlertActions } from '../data/alerts/emergencyAlert';
import { followCaller } from '../data/alerts/followCaller';
import { setVigilanceState } from '../data/alerts/vigilance';
import { askAboveGroups, chatBefore, noteGaps, readGaps, rememberChat } from '../data/chat/missedMessages';
import { showQueuedMessages } from '../data/chat/outbox';
import { connectFeatures, type Connection, type Step } from '../data/connection';
import { hydrateStore } from '../data/encryptedStore';
import { announceNews } from '../data/news/connect';
import { showRefused } from '../data/refused/actions';
import { showQueuedReports } from '../data/reports/outbox';
import { createMyResource, restoreTracking, sendMyResource } from '../data/positions/connect';
import { holdPushes, releasePushes } from '../data/pushes';
import { PttAdapter } from '../data/pushToTalk/adapter';
import { ServiceRegistry } from '../data/services';
import { toggleActiveGroup } from '../data/sets/actions';
import { completeFilters, leaveSets, loadMembers, storeMyInvites, storeMySets } from '../data/sets/connect';
import { loginRequestItems } from '../data/sets/itemQuery';
import { containersOf, storeHistories } from '../data/sets/organisation';
import { fetchAffiliations } from '../data/sets/rosters';
import { myGroups } from '../data/sets/selectors';
import { setMe } from '../data/sets/workspace';
import { deviceFailureText } from '../data/transfers/failure';
import { isAt, ROUTES } from '../data/view/route';
import { loadShownData } from '../data/view/shownData';
import { LocalDatabase } from '../net/database';
import { processOfflineQueue } from '../net/queue';
import { requestServerTime, xmppConnect } from '../net/xmpp/client';
import { AudioDeviceManager } from '../platform/audioDevices';
import { BluetoothManager } from '../platform/bluetooth';
import { CrashReporter } from '../platform/crash';
import { Events } from '../platform/events';
import { ScreenAwakeManager } from './screenAwake';
import { ServiceManager } from '../platform/service';
import { dispatch, state } from '../store/access';
import { forgetLastAccount, loginComplete, passwordMemoryAllowed, setInitialLogin } from './actions';
import { LoginException } from './loginErrors';
import { configurePushToTalk, configureVideoStream } from './outsideServices';
import { session } from './session';

/** The account that this run of the app has served last. */
let lastMe: string | undefined;

/** What one person wrote and saw is not the next one's affair, even on the same phone. */
const becomeMe: Step = () => {
  const jid = `${session.username}@${session.xmppDomain}`;
  if (lastMe && lastMe !== jid) dispatch(forgetLastAccount());
  lastMe = jid;
  dispatch(setMe(jid));
};

/** What was written before a restart or a log-out: my calls for help go out at once, my messages and reports are shown again. */
const takeUpWhatWaits: Step = () => {
  dispatch(resumeCallsForHelp()).catch(CrashReporter.report);
  const shown = [showQueuedMessages(), showQueuedReports(), showRefused()].map((show) => dispatch(show));
  return Promise.all(shown).catch(CrashReporter.report);
};

/** When the phone itself fails, trying again is of no use. */
const orEndLogin =
  (step: Step): Step =>
  async (connection) => {
    try {
      await step(connection);
    } catch (error) {
      const { code, stack } = error as { code?: string } & Error;
      throw new LoginException(code ?? 'UNKNOWN_ERROR', deviceFailureText(error), stack);
    }
  };

const bringBackSettings: Step = () => dispatch(hydrateStore());

const startServices: Step = async () => {
  const { audioConfig, pttButtons } = state();
  await ServiceManager.startService();
  await BluetoothManager.start(pttButtons);
  await BluetoothManager.startSync({ press: PttAdapter.start, release: PttAdapter.stop });
  await AudioDeviceManager.start(audioConfig);
};

const openSocket: Step = () => xmppConnect(session.username, session.xmppToken, session.xmppDomain, state().myResource);

const askServer: Step = async (connection) => {
  holdPushes();
  Object.assign(connection, { invitesBefore: state().invites, vigilanceBefore: state().vigilance });
  const [settings, reply] = await connection.wait(Promise.all([SettingsApi.settings(), loginRequestItems()]));
  const integrations = mergeIntegrations(settings.external_integrations, reply.query.me.defaultDept.externalIntegrationsData);
  Object.assign(connection, { settings, reply, integrations });
};

/** An account that has settings of its own keeps them: the server's defaults come before them, at the first connect alone. */
const storeSettings: Step = ({ settings: { map_defaults_json: defaults, ...others }, isFirst, reply }) => {
  dispatch(setSettings(isFirst ? { ...others, map_defaults_json: defaults } : others));
  dispatch(others.panicButtonEnabled === true ? EmergencyAlertActions.enable() : EmergencyAlertActions.disable());
  if (state().passwordMemoryAllowed.site !== true) return;
  dispatch(passwordMemoryAllowed({ depts: mapValues(reply.depts, ({ allow_password_memory }) => !!allow_password_memory) }));
};

/** Unless somebody has responded to a call for help meanwhile, and works there. */
const workInMyOwnSet: Step = () => {
  if (!(state().activeGroups[0] in myGroups(state()))) dispatch(toggleActiveGroup(state().me));
};

/** Whoever has responded to a call for help meanwhile is on the map already, but until now nobody knew the caller. */
const showCaller: Step = () => {
  const { route, activeGroups, emergencyAlert } = state();
  const target = emergencyAlert.events[activeGroups[0]]?.target;
  if (target && isAt(route, ROUTES.maps)) dispatch(followCaller(activeGroups[0], target));
};

const setUpPushToTalk: Step = async ({ integrations, wait }) => {
  const password = await wait(LocalDatabase.getTable('settings').get('password'));
  configurePushToTalk(session.username, password, integrations, state().pushToTalk.enabled);
};

const hearIncidents: Step = async (connection) => {
  connection.incidentsAbove = await connection.wait(askAboveGroups(connection.reply));
};

const markNews: Step = (connection) => {
  connection.containers = containersOf(connection.reply);
  const loss = connection.isFirst ? undefined : { since: session.seenUntil, invites: session.invitesSeen };
  dispatch(announceNews(connection.containers, connection.incidentsAbove, loss));
  session.newsMarked = true;
};

const storeVigilance: Step = ({ reply: { users }, vigilanceBefore }) => {
  const { me, vigilance } = state();
  if (vigilance === vigilanceBefore) dispatch(setVigilanceState(users[me]?.vigilanceState ?? null));
};

const refreshMembers: Step = () => {
  const { activeGroups, me } = state();
  void dispatch(fetchAffiliations(activeGroups[0] ?? me));
};

const sendWhatWaits: Step = () => {
  void Config.set('username', session.username);
  processOfflineQueue(() => hasConnection(state()));
};

type When = 'always' | 'first' | 'later';

/** All that a connect does, in this order: at every one, at the first after a log-in alone, or at those that bring a session back. */
const STEPS: [when: When, step: Step][] = [
  ['first', becomeMe],
  ['always', orEndLogin(bringBackSettings)],
  ['first', takeUpWhatWaits],
  ['first', orEndLogin(startServices)],
  ['always', rememberChat],
  ['always', openSocket],
  ['always', createMyResource],

  // What is new since I last looked, and how old a missed call is, is told by the server's clock: this phone's own may be wrong.
  ['always', () => requestServerTime(session.xmppDomain)],
  ['always', askServer],
  ['always', storeSettings],
  ['always', storeMySets],
  ['always', storeMyInvites],
  ['always', restoreTracking],
  ['always', () => void ScreenAwakeManager.init()],
  ['first', workInMyOwnSet],
  ['first', setUpPushToTalk],
  ['first', ({ integrations }) => configureVideoStream(integrations)],
  ['later', ({ integrations }) => ServiceRegistry.VideoStream.renew(integrations)],

  ['always', hearIncidents],
  ['always', markNews],
  [
    'always',
    ({ containers, incidentsAbove }) => dispatch(beginAlarms(containers, storeHistories([...containers, ...incidentsAbove], chatBefore()))),
  ],
  ['always', ({ containers, incidentsAbove }) => noteGaps([...containers, ...incidentsAbove])],
  ['always', leaveSets],
  ['always', () => dispatch(alarmForMissedCalls())],
  ['always', readGaps],
  ['always', storeVigilance],
  ['always', loadMembers],
  ['first', showCaller],
  ['always', releasePushes],

  ['always', () => Events.emit('connected', true)],
  ['first', () => dispatch(setInitialLogin(false))],
  ['later', refreshMembers],
  ['later', sendMyResource],
  ['always', () => void dispatch(syncStore())],
  ['always', completeFilters],

  ['always', () => dispatch(loadShownData(state().route))],
  ['always', () => dispatch(loginComplete())],
  ['always', sendWhatWaits],
  ['always', ServiceRegistry.Upload.start],
  ['always', connectFeatures],
];

/** A finger that touches the screen meanwhile must not wait for more than one long step. */
const LONG_MS = 16;

export const runSteps = async (connection: Pick<Connection, 'isFirst' | 'isWanted' | 'wait'>) => {
  const now = connection.isFirst ? 'first' : 'later';
  let paused = performance.now();
  for (const [when, step] of STEPS) {
    if (when !== 'always' && when !== now) continue;
    const work = step(connection as Connection);
    if (work instanceof Promise) await connection.wait(work);
    // Also what was waited for may have been there already. And each change of the store is drawn before the next step.
    if (performance.now() - paused < LONG_MS) continue;
    await connection.wait(wait(0));
    paused = performance.now();
  }
};
