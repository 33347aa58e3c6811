import { flashMessage } from '../../core/flashMessage';
import { i18n } from '../../i18n';
import { CrashReporter } from '../../platform/crash';
import type { Thunk } from '../../store/access';
import { createNotification, NOTIFICATION_NEW_GROUP } from '../alerts/notifications';
import type { Pushes } from '../pushes';
import { setRoute } from '../view/navigation';
import { ROUTES } from '../view/route';
import { noteProfiles } from './itemQuery';
import { InviteActions } from './members';
import { addSet, mayInvite, updateAffiliations } from './membership';
import { updateDept } from './organisation';
import type { IncomingAffiliate, IncomingSets, InviteMap, SetKind } from './types';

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
    noteProfiles(profiles.map(({ set }) => set.jid));
    const department = kinds.get('user')?.[me]?.defaultDept;
    if (department && department !== defaultDept) void dispatch(changeDepartment(department));
    for (const [kind, sets] of kinds) dispatch(addSet(sets, kind));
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
        isNews ||= !isRenamed;
      }
      if (status === 'retracted') retracted.push({ inviteeId: invitee, targetId });
    }
    if (Object.keys(added).length > 0) dispatch(InviteActions.add(added));
    if (isNews) dispatch(createNotification(NOTIFICATION_NEW_GROUP));
    if (retracted.length > 0) dispatch(InviteActions.delete(retracted));
  };
