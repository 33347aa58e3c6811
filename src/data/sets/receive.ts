import { flashMessage } from '../../core/flashMessage';
import { i18n } from '../../i18n';
import { CrashReporter } from '../../platform/crash';
import type { Thunk } from '../../store/access';
import { createNotification, NOTIFICATION_NEW_GROUP } from '../alerts/notifications';
import type { Pushes } from '../pushes';
import { setRoute } from '../view/navigation';
import { ROUTES } from '../view/route';
import { InviteActions } from './members';
import { addSet, updateAffiliations } from './membership';
import { updateDept } from './organisation';
import type { IncomingAffiliate, IncomingSets, InviteMap } from './types';

/** The server has moved me to another department. */
const changeDepartment =
  (deptJid: string): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const name = getState().depts[deptJid]?.name;
    await updateDept(dispatch, getState, deptJid);
    // Without an answer everything is as it was.
    if (getState().defaultDept !== deptJid) return;
    dispatch(setRoute(ROUTES.groups));
    flashMessage(i18n.t('mobile:deptHasBeenChanged', { newDeptName: name ? ` to ${name}` : '' }));
  };

/** Stores pushed profiles, those of people together. */
export const updateProfiles =
  (profiles: Pushes['profile'][]): Thunk =>
  (dispatch, getState) => {
    const users: IncomingSets = {};
    for (const { set, type } of profiles) {
      const { me, defaultDept } = getState();
      if (set.jid === me && set.defaultDept && set.defaultDept !== defaultDept) void dispatch(changeDepartment(set.defaultDept));
      if (type === 'user') users[set.jid] = { ...users[set.jid], ...set };
      else dispatch(addSet({ [set.jid]: set }, type));
    }
    if (Object.keys(users).length > 0) dispatch(addSet(users, 'user'));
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
  (dispatch) => {
    const latest = new Map(pushes.map((invite) => [`${invite.targetId} ${invite.invitee}`, invite]));
    const added: InviteMap = {};
    const retracted: { inviteeId: string; targetId: string }[] = [];
    for (const { invitee, status, targetId, targetName } of latest.values()) {
      if (status === 'pending' || status === 'declined') (added[targetId] ??= {})[invitee] = { jid: targetId, status, name: targetName };
      if (status === 'retracted') retracted.push({ inviteeId: invitee, targetId });
    }
    if (Object.keys(added).length > 0) {
      dispatch(InviteActions.add(added));
      dispatch(createNotification(NOTIFICATION_NEW_GROUP));
    }
    if (retracted.length > 0) dispatch(InviteActions.delete(retracted));
  };
