import once from 'lodash/once';
import { sameLogin } from '../../core/loginNumber';
import { mapValues, pickBy } from '../../core/utils';
import { i18n } from '../../i18n';
import { untilAnswered } from '../../net/question';
import { reportFault } from '../../net/request';
import { state, type Dispatch, type State, type Thunk } from '../../store/access';
import { setStatusColors } from '../account/actions';
import { addHistories, type History } from '../chat/actions';
import { messageVersion, readHistory } from '../chat/message';
import { askAboveGroups } from '../chat/missedMessages';
import { clearAllGroupMessages } from '../chat/slices';
import { updateIconPalettes } from '../drawings/slices';
import { fetchArchiveData } from '../files/objects';
import { hasBroadcasts } from '../news/conversations';
import { setSitrepTypes } from '../reports/slices';
import { buildPermissions } from '../rights/build';
import { setMyRoles, setRoleDefinitions } from '../rights/roles';
import { notice } from '../view/notice';
import { setLoadingSpinner } from '../view/slices';
import { isWriting } from '../view/writing';
import { toggleActiveGroup, updateAffiliates } from './actions';
import { loginRequestItems, LARGE_QUERY_TIMEOUT, type LoginItemsReply, type QueryEntry } from './itemQuery';
import { fetchGroupData } from './loading';
import { setGroups, updateDepts, updateGroups, updateIncidents } from './records';
import { requestMembers, storeMembers, unlessMySetsChange } from './rosters';
import { updateUsers } from './sync';
import { setDefaultDept } from './workspace';

/** All that may have news for me, but for the incidents above my groups. */
export const containersOf = ({ query: { me } }: LoginItemsReply) => [
  me,
  ...me['groups(mine)'],
  ...me['incidents(mine)'],
  ...((hasBroadcasts(state()) && me.depts) || []),
];

/** The chat histories of these sets: an answer holds them under keys that begin with "chat". `held` is what there was before. */
export const storeHistories =
  (entries: QueryEntry[], held?: State['chat']): Thunk =>
  (dispatch, getState) => {
    const version = messageVersion(getState());
    const termsOf = (entry: QueryEntry) => Object.keys(entry).filter((term) => term.startsWith('chat'));
    const histories = entries.map((entry): History => [entry.jid, termsOf(entry).flatMap((term) => readHistory(version, entry[term]))]);
    dispatch(addHistories(histories, held));
  };

/** Brings the answer to a log-in into the store: my sets, the data of my department, my roles and what they allow. */
export const storeOrganisation =
  (
    { users, groups, depts, incidents, query: { me } }: LoginItemsReply,
    storeGroups: typeof updateGroups | typeof setGroups = updateGroups,
  ): Thunk =>
  (dispatch) => {
    const { jid, quicktext = [], sitreptypes = [], integrations = [], iconPalettes } = me.defaultDept;
    const dept = { ...depts[jid], quicktext, sitrepTypes: sitreptypes, integrations };
    dispatch(updateAffiliates(mapValues(groups, ({ myAffiliation }) => [{ affiliation: myAffiliation, user: me.jid }])));
    dispatch(setStatusColors(dept.statusOptions ?? []));
    dispatch(setSitrepTypes(dept.sitrepTypes));
    dispatch(setDefaultDept(jid));
    dispatch(updateDepts({ ...depts, [jid]: dept }));
    dispatch(storeGroups(groups));
    dispatch(updateUsers(users));
    dispatch(updateIncidents(incidents));
    dispatch(setRoleDefinitions(me.roles.definitions));
    dispatch(setMyRoles(me.roles.roles));
    dispatch(updateIconPalettes(iconPalettes));
    // What is loaded already gets its rights from them, and so does whatever comes from here on.
    dispatch(buildPermissions());
  };

const askServer = async () => {
  const reply = await loginRequestItems();
  return { reply, above: await askAboveGroups(reply) };
};

const resync = async (dispatch: Dispatch, getState: () => State, deptJid: string, isWanted: () => boolean): Promise<void> => {
  const { chat: before } = getState();
  const answer = await unlessMySetsChange(askServer());
  if (isWriting()) return;
  // It would take away a group that is new since the question, and bring back one that I have left.
  if (!answer) return isWanted() ? resync(dispatch, getState, deptJid, isWanted) : undefined;
  const { reply, above } = answer;
  const { me } = reply.query;
  dispatch(storeOrganisation(reply, setGroups));
  dispatch(setDefaultDept(deptJid));
  // Pushed while the answers were on their way.
  const came = Object.entries(getState().chat).map(([jid, messages]): History => [
    jid,
    Object.values(messages).filter(({ id }) => !before[jid]?.[id]),
  ]);
  dispatch(clearAllGroupMessages(me.jid));
  dispatch(storeHistories([...containersOf(reply), ...above]));
  dispatch(addHistories(came));
  void dispatch(fetchGroupData({ ...reply.groups, [me.jid]: true }));
  void dispatch(fetchArchiveData());
  dispatch(toggleActiveGroup(me.jid));

  const own = me.defaultDept.jid;
  const linked = Object.values(reply.depts[own]?.linkedDepts ?? {});
  const query = { ...Object.fromEntries(linked.map((jid: string) => [jid, 1 as const])), [own]: { affiliates: 1 as const } };
  const roster = await requestMembers(query, LARGE_QUERY_TIMEOUT);
  dispatch(storeMembers(roster));
  dispatch(updateDepts(pickBy(roster.depts, (_, jid) => jid !== getState().defaultDept)));
};

let newest: symbol | undefined;

/**
 * Another department has become mine: everything that depends on it is loaded anew. When that doesn't work at once, somebody is told, and
 * goes on with what there is until it does. Whoever has begun to write meanwhile keeps the old one.
 */
export const updateDept = async (dispatch: Dispatch, getState: () => State, deptJid: string) => {
  const mine = (newest = Symbol());
  const [isSameLogin, { lostConnections }] = [sameLogin(), getState()];
  const tell = once(() => dispatch(notice(i18n.t('common:err:sorrySomethingWrong'))));
  const free = once(() => dispatch(setLoadingSpinner(false)));
  const attempt = async () => {
    try {
      await resync(dispatch, getState, deptJid, isWanted);
    } catch (error) {
      tell();
      throw error;
    } finally {
      free();
    }
  };
  // A connection that is brought back brings the department, too.
  const isWanted = () => isSameLogin() && newest === mine && getState().lostConnections === lostConnections;
  dispatch(setLoadingSpinner(true));
  await untilAnswered(attempt, isWanted).catch((error) => isSameLogin() && reportFault(error));
};
