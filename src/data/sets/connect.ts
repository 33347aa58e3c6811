import { mapValues, pickBy, wait as pause } from '../../core/utils';
import { CrashReporter } from '../../platform/crash';
import { dispatch, state } from '../../store/access';
import type { Step } from '../connection';
import { setAlias } from '../positions/slices';
import { LARGE_QUERY_TIMEOUT, type ItemQuery, type LoginItemsReply } from './itemQuery';
import { InviteActions } from './members';
import { updateAffiliations, withMyGroups } from './membership';
import { storeOrganisation } from './organisation';
import { updateDepts, updateSites } from './records';
import { requestMembers, storeMembers } from './rosters';
import { myGroups } from './selectors';
import type { InviteMap } from './types';
import { setDefaultSite, setGroupFilters } from './workspace';

/** Invitations are pushed only while I am online: of those stored before, the ones not named any more have been withdrawn. */
const storeInvites = (given: InviteMap, stored: InviteMap, isComplete: (target: string, invitee: string) => boolean) => {
  // isComplete says whether the answer would have named an invitation that still stands; only then
  // does its absence count. With g1 → {a, b} stored and g1 → {a} given, b is withdrawn if the
  // answer is complete for it, and kept otherwise.
  const withdrawn = Object.entries(stored).flatMap(([targetId, invites]) =>
    Object.keys(invites)
      .filter((inviteeId) => isComplete(targetId, inviteeId) && !given[targetId]?.[inviteeId])
      .map((inviteeId) => ({ targetId, inviteeId })),
  );
  const named = pickBy(given, (invites) => Object.keys(invites).length > 0);
  if (withdrawn.length > 0) dispatch(InviteActions.delete(withdrawn));
  if (Object.keys(named).length > 0) dispatch(InviteActions.add(named));
};

export const storeMySets: Step = ({ reply, integrations: external_integrations }) => {
  const { users, depts, query } = reply;
  const { me, site } = query;
  const dept = me.defaultDept.jid;
  if (site?.jid) {
    dispatch(setDefaultSite(site.jid));
    // The site's own fields are spread last, so type and name are mere defaults.
    dispatch(updateSites({ [site.jid]: { type: 'site', name: 'common:labels:siteResources', ...site } }));
  }
  // The integrations reach this step beside the reply, so they are laid into my department's
  // record before it is stored.
  dispatch(storeOrganisation({ ...reply, depts: { ...depts, [dept]: { ...depts[dept], external_integrations } } }));
  dispatch(setAlias(users[me.jid]?.alias ?? ''));
};

export const storeMyInvites: Step = ({ reply: { query }, invitesBefore }) => {
  const { me } = state();
  // A missing field says nothing about invitations, unlike an empty one, which withdraws all of
  // mine.
  if (!query.me.invites) return;
  const mine = mapValues(query.me.invites, (invite, jid) => ({ [me]: { ...invite, jid } }));
  // The answer speaks of me alone, so stored invitations of other people must not count as
  // withdrawn.
  storeInvites(mine, invitesBefore, (_, invitee) => invitee === me);
};

/** Sets that are missing have let me go while I was away. */
export const leaveSets: Step = ({ containers }) => {
  const { me, groups, incidents } = state();
  const seen = new Set(containers.map(({ jid }) => jid));
  for (const setJid of Object.keys({ ...groups, ...incidents })) {
    if (seen.has(setJid)) continue;
    // Not awaited: a departure that fails is reported, and the other sets are still left.
    dispatch(updateAffiliations({ setJid, affiliations: [{ affiliation: 'none', jid: me }] })).catch(CrashReporter.report);
  }
};

/** A set without a filter is shown with its groups, and a group is added to an incident that has none either. */
export const completeFilters: Step = () => {
  const { me, groupFilters: kept } = state();
  const without = Object.values(myGroups(state())).filter(({ jid }) => !kept[jid]);
  if (kept[me] && without.length === 0) return;
  // A copy, since the filters in the store must not be changed in place.
  const filters = { ...kept };
  for (const { jid, incident } of without) {
    const shown = withMyGroups(state(), jid);
    // An earlier group in this loop may already have made a filter for this set, as its incident;
    // that one stays.
    filters[jid] ??= shown;
    // Say incident i has no filter and g1 and g2 both name it: g1 makes it [i, ...shown], then g2
    // makes it [g2, i, ...shown].
    if (incident) filters[incident] = filters[incident] ? [jid, ...filters[incident]] : [incident, ...shown];
  }
  filters[me] ??= [me];
  dispatch(setGroupFilters(filters));
};

/** The members and invitations of my sets, and the roster of my department. */
const membersQuery = ({ groups, incidents }: LoginItemsReply, dept: string): ItemQuery => {
  const withInvites = state().capabilities.Groups?.Invites === true;
  const terms: ItemQuery[string] = withInvites ? { affiliates: 1, invites: 1 } : { affiliates: 1 };
  return { ...mapValues({ ...groups, ...incidents }, () => terms), [dept]: { affiliates: 1 } };
};

export const loadMembers: Step = async ({ reply, wait }) => {
  const { defaultDept, invites: stored } = state();
  // The stored invitations were read before this request: one that is pushed while it runs is not
  // among them and so cannot be taken for withdrawn.
  const members = await wait(requestMembers(membersQuery(reply, defaultDept), LARGE_QUERY_TIMEOUT));
  // To have read them is work enough for one go.
  await wait(pause(0));
  dispatch(storeMembers(members));
  const answered = pickBy(
    mapValues(members.query ?? {}, ({ invites }) => invites),
    (invites) => !!invites,
  ) as InviteMap;
  // A set answered with an empty record stays in answered and loses its stored invitations; one
  // answered without the field was filtered out above and keeps them.
  storeInvites(answered, stored, (target) => target in answered);
  dispatch(updateDepts(pickBy(members.depts, (_, jid) => jid !== defaultDept)));
};
