/*
 * Answers from the store what may be done with a team list, and turns wishes into one update
 * request to the server. Questions about people go through getMemberAffiliation, which reads the
 * list already loaded under `teamLists`, so that list has to be fetched first. Changes to people
 * are collected as a TeamListUpdate and end in updateMembers, which stays silent when nothing is
 * left to send. The store is not written here: whoever wants to see the result of a change has to
 * fetch the list again.
 */
import { bareJid } from '../../core/jid';
import { mapValues, pickBy } from '../../core/utils';
import { i18n } from '../../i18n';
import { state } from '../../store/access';
import { TeamListApi, type TeamListUpdate } from './requests';
import type { TeamListAffiliation } from './slice';

/** User → what the person becomes where the list is applied; without an affiliation a plain member. */
type Members = Record<string, { affiliation?: string }>;

const AFFILIATIONS: TeamListAffiliation[] = ['member', 'manager-assistant', 'none'];

/**
 * The inferred return type is `never`, so `?? fail(...)` adds nothing to the type of the
 * expression before it.
 */
const fail = (error: string) => {
  throw new Error(i18n.t(`teamListManager:error:${error}`));
};

export const normalizeMemberId = bareJid;
/**
 * Normalizing comes before the Set, so two resources of one person collapse into a single entry.
 */
export const normalizeMemberIds = (members: string[]) => [...new Set(members.map(normalizeMemberId))];

/**
 * Returns the entry found and not the argument, which narrows a plain string to the type without a
 * cast.
 */
export const validateAffiliation = (affiliation: string) =>
  AFFILIATIONS.find((known) => known === affiliation) ?? fail('invalidAffiliation');

const supportsAffiliations = () => state().capabilities.Groups?.TeamListAffiliations === true;

const canManage = (list: string) => 'objects.change_object' in (state().objects.get(list)?.permissions ?? {});

/**
 * Undefined means not on the list, or the list is not loaded; an entry without an affiliation
 * gives 'member'. addMembersById and canManageMembers rely on that difference.
 */
const getMemberAffiliation = (list: string, member: string) => {
  const entry = state().teamLists[list]?.data?.find(({ jid }) => jid === normalizeMemberId(member));
  return entry && (entry.affiliation ?? 'member');
};

/**
 * With no members `every` is true, so the permission on the list alone decides.
 */
const canManageMembers = (list: string, members: string[]) =>
  canManage(list) && members.every((member) => getMemberAffiliation(list, member) !== undefined);

const canChangeAffiliation = (list: string, member: string, from: TeamListAffiliation[]) => {
  const current = getMemberAffiliation(list, member);
  return canManage(list) && supportsAffiliations() && !!current && from.includes(current);
};
const canChange =
  (...from: TeamListAffiliation[]) =>
  (list: string, member: string) =>
    canChangeAffiliation(list, member, from);

/** Sends one change; tells whether there was anything to send. */
const updateMembers = async (list: string, { affiliations = {}, ...people }: TeamListUpdate) => {
  // Affiliations are dropped without an error where the server does not know them, so
  // addMembersById works there too.
  const hasAffiliations = supportsAffiliations() && Object.keys(affiliations).length > 0;
  if (!people.add?.length && !people.delete?.length && !hasAffiliations) return false;
  await TeamListApi.updateTeamList(list, hasAffiliations ? { ...people, affiliations } : people);
  return true;
};

const setAffiliation = async (list: string, members: string[], wanted: string) => {
  if (!supportsAffiliations()) fail('affiliationsNotSupported');
  const affiliation = validateAffiliation(wanted);
  // Somebody who is not on the list has undefined here, which differs from what is wanted, and is
  // therefore sent as well.
  const changed = normalizeMemberIds(members).filter((member) => getMemberAffiliation(list, member) !== affiliation);
  return updateMembers(list, { affiliations: Object.fromEntries(changed.map((member) => [member, affiliation])) });
};
const change = (affiliation: TeamListAffiliation) => (list: string, member: string) => setAffiliation(list, [member], affiliation);

/** What may be done with a team list, and the way to do it. */
export const TeamListManager = {
  supportsAffiliations,
  canManage,
  getMemberAffiliation,
  canManageMember: (list: string, member: string) => canManageMembers(list, [member]),
  canManageMembers,
  canChangeAffiliation,
  canPromoteToManagerAssistant: canChange('member', 'none'),
  canPromoteToMember: canChange('none'),
  canDemoteToMember: canChange('manager-assistant'),
  canDemoteToNone: canChange('member', 'manager-assistant'),

  updateMembers,
  addMembersById: (list: string, members: string[]) => {
    // People already on the list are left out altogether, so adding a manager-assistant again does
    // not turn them into a member.
    const add = normalizeMemberIds(members).filter((member) => getMemberAffiliation(list, member) === undefined);
    return updateMembers(list, { add, affiliations: Object.fromEntries(add.map((member) => [member, 'member'])) });
  },
  removeMembersById: (list: string, members: string[]) => updateMembers(list, { delete: normalizeMemberIds(members) }),
  setAffiliation,
  promoteToManagerAssistant: change('manager-assistant'),
  demoteToMember: change('member'),
  promoteToMember: change('member'),
  demoteToNone: change('none'),

  /** Sends what has been changed in a copy. `stored` is the list from which the copy was made: what others did since then stays. */
  saveMembers: async (list: string, edited: Members, stored: Members) => {
    // Both sides default to 'member': going from 'none' to no affiliation sends 'member', while
    // going from none given to 'member' sends nothing. A new plain member therefore appears in
    // `add` alone.
    const changed = pickBy(edited, ({ affiliation = 'member' }, jid) => affiliation !== (stored[jid]?.affiliation ?? 'member'));
    return updateMembers(list, {
      add: Object.keys(edited).filter((jid) => !(jid in stored)),
      delete: Object.keys(stored).filter((jid) => !(jid in edited)),
      affiliations: supportsAffiliations() ? mapValues(changed, ({ affiliation = 'member' }) => validateAffiliation(affiliation)) : {},
    });
  },

  // Anything but an explicit `success: true` counts as failure, also an answer without that field.
  merge: async (target: string, source: string) => {
    const { success } = await TeamListApi.mergeTeamList(target, source);
    if (success !== true) fail('failedToApply');
  },
};
