import type { AffiliationEntry } from './requests';
import type { SetRecord } from './types';

export type RosterKind = 'group' | 'incident' | 'teamList';
/** User → what the person is, or is to be, in a set. */
export type Affiliations = Record<string, string>;
type Candidate = Pick<SetRecord, 'jid' | 'invitable' | 'draftable'> & { affiliation?: string };

/** What a screen lets people do with the rows of a roster: gives the next affiliation of a row, or the wanted one where it may have it. */
export type AffiliationRule = (row: Candidate, wanted?: string) => string;

/** What the button for all rows offers, one after the other. */
const BULK: Record<RosterKind, string[]> = {
  group: ['none', 'invited', 'member', 'manager-assistant'],
  incident: ['none', 'invited', 'manager-assistant'],
  teamList: ['none', 'team-list-member'],
};

const after = (list: string[], value: string) => list[(list.indexOf(value) + 1) % list.length];

export const nextForAll = (kind: RosterKind, wanted: string) => after(BULK[kind], wanted);

/** What a person may become who is `stored` in the set so far. Incidents have no plain members: they come by invitation. */
const choicesFor = (kind: RosterKind, stored: string, { invitable, draftable }: Candidate) => {
  if (!invitable && !draftable) return [];
  const mayBeInvited = stored === 'invited' || (invitable && (stored === 'none' || stored === 'declined'));
  return [
    stored.startsWith('group-') ? stored : 'none',
    ...(stored === 'declined' ? ['declined'] : []),
    ...(mayBeInvited ? ['invited'] : []),
    ...(kind === 'group' && draftable ? ['member'] : []),
    ...(draftable ? ['manager-assistant'] : []),
  ];
};

/** The rule for groups and incidents. `roster` is the set's own, without the changes of the screen. Managers change only by a transfer. */
export const rosterRule =
  (kind: RosterKind, roster: Affiliations): AffiliationRule =>
  (row, wanted) => {
    const { affiliation = 'none' } = row;
    if (affiliation === 'manager' || affiliation.startsWith('incident')) return affiliation;
    const choices = choicesFor(kind, roster[row.jid] ?? 'none', row);
    if (choices.length === 0) return affiliation;
    if (wanted === undefined) return after(choices, affiliation);
    return choices.includes(wanted) ? wanted : affiliation;
  };

const SENT = ['manager', 'manager-assistant', 'member', 'invited', 'none'];

/** A whole roster as the server takes it. Whoever stands in none of the lists stays what the person is. */
export const rosterLists = (jid: string, roster: Affiliations): AffiliationEntry[] =>
  SENT.map((affiliation) => ({ jid, members: Object.keys(roster).filter((member) => roster[member] === affiliation), affiliation }));
