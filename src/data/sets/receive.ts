import { flashRefusal } from '../../core/flashMessage';
import { i18n } from '../../i18n';
import { CrashReporter } from '../../platform/crash';
import type { Thunk } from '../../store/access';
import { createNotification, NOTIFICATION_NEW_GROUP } from '../alerts/notifications';
import type { Pushes } from '../pushes';
import { setRoute } from '../view/navigation';
import { isAt, ROUTES } from '../view/route';
import { afterWriting, isWriting } from '../view/writing';
import { noteProfiles } from './itemQuery';
import { InviteActions } from './members';
import { addSet, mayInvite, updateAffiliations } from './membership';
import { updateDept } from './organisation';
import { myGroups } from './selectors';
import type { IncomingAffiliate, IncomingSets, InviteMap, SetKind } from './types';
import { clearNewGroups, newGroupNotification } from './workspace';

let moves = 0;

/** The server has moved me to another department. The old one's groups go, and would take along what is being written there. */
const changeDepartment = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const move = ++moves;
  await new Promise<void>(afterWriting);
  const { me, users, depts, defaultDept } = getState();
  const deptJid = users[me]?.defaultDept;
  // A later move, or a new connection, may have come first.
  if (move !== moves || !deptJid || deptJid === defaultDept) return;
  const name = depts[deptJid]?.name;
  await updateDept(dispatch, getState, deptJid);
  if (getState().defaultDept !== deptJid) {
    // Without an answer everything is as it was, and somebody may write again.
    if (isWriting()) void dispatch(changeDepartment());
    return;
  }
  // A half-made group or incident has its name and people only on that screen.
  if (!isWriting() && !isAt(getState().route, ROUTES.createGroup)) dispatch(setRoute(ROUTES.groups));
  // The groups that are lost with the old one are told in the same moment.
  flashRefusal(i18n.t('mobile:deptHasBeenChanged', { newDeptName: name ? ` to ${name}` : '' }));
};

/** Stores pushed profiles: those of one kind are one change. */
export const updateProfiles =
  (profiles: Pushes['profile'][]): Thunk =>
  (dispatch, getState) => {
    const { me, defaultDept } = getState();
    const kinds = new Map<SetKind, IncomingSets>();
    for (const { set, type } of profiles) {
      const sets = kinds.get(type) ?? {};
      sets[set.jid] = { ...sets[set.jid], ...set };
      kinds.set(type, sets);
    }
    noteProfiles(profiles.map(({ set }) => set));
    const department = kinds.get('user')?.[me]?.defaultDept;
    for (const [kind, sets] of kinds) dispatch(addSet(sets, kind));
    if (department && department !== defaultDept) void dispatch(changeDepartment());
  };

/** Of each member what was pushed last counts. */
export const receiveAffiliations =
  (pushes: Pushes['affiliation'][]): Thunk =>
  (dispatch) => {
    const sets = new Map<string, Map<string | undefined, IncomingAffiliate>>();
    for (const { setJid, affiliations } of pushes) {
      const members = sets.get(setJid) ?? new Map();
      for (const affiliation of affiliations) members.set(affiliation.jid, affiliation);
      sets.set(setJid, members);
    }
    for (const [setJid, members] of sets) {
      dispatch(updateAffiliations({ setJid, affiliations: [...members.values()] })).catch(CrashReporter.report);
    }
  };

export const receiveInvites =
  (pushes: Pushes['invite'][]): Thunk =>
  (dispatch, getState) => {
    const { invites: known, me } = getState();
    const latest = new Map(pushes.map((invite) => [`${invite.targetId} ${invite.invitee}`, invite]));
    const added: InviteMap = {};
    const retracted: { inviteeId: string; targetId: string }[] = [];
    let isNews = false;
    for (const { invitee, status, targetId, targetName } of latest.values()) {
      // Pushed just before I lost the right, and nobody would tell me how it ends.
      if (invitee !== me && !mayInvite(getState(), targetId)) continue;
      if (status === 'pending' || status === 'declined') {
        (added[targetId] ??= {})[invitee] = { jid: targetId, status, name: targetName };
        const before = known[targetId]?.[invitee];
        const isRenamed = before?.status === status && before.name !== targetName;
        // What I have answered myself is none, on another device either.
        const isNew = !isRenamed && (invitee !== me || status === 'pending');
        isNews ||= isNew;
        if (invitee === me && isNew) dispatch(newGroupNotification(targetId));
      }
      if (status === 'retracted') retracted.push({ inviteeId: invitee, targetId });
      // Whoever has accepted one is in a set that may be new in its turn.
      if (invitee === me && status !== 'pending' && !(targetId in myGroups(getState()))) dispatch(clearNewGroups([targetId]));
    }
    if (Object.keys(added).length > 0) dispatch(InviteActions.add(added));
    if (isNews) dispatch(createNotification(NOTIFICATION_NEW_GROUP));
    if (retracted.length > 0) dispatch(InviteActions.delete(retracted));
  };
