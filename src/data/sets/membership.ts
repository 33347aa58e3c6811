import debounce from 'lodash/debounce';
import { flashRefusal } from '../../core/flashMessage';
import { isDeptJid, isIncidentJid } from '../../core/jid';
import { sameLogin } from '../../core/loginNumber';
import { createCompletion } from '../../core/task';
import { mapValues, wait } from '../../core/utils';
import { i18n } from '../../i18n';
import { untilAnswered } from '../../net/question';
import { CrashReporter } from '../../platform/crash';
import type { State, Thunk } from '../../store/access';
import { endSession, onRefusedLogin } from '../account/endSession';
import { createNotification, NOTIFICATION_NEW_GROUP } from '../alerts/notifications';
import { clearNewMessages } from '../chat/slices';
import { getWhiteboard } from '../drawings/actions';
import { fetchArchiveData } from '../files/objects';
import { incidentsAbove } from '../news/conversations';
import { checkTrackingMode } from '../positions/tracking';
import { mayDo } from '../rights/mayDo';
import { setRoute } from '../view/navigation';
import { notice } from '../view/notice';
import { isAt, readRoute, ROUTES } from '../view/route';
import { afterWriting } from '../view/writing';
import { removeGroupFilters, toggleActiveGroup, updateAffiliates, updateMyAffiliation } from './actions';
import { LARGE_QUERY_TIMEOUT, requestItems, requestProfile } from './itemQuery';
import { fetchGroupData } from './loading';
import { memberOf, InviteActions } from './members';
import { storeHistories } from './organisation';
import { updateDepts, updateGroups, updateIncidents } from './records';
import { noteMembers, requestMembers, storeMembers } from './rosters';
import { groupsByIncidentJid, myGroups, setByJid } from './selectors';
import { updateUsers } from './sync';
import type { IncomingAffiliate, IncomingSets, SetKind, SetRecord } from './types';
import { addToGroupFilter, newGroupNotification, updateGroupFilters } from './workspace';

/** A set, and those of its groups that are mine. */
export const withMyGroups = (state: State, jid: string) => {
  const mine = myGroups(state);
  return [jid, ...Object.keys(groupsByIncidentJid(state)[jid] ?? {}).filter((group) => group in mine)];
};

/** A new set is shown together with its incident, and an incident with those of its groups in which I am already. */
const showTogether =
  (jid: string, incident?: string): Thunk =>
  (dispatch, getState) => {
    const { groupFilters } = getState();
    if (!groupFilters[jid]) dispatch(updateGroupFilters(jid, withMyGroups(getState(), jid)));
    if (!incident) return;
    if (groupFilters[incident]) dispatch(addToGroupFilter(incident, jid));
    else dispatch(updateGroupFilters(incident, [incident, jid]));
  };

/** Sets of mine that have been archived or deleted. Nobody is in them any more, but that comes after their profile. */
const ended = new Set<string>();
/** Those that are ended on this device: whoever does it needs no notice. */
export const endedHere = new Set<string>();
const left = new Map<string, SetRecord>();

/** An incident goes with all its groups, one after the other, and is named alone. */
const tellWhatIsLeft = debounce((tell: (text: string) => void) => {
  const silent = new Set([...left.keys(), ...endedHere]);
  const told = [...left.values()].filter(({ jid, incident = '' }) => !endedHere.delete(jid) && !silent.has(incident));
  left.clear();
  if (told.length > 0) tell(i18n.t('mobile:removedFrom', { setName: told.map(({ name }) => name).join(', ') }));
}, 500);

/** Profiles of one kind have arrived: they are new, or have changed. Hand in all that came together: it is one change. */
export const addSet =
  (sets: IncomingSets, kind: SetKind): Thunk =>
  (dispatch, getState) => {
    if (kind === 'user') dispatch(updateUsers(sets));
    if (kind === 'dept') dispatch(updateDepts(sets));
    if (kind !== 'group' && kind !== 'incident') return;

    const before = getState();
    dispatch(kind === 'group' ? updateGroups(sets) : updateIncidents(sets));
    for (const [jid, { active, incident }] of Object.entries(sets)) {
      if (active) dispatch(showTogether(jid, incident));
      if (active === false && jid in myGroups(before)) ended.add(jid);
      // What is drawn on it is pushed.
      const map = getState().groups[jid]?.map;
      if (map && map !== before.groups[jid]?.map) void dispatch(getWhiteboard(map));
    }
    void checkTrackingMode();
  };

export const mayInvite = (state: State, jid: string) =>
  mayDo(state, { jid, type: isIncidentJid(jid) ? 'incident' : 'group' }, 'manage_membership');

const fetchInvites =
  (jid: string): Thunk<Promise<void>> =>
  async (dispatch) => {
    const { query = {} } = await untilAnswered(() => requestItems({ [jid]: { invites: 1 } }));
    const { invites } = query[jid] ?? {};
    if (invites) dispatch(InviteActions.add({ [jid]: invites }));
  };

/** Only those who may invite are told what becomes of the others' invitations. */
const forgetInvites =
  (jid: string): Thunk =>
  (dispatch, getState) => {
    const { invites, me } = getState();
    const others = Object.keys(invites[jid] ?? {}).filter((inviteeId) => inviteeId !== me);
    if (others.length > 0 && !mayInvite(getState(), jid)) {
      dispatch(InviteActions.delete(others.map((inviteeId) => ({ inviteeId, targetId: jid }))));
    }
  };

/** Set → what I am there by the last word about it. */
const lastWord = new Map<string, string | undefined>();

