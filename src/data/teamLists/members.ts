import type { SetRecord } from '../sets/types';
import type { TeamListMember } from './slice';

/** Somebody on a team list as the screens show it. */
export type ListedMember = Pick<SetRecord, 'jid' | 'username' | 'alias' | 'firstName' | 'lastName'> & {
  activeDept?: string;
  allowed: boolean;
  /** Without one, a plain member. "deleted" stands only in a copy that is being edited. */
  affiliation?: string;
};
export type ListedMembers = Record<string, ListedMember>;

const text = (value: unknown) => (typeof value === 'string' ? value : undefined);

const listed = ({ jid, allowed, ...member }: TeamListMember): ListedMember => ({
  jid,
  allowed: allowed !== false,
  username: text(member.username),
  alias: text(member.alias),
  firstName: text(member.first_name),
  lastName: text(member.last_name),
  activeDept: text(member.active_dept),
  affiliation: text(member.affiliation),
});

export const listedMembers = (data: readonly TeamListMember[] = []): ListedMembers =>
  Object.fromEntries(data.map((member) => [member.jid, listed(member)]));

/** Somebody who is to come onto the list. */
export const newMember = ({ jid, username, alias, firstName, lastName }: SetRecord, activeDept?: string): ListedMember => ({
  jid,
  username,
  alias,
  firstName,
  lastName,
  activeDept,
  allowed: true,
  affiliation: 'member',
});
