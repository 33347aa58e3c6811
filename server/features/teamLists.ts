/*
 * Keeps lists of people with a place for each, and can apply such a list to a set. The people live
 * in world.teamLists under the id of a tree object, and listFor checks access to that object
 * before it hands out the live map. Writing to that map is therefore the change itself, which
 * update and merge follow with a call to change. Applying leaves the list as it is and passes the
 * decision about each person to changeRoster.
 */
import { changeRoster } from './rosters';
import { withTwin } from './tasks';
import { isRecord, isTexts, json, refuse, text, type Call, type Feature } from '../routing';
import { affiliationOf, mayDo } from '../roles';
import { recordFor } from '../sets';
import { change, objectFor } from '../tree';
import type { Jid, World } from '../world';

const TEAM_LIST = 'application/x-vnd.ostrevan.tl';
const PLACES = ['member', 'manager-assistant', 'none'];

/**
 * An object without a list gets an empty map that is stored at once, so what callers add to
 * members later needs no storing of its own. merge passes name because its request holds two
 * objects.
 */
const listFor = ({ world, user, fields }: Call, action: string, name = 'team_list_jid') => {
  const object = objectFor(world, user, text(fields, name), action);
  if (object.type !== TEAM_LIST) refuse(`${object.name} is no team list`);
  const members = world.teamLists.get(object.jid) ?? new Map<Jid, string>();
  world.teamLists.set(object.jid, members);
  return { object, members };
};

/** Whether the user may know more of somebody than a name: only of people who can be put into a set. */
const isAllowed = (world: World, user: Jid, person: Jid) => {
  const { draftable, invitable } = recordFor(world, user, world.sets.get(person)!);
  return !!(draftable || invitable);
};

const read = (call: Call) => {
  const { world, user } = call;
  const describe = ([jid, affiliation]: [Jid, string]) => {
    const { username, alias, firstName, lastName, defaultDept } = world.sets.get(jid)!;
    const names = { alias, first_name: firstName ?? '', last_name: lastName ?? '', active_dept: world.sets.get(defaultDept!)?.name };
    // A plain member is what somebody is who has no other part.
    return { jid, username, allowed: isAllowed(world, user, jid), ...names, ...(affiliation !== 'member' && { affiliation }) };
  };
  return { team_list: [...listFor(call, 'view_object').members].map(describe) };
};

type Update = { add?: unknown; delete?: unknown; affiliations?: unknown };

const update = (call: Call) => {
  const { world, user, fields } = call;
  const { object, members } = listFor(call, 'change_object');
  const { add = [], delete: gone = [], affiliations = {} } = json<Update>(text(fields, 'team_list_data'));
  if (!isTexts(add) || !isTexts(gone) || !isRecord(affiliations)) return refuse('This is no change of a team list');
  // People and places are all checked before the first write, so one bad entry leaves the whole
  // list as it was.
  for (const person of add)
    if (world.sets.get(person)?.type !== 'user' || !isAllowed(world, user, person)) refuse(`You may not add ${person}`);
  const places = Object.entries(affiliations).map(([person, place]): [Jid, string] =>
    typeof place === 'string' && PLACES.includes(place) ? [person, place] : refuse('There is no such place in a team list'),
  );
  // The order of the three loops matters. Somebody new starts as 'member' and can get another
  // place in the same request, while somebody both added and deleted ends up off the list and a
  // place sent for them is ignored. Whoever is on the list already keeps their place when added
  // again.
  for (const person of add) if (!members.has(person)) members.set(person, 'member');
  for (const person of gone) members.delete(person);
  // Somebody else may have taken them off the list meanwhile.
  for (const [person, place] of places) if (members.has(person)) members.set(person, place);
  change(world, object, user, {});
};

const apply = (call: Call) => {
  const { world, user, fields } = call;
  const { members } = listFor(call, 'view_object');
  const set = world.sets.get(text(fields, 'group_jid'));
  // Two separate rights are needed: seeing the list was checked in listFor, changing the set is
  // checked here.
  if (!set?.active || !mayDo(world, user, set.jid, 'manage_membership')) return refuse('You may not change the roster of this set');
  // Whoever leads the set stays its leader.
  const leads = (person: Jid) => /^incident-|^manager$/.test(affiliationOf(world, person, set.jid));
  // Turns person → place into one list per place, as changeRoster expects: A 'member' and B 'none'
  // become member [A], manager-assistant [] and none [B], which takes B out of the set. Leaders
  // are skipped, since a new place for the manager without a successor would make changeRoster
  // refuse everything.
  const lists = PLACES.map((place) => ({
    place,
    people: [...members].flatMap(([person, wanted]) => (wanted === place && !leads(person) ? [person] : [])),
  }));
  // PLACES has no 'manager', so these lists never name a successor and the false for transfers
  // does not come into play.
  return { not_permitted_users: changeRoster(world, user, set.jid, lists, false) };
};

/**
 * The target wins where both lists have somebody: A 'manager-assistant' and B 'member' merged into
 * A 'member' gives A and B as 'member'. The source is only read.
 */
const merge = (call: Call) => {
  const { members: source } = listFor(call, 'view_object', 'source_team_list_jid');
  const { object, members } = listFor(call, 'change_object', 'target_team_list_jid');
  for (const [person, place] of source) if (!members.has(person)) members.set(person, place);
  change(call.world, object, call.user, {});
};

/** Lists of people who are put into a group or an incident together. */
export const teamLists: Feature = {
  routes: {
    'POST /api/objects/team_list': read,
    'POST /api/objects/team_list/update': update,
    ...withTwin('POST /api/objects/team_list/apply', apply),
    'POST /api/objects/team_list/merge': merge,
  },
};