/** I have joined a set, or am something else in it now. `before` is the state when that became known. */
const join =
  (jid: string, mine: IncomingAffiliate, before: State): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    let wasMine = jid in myGroups(before);
    // An invitation, or one that I have declined, makes no member.
    const isMember = mine.affiliation !== 'invited' && mine.affiliation !== 'declined';
    // I may have been removed while the answer was on its way.
    const isSameLogin = sameLogin();
    const isStillSo = () => isSameLogin() && lastWord.get(jid) === mine.affiliation;
    // Its profile may have come in the meantime.
    const tell = (key: string) => dispatch(notice(i18n.t(key, { setName: setByJid(getState(), jid)?.name ?? '' })));
    try {
      const isDept = isDeptJid(jid);
      const terms = { affiliates: 1 as const, ...(!isDept && { 'chat(number=10)': 1 as const }) };
      const reply = await untilAnswered(() => requestMembers({ [jid]: terms }, LARGE_QUERY_TIMEOUT), isStillSo);
      if (!isStillSo()) return;
      // A connection that was brought back meanwhile has told of it, a new department has not.
      wasMine ||= getState().defaultDept === before.defaultDept && jid in myGroups(getState());
      dispatch(storeHistories(Object.values(reply.query ?? {})));
      dispatch(updateIncidents(mapValues(reply.incidents, ({ myAffiliation, ...incident }) => incident)));
      void dispatch(isDept ? fetchArchiveData() : fetchGroupData({ [jid]: true }));
      dispatch(storeMembers(reply));
      dispatch(updateMyAffiliation(jid, mine.affiliation!));
      dispatch(forgetInvites(jid));
    } catch {
      if (isMember && !wasMine && isStillSo()) tell('mobile:unableTo');
      return;
    }
    if (getState().capabilities.Groups?.Invites && mayInvite(getState(), jid) && !mayInvite(before, jid)) {
      dispatch(fetchInvites(jid)).catch(CrashReporter.report);
    }
    if (wasMine || !isMember || before.preventAffiliationFlashMessages) return;
    // An accepted invitation has opened the set already.
    if (getState().activeGroups[0] !== jid) dispatch(newGroupNotification(jid));
    dispatch(createNotification(NOTIFICATION_NEW_GROUP));
    tell('mobile:addedTo');
  };

/** Whoever has left the last group of an incident sees nothing of it any more, and its mark would stay for ever. */
const forgetIncident =
  (jid: string): Thunk =>
  (dispatch, getState) => {
    const mine = myGroups(getState());
    if (jid in getState().newMessages && !(jid in mine) && !incidentsAbove(mine).includes(jid)) dispatch(clearNewMessages([jid]));
  };

/** What is done there has nothing to do with the workspace, and would be lost. */
const staysOpen = (route: string, lost: string) =>
  isAt(route, ROUTES.settings) || (isAt(route, ROUTES.createGroup) && !readRoute(route).segments.includes(lost));

/** A move to another department may begin with the end of the old one, and the new one is told a moment later. */
const MOVING = 2000;

const isWithoutDepartment =
  (old: string): Thunk<Promise<boolean>> =>
  async (_, getState) => {
    const isOld = (profile?: Partial<SetRecord>) => (profile?.defaultDept ?? old) === old;
    const mine = () => getState().users[getState().me];
    if (!isOld(mine())) return false;
    const refusal = createCompletion<undefined>();
    const { remove } = onRefusedLogin(() => refusal.complete(undefined));
    try {
      await wait(MOVING);
      if (!isOld(mine())) return false;
      // What is pushed may still be on its way, on a bad line for long. Whoever is locked out as well never gets an answer.
      const answer = untilAnswered(() => requestProfile(getState().me)).catch(() => undefined);
      const told = await Promise.race([answer, refusal.promise]);
      return isOld(mine()) && isOld(told) && lastWord.get(old) === 'none';
    } finally {
      remove();
    }
  };

/** I am in the set no more. Without a department there is nothing left to do here, unless another one is about to become mine. */
const leave =
  (jid: string, before: State): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    if (jid === before.defaultDept) {
      if (await dispatch(isWithoutDepartment(jid))) return endSession();
      if (lastWord.get(jid) !== 'none') return;
    }
    dispatch(updateMyAffiliation(jid, 'none'));
    dispatch(forgetInvites(jid));
    const set = setByJid(before, jid);
    if (set?.incident) dispatch(forgetIncident(set.incident));
    if (set && (ended.delete(jid) || jid in myGroups(before)) && !before.preventAffiliationFlashMessages) {
      left.set(jid, set);
      // What I drew there and the server now refuses is told in the same moment.
      tellWhatIsLeft((text) => dispatch(() => flashRefusal(text)));
    }
    // A form that is being written belongs to the screens of its set, and would go with them.
    if (getState().activeGroups[0] !== jid) return void dispatch(removeGroupFilters(jid));
    const { route } = getState();
    afterWriting(() => {
      if (jid in myGroups(getState())) return;
      if (getState().activeGroups[0] === jid) {
        dispatch(toggleActiveGroup(getState().me));
        if (getState().route === route && !staysOpen(route, jid)) dispatch(setRoute(ROUTES.groups));
      }
      dispatch(removeGroupFilters(jid));
    });
  };

/** Members of a set have come, gone or changed; I may be one of them. */
export const updateAffiliations =
  ({ setJid, affiliations }: { setJid: string; affiliations: IncomingAffiliate[] }): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const before = getState();
    const mine = affiliations.find((entry) => memberOf(entry) === before.me);
    noteMembers(setJid, affiliations);
    dispatch(updateAffiliates({ [setJid]: affiliations }));
    if (mine) lastWord.set(setJid, mine.affiliation);
    if (mine && setByJid(before, setJid)?.myAffiliation !== mine.affiliation) {
      await dispatch(mine.affiliation === 'none' ? leave(setJid, before) : join(setJid, mine, before));
    }
    void dispatch(checkTrackingMode);
  };
