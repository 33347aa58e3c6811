import { groupCheckout, setGroupMode } from '../../../../src/data/sets/actions';
import { holds, mayDo } from '../../../../src/data/rights/mayDo';
import { updateProfile } from '../../../../src/data/sets/profile';
import { extendInactivity } from '../../../../src/data/sets/lifecycleRequests';
import { GroupApi } from '../../../../src/data/sets/requests';
import { rosterRule, type Affiliations } from '../../../../src/data/sets/rosterRules';
import { myGroups, setByJid } from '../../../../src/data/sets/selectors';
import type { SetRecord } from '../../../../src/data/sets/types';
import { attempt, succeeded } from '../../../../src/data/transfers/failure';
import { deactivate } from '../../../../src/groups/deactivate';
import { changeMyPlace } from '../../../../src/groups/myPlace';
import { sendSms } from '../../../../src/groups/setMenu';
import { createSet, rosterFailure, saveRoster, withoutNews, type Kind } from '../../../../src/rosters/save';
import { dispatch, state } from '../../../../src/store/access';
import { insistently, nameOf, type Hand, type Step } from '../hand';

export const setsWhere = (isMeant: (set: SetRecord) => boolean) => Object.values(myGroups(state())).filter(isMeant);
const may = (action: string) => (set: SetRecord) => mayDo(state(), set, action);

/** Everybody in the set, and those who have been invited, as its screen shows them. */
const rosterOf = (jid: string): Affiliations => {
  const { invites, affiliations } = state();
  // Any status other than pending shows as declined.
  const invited = Object.entries(invites[jid] ?? {}).map(([user, { status }]) => [user, status === 'pending' ? 'invited' : 'declined']);
  // The real affiliations come last and win over an invitation, so somebody who has been invited
  // and is in the set by now shows as what they are there.
  return Object.fromEntries([...invited, ...(affiliations[jid] ?? []).map(({ user, affiliation }) => [user, affiliation])]);
};

/** Taps on a few people, each of whom becomes what follows there. */
const tapped = (kind: Kind, roster: Affiliations, { pick }: Hand): Affiliations => {
  // The rule is made from the roster as it was, so the second person is judged without regard to
  // what the first has just become.
  const rule = rosterRule(kind, roster);
  const colleagues = Object.values(state().users).filter(({ draftable, invitable, jid }) => (draftable || invitable) && jid !== state().me);
  // Both draws can give the same person, who then ends up as one entry, and an empty draw drops
  // out. The result so has two people at most.
  const people = [pick(colleagues), pick(colleagues)].flatMap((person) => person ?? []);
  // Somebody who is not in the roster yet starts from 'none'.
  return Object.fromEntries(people.map((person) => [person.jid, rule({ ...person, affiliation: roster[person.jid] ?? 'none' })]));
};

const save = (kind: Kind, roster: Affiliations, findJid: () => Promise<string>) => {
  // Stands outside the work, because a failure there is turned into a message and does not throw.
  // Only this flag tells whether the roster has been saved.
  let isSaved = false;
  const work = withoutNews(async () => {
    try {
      // Looked up within the work, so that a set which has to be made first is made here, and a
      // failure of that counts as a failure to save.
      const jid = await findJid();
      await saveRoster(kind, jid, roster);
      isSaved = true;
      return { message: 'Saved' };
    } catch (error) {
      return rosterFailure(error);
    }
  });
  void insistently(async (own) => {
    await own(work);
    return isSaved;
  });
};

/** Where the names of new groups stand that a copy of their incident has too, whether this phone knows of them yet or not. */
export const groupsOf = (incident: string) => `groups of ${incident}`;

const create: Step = (hand) => {
  // When there is an incident to put it in, a chance of 0.3 makes a group inside it, 0.7 times 0.3
  // or 0.21 makes a new incident if the right is there, and the other 0.49 makes a loose group.
  const incident =
    hand.random() < 0.3 ? hand.pick(setsWhere((set) => set.type === 'incident' && may('manage_membership')(set))) : undefined;
  const type =
    !incident && hand.random() < 0.3 && holds(state(), state().defaultDept, 'dept', 'agency.create_incident') ? 'incident' : 'group';
  const name = hand.word(false, incident && groupsOf(incident.jid));
  // Made once, before the saving starts, so that each new try uses the same function and not a
  // fresh one.
  const create = dispatch(createSet({ type, parentJid: incident?.jid }));
  // Everybody whose affiliation begins with manager, so assistants too, comes along from the
  // incident.
  const leaders = (state().affiliations[incident?.jid ?? ''] ?? []).filter(({ affiliation }) => affiliation.startsWith('manager'));
  const start = incident
    ? Object.fromEntries(leaders.map(({ user, affiliation }) => [user, `incident-${affiliation}`]))
    : { [state().me]: 'manager' };
  const people = tapped(type, start, hand);
  // The tapped people come last, so a tap on one of the leaders replaces the role from the start.
  save(type, { ...start, ...people }, () => create(name));
  return `creates the ${type} "${name}"${incident ? ` in ${incident.name}` : ''} with ${JSON.stringify(people)}`;
};

