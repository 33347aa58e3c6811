/*
 * Turns roster requests into changes of the members and invites of a set. A batch request is read
 * and checked in full by changeRosters, which then calls changeRoster once per set; that function
 * filters by permission, keeps the manager rule and writes. Somebody acting on their own place
 * alone goes through leave, accept or decline. Where a person stands comes from two sources,
 * world.invites and the affiliation, and the invite is looked at first.
 */
import { setFor } from './groups';
import { withTwin } from './tasks';
import { affiliationOf, mayDo } from '../roles';
import { isRecords, isTexts, json, refuse, text, type Call, type Feature } from '../routing';
import { recordFor, setInvite, setMembers } from '../sets';
import type { Jid, World } from '../world';

const PLACES = ['manager', 'manager-assistant', 'member', 'invited', 'none'];

/**
 * An invite other than 'pending' is returned as it stands. 'declined' is not in PLACES, so whoever
 * has declined differs from any place that a batch request can ask for and counts as a change.
 */
const placeOf = (world: World, user: Jid, set: Jid) => {
  const invite = world.invites.get(set)!.get(user);
  return invite === 'pending' ? 'invited' : (invite ?? affiliationOf(world, user, set));
};

/** Whether somebody who looks after the roster may give this place to that person. */
const mayPlace = (world: World, by: Jid, person: Jid, set: Jid, place: string) => {
  // Removing somebody or moving a present member needs no look at their record; what follows
  // concerns people who are new to the set.
  if (place === 'none' || world.members.get(set)!.has(person)) return true;
  const { invitable, draftable } = recordFor(world, by, world.sets.get(person)!);
  return !world.refusesRosters.includes(person) && !!(place === 'invited' ? invitable : draftable);
};

/** Brings a set's roster to what the lists say and gives back whom it had to leave out. Who stands in no list keeps the place held before. */
export const changeRoster = (world: World, user: Jid, set: Jid, lists: { people: Jid[]; place: string }[], transfers: boolean) => {
  const { name, deptOwner = '' } = world.sets.get(set)!;
  const manages = mayDo(world, user, set, 'manage_membership');
  // The one way in for a user without membership rights. A pending or declined invite rules it
  // out, because placeOf then gives something other than 'none'.
  const joins = world.extraRoles[deptOwner]?.[user]?.includes('qm-group-admin') && placeOf(world, user, set) === 'none';
  // Entries that already hold are dropped. If A is a member and B is invited, a list naming both
  // as 'member' leaves only B, so sending back an unchanged roster does nothing.
  const changes = lists.flatMap(({ people, place }) =>
    people.flatMap((person) => (placeOf(world, person, set) === place ? [] : [{ person, place }])),
  );
  // Who leaves sends the whole roster along, perhaps an old one: only the own place counts then.
  const meant = manages ? changes : changes.filter(({ person }) => person === user);
  if (changes.length > 0 && meant.length === 0) refuse(`You may not change the roster of ${name}`);

  // Anybody may take themselves off. Otherwise a user with rights depends on mayPlace for each
  // person, and one who joins by role may take any place but 'manager'.
  const isAllowed = ({ person, place }: (typeof changes)[number]) =>
    (person === user && place === 'none') || (manages ? mayPlace(world, user, person, set, place) : joins && place !== 'manager');
  const allowed = meant.filter(isAllowed);
  // Invitations go through setInvite instead and have no part in the manager rule below. If a
  // person is named twice, the later entry wins.
  const members = new Map(allowed.flatMap(({ person, place }) => (place === 'invited' ? [] : [[person, place]])));
  const manager = [...world.members.get(set)!].find(([, affiliation]) => affiliation === 'manager')?.[0];
  if (manager) {
    const hasSuccessor = [...members.values()].includes('manager');
    if (hasSuccessor && !transfers) refuse(`${name} has a manager already`);
    // With M as manager and only P → 'manager' sent, the map ends as P 'manager' and M
    // 'manager-assistant'. A place that the lists give M is left alone.
    if (hasSuccessor && !members.has(manager)) members.set(manager, 'manager-assistant');
    // An entry for the present manager without a successor means a demotion or a departure, and
    // either would leave the set without a manager.
    if (!hasSuccessor && members.has(manager)) refuse(`${name} needs a manager`);
  }

  // The refusals above come before this first write, so a set whose change they stop keeps both
  // its invites and its members.
  for (const { person, place } of allowed) if (place === 'invited') setInvite(world, set, person, 'pending');
  if (members.size > 0) setMembers(world, set, members);
  // Reports only from meant: entries about others that a user without rights has sent along are
  // dropped without being named.
  return meant.filter((one) => !isAllowed(one)).map(({ person }) => person);
};

/**
 * kind is both the type a set must have and the key that names it in a record; field is the key of
 * its people. A group record reads { group, userlist, affiliation }.
 */
const changeRosters =
  (kind: 'group' | 'incident', field: string) =>
  ({ world, user, fields }: Call) => {
    const lists = json<Record<string, unknown>[]>(text(fields, 'data'), isRecords).map(({ [kind]: set, [field]: people, affiliation }) => {
      if (typeof set !== 'string' || world.sets.get(set)?.type !== kind || !world.sets.get(set)!.active)
        return refuse(`There is no such ${kind}`);
      if (!isTexts(people) || !people.every((person) => world.sets.get(person)?.type === 'user')) return refuse('There is no such user');
      if (typeof affiliation !== 'string' || !PLACES.includes(affiliation)) return refuse('There is no such place in a roster');
      return { set, people, place: affiliation };
    });
    // A missing field counts as consent; only the exact text 'false' forbids a handover.
    const transfers = fields.get('transfer_manager') !== 'false';
    const changeOne = (set: Jid) => {
      const its = lists.filter((list) => list.set === set);
      return changeRoster(world, user, set, its, transfers);
    };
    // Records for one set are judged together. M → 'member' followed by P → 'manager' is one
    // handover, while the first record by itself would be refused.
    return { not_permitted_users: [...new Set(lists.map(({ set }) => set))].flatMap(changeOne) };
  };

const leave = (call: Call) => {
  const { jid, name } = setFor(call, 'jid');
  const place = affiliationOf(call.world, call.user, jid);
  if (place === 'none') refuse(`You are no member of ${name}`);
  if (place === 'manager') refuse(`${name} needs a manager`);
  setMembers(call.world, jid, new Map([[call.user, 'none']]));
};

/**
 * Asks only whether there is an entry, not which state it is in.
 */
const invited = (call: Call) => {
  const { jid } = setFor(call, 'jid');
  if (!call.world.invites.get(jid)!.has(call.user)) refuse('This invitation is no longer open');
  return jid;
};
const accept = (call: Call) => {
  const jid = invited(call);
  call.world.guests.get(jid)!.add(call.user);
  setMembers(call.world, jid, new Map([[call.user, 'member']]));
};
const decline = (call: Call) => setInvite(call.world, invited(call), call.user, 'declined');

/** Who belongs to a group or an incident, and in which place. */
export const rosters: Feature = {
  routes: {
    ...withTwin('POST /api/groups/useraffil/set_multi', changeRosters('group', 'userlist')),
    ...withTwin('POST /api/incidents/set_multi_member_affils', changeRosters('incident', 'members')),
    ...Object.fromEntries(
      ['groups', 'incidents'].flatMap((kind) => [
        [`GET /api/${kind}/leave`, leave],
        [`GET /api/${kind}/invite/accept`, accept],
        [`GET /api/${kind}/invite/decline`, decline],
      ]),
    ),
  },
};