const change: Step = (hand) => {
  const set = hand.pick(setsWhere(may('manage_membership')));
  if (!set) return undefined;
  const roster = rosterOf(set.jid);
  const people = tapped(set.type as Kind, roster, hand);
  // The rest of the roster goes along unchanged. The set exists already, so its jid is simply
  // given back.
  save(set.type as Kind, { ...roster, ...people }, async () => set.jid);
  return `changes the roster of ${set.name}: ${JSON.stringify(people)}`;
};

const answer: Step = ({ pick, random }) => {
  const { invites, me } = state();
  // The invitations are kept by set and then by person, so this takes my own from each set, and
  // only while they are unanswered.
  const invite = pick(Object.values(invites).flatMap((people) => (people[me]?.status === 'pending' ? people[me] : [])));
  if (!invite?.jid) return undefined;
  const action = random() < 0.7 ? 'accept' : 'decline';
  // The kind is read from the address, since the set itself may not be known here before one has
  // joined.
  const kind = invite.jid.includes('@incident.') ? 'incident' : 'group';
  void dispatch(attempt(() => GroupApi.updateInviteRequest(kind, invite.jid!, action)));
  return `${action}s the invitation to ${invite.name}`;
};

const leave: Step = ({ pick }) => {
  const { affiliations, me } = state();
  // Full managers stay, as the pattern has to match as a whole and leaves them out. Groups of an
  // incident are skipped, and the roster must have been loaded.
  const set = pick(
    setsWhere(
      ({ jid, myAffiliation, incident }) => !incident && /^(member|manager-assistant)$/.test(myAffiliation ?? '') && !!affiliations[jid],
    ),
  );
  if (!set) return undefined;
  void dispatch(attempt(() => changeMyPlace(set, [{ members: [me], affiliation: 'none' }], true)));
  return `leaves ${set.name}`;
};

const rename: Step = (hand) => {
  const set = hand.pick(setsWhere(may('manage')));
  if (!set) return undefined;
  // The old name is free before the new one is drawn under the key of this set.
  hand.release(set.name ?? '');
  const name = hand.word(false, nameOf(set.jid));
  void insistently(attempt(() => succeeded(dispatch(updateProfile(set.jid, { name })))));
  return `renames ${set.name} to "${name}"`;
};

const toggleMode: Step = ({ pick }) => {
  const set = pick(setsWhere((one) => one.type === 'group' && may('manage')(one)));
  if (!set) return undefined;
  // A group without a mode counts as normal and becomes tactical.
  const mode = set.mode === 'tactical' ? 'normal' : 'tactical';
  void dispatch(setGroupMode(set.jid, mode));
  return `makes ${set.name} ${mode}`;
};

/** Only what this play has made, or soon there would be nothing left to play with. */
const end: Step = ({ pick, random }) => {
  // The name must begin with a w and four digits: w0042 fits, w42 does not. Groups within an
  // incident are spared.
  const set = pick(setsWhere((one) => /^w\d{4}/.test(one.name ?? '') && !one.incident && may('delete')(one)));
  if (!set) return undefined;
  const archive = random() < 0.5;
  void dispatch(deactivate(setByJid(state(), set.jid)!, archive));
  return `${archive ? 'archives' : 'deletes'} ${set.name}`;
};

const extend: Step = ({ pick }) => {
  const { byGroupId } = state().lifecycle.status;
  const set = pick(
    setsWhere((one) => may('manage')(one) && byGroupId[one.jid]?.state === 'inactive' && !!byGroupId[one.jid].extensions_remaining),
  );
  if (!set) return undefined;
  void dispatch(extendInactivity({ id: set.jid, type: set.type }));
  return `lets ${set.name} live longer`;
};

const summon: Step = ({ pick, random }) => {
  // The right follows from the type: for a group it is groups.send_sms, for an incident
  // incidents.send_sms.
  const set = pick(setsWhere(({ jid, type }) => holds(state(), jid, type!, `${type}s.send_sms`)));
  if (!set) return undefined;
  void dispatch(sendSms(set, 'Come to the station', random() < 0.5));
  return `calls ${set.name} together`;
};

const locate: Step = ({ pick }) => {
  const set = pick(setsWhere(() => true));
  if (!set) return undefined;
  void dispatch(groupCheckout(set.jid));
  return `asks where the people of ${set.name} are`;
};

export const rosters: Step[] = [create, change, change, answer, leave, rename, toggleMode, end, extend, summon, locate];
