import { createHash } from 'node:crypto';
import { item, publish, sessionsOf } from './push';
import { affiliationOf, mayDo } from './roles';
import { lendResources } from './sharing';
import { addSet, kindOf, nameOf, now, type Jid, type Kind, type SetRecord, type World } from './world';
import { element } from './xml';

export const membersOf = (world: World, set: Jid) => [...(world.members.get(set)?.keys() ?? [])];
export const groupsOf = (world: World, incident: Jid) => [...world.sets.values()].filter((set) => set.incident === incident && set.active);

/** The people who see a set: its members; of a user, everybody who shares a set with that user. */
const audienceOf = (world: World, jid: Jid) => {
  if (kindOf(jid) !== 'user') return membersOf(world, jid);
  return [jid, ...[...world.members.values()].filter((members) => members.has(jid)).flatMap((members) => [...members.keys()])];
};

/** As one user sees it: the affiliation differs from member to member. */
export const recordFor = (world: World, user: Jid, set: SetRecord): SetRecord => {
  if (set.type === 'site') return set;
  if (set.type !== 'user') return { ...set, myAffiliation: affiliationOf(world, user, set.jid) };
  const isColleague = set.defaultDept === world.sets.get(user)!.defaultDept;
  const may = (right: string) => isColleague || !!world.directory[set.defaultDept!]?.rights.includes(right);
  return { ...set, invitable: may('member_inviting'), draftable: may('member_drafting') };
};

/** Pushes a set as it stands, without anybody's affiliation: a client passes over a membership that its record already names. */
const pushProfile = (world: World, jid: Jid, to = audienceOf(world, jid)) => {
  const set = world.sets.get(jid)!;
  publish(
    sessionsOf(world, to),
    `${set.type}:${jid}:profile`,
    item('profile', element('json', { class: `qm:${set.type}-profile` }, JSON.stringify(set))),
  );
};

const profileHash = (world: World, user: Jid) =>
  createHash('md5')
    .update(JSON.stringify(world.sets.get(user)))
    .digest('hex');

const pushInvite = (world: World, set: Jid, user: Jid, status: string, to: Iterable<Jid>) => {
  const target = element('invited-to', {}, element('jid-bare', {}, set), element('name', {}, nameOf(world, set)));
  publish(
    sessionsOf(world, to),
    `user:${user}:invites`,
    item(`invite:${user}`, element('user', {}, element('status', {}, status), target)),
  );
};

export const changeProfile = (world: World, jid: Jid, fields: Partial<SetRecord>) => {
  Object.assign(world.sets.get(jid)!, fields);
  pushProfile(world, jid);
  // Who is only invited sees no profile: the invitation carries the name.
  if (fields.name) for (const [user, status] of world.invites.get(jid)!) pushInvite(world, jid, user, status, [user]);
};

/** "pending", "declined", or "retracted", which also follows an acceptance. Those who look after the roster hear of it too. */
export const setInvite = (world: World, set: Jid, user: Jid, status: 'pending' | 'declined' | 'retracted') => {
  const invites = world.invites.get(set)!;
  if (status !== 'retracted') invites.set(user, status);
  else if (!invites.delete(user)) return;
  pushInvite(world, set, user, status, [user, ...membersOf(world, set).filter((member) => mayDo(world, member, set, 'manage_membership'))]);
};

/** Gives members their new affiliation, "none" to take them out, and tells everybody concerned. */
export const setMembers = (world: World, set: Jid, changes: Map<Jid, string>) => {
  const members = world.members.get(set)!;
  const before = [...members.keys()];
  const joined = [...changes].flatMap(([user, affiliation]) => (affiliation !== 'none' && !members.has(user) ? [user] : []));
  for (const [user, affiliation] of changes) {
    if (affiliation !== 'none') members.set(user, affiliation);
    else if (members.delete(user)) world.guests.get(set)!.delete(user);
    setInvite(world, set, user, 'retracted');
  }
  // Who joins has to know the set before its members.
  pushProfile(world, set, joined);
  const items = [...changes].map(([user, affiliation]) =>
    item(
      `xmpp:${user}`,
      element(
        'affil',
        {},
        element('name', {}, nameOf(world, user)),
        element('affiliation', {}, affiliation),
        element('profile', {}, profileHash(world, user)),
      ),
    ),
  );
  publish(sessionsOf(world, [...before, ...joined]), `${kindOf(set)}:${set}:users`, ...items);
  if (kindOf(set) === 'incident') for (const group of groupsOf(world, set)) inherit(world, set, group.jid);
};

/** Whoever leads an incident leads its groups, unless a group gives them a place of their own. */
const inherit = (world: World, incident: Jid, group: Jid) => {
  const changes = new Map<Jid, string>();
  for (const [user, affiliation] of world.members.get(group)!) if (affiliation.startsWith('incident-')) changes.set(user, 'none');
  for (const [user, affiliation] of world.members.get(incident)!)
    if (affiliation.startsWith('manager') && (changes.has(user) || !world.members.get(group)!.has(user)))
      changes.set(user, `incident-${affiliation}`);
  for (const [user, affiliation] of changes) if (affiliationOf(world, user, group) === affiliation) changes.delete(user);
  if (changes.size > 0) setMembers(world, group, changes);
};

/** The creator leads the new set; in a group of an incident those who lead the incident do. */
export const createSet = (
  world: World,
  kind: Extract<Kind, 'group' | 'incident'>,
  fields: { name: string; deptOwner?: Jid; incident?: Jid; is_imt?: unknown },
  creator: Jid,
) => {
  const set = addSet(world, { jid: `${kind[0]}${world.nextId()}@${kind}.${world.domain}`, ...fields }, creator);
  if (fields.incident) {
    inherit(world, fields.incident, set.jid);
    lendResources(world, set);
  } else setMembers(world, set.jid, new Map([[creator, 'manager']]));
  return set;
};

export const recordLifecycle = (world: World, set: Jid, user: Jid, event_type: string, metadata: object | null = null) =>
  world.events.get(set)!.unshift({ event_type, actor_username: user.split('@')[0], occurred_at: now(), metadata });

/** Whatever happens in a set that was to be deleted for want of use keeps it. */
export const wake = (world: World, set: Jid, user: Jid, source: string) => {
  const { lifecycleStatus } = world.sets.get(set)!;
  if (lifecycleStatus?.state !== 'inactive') return;
  recordLifecycle(world, set, user, 'reactivated', { source });
  changeProfile(world, set, {
    lifecycleStatus: { ...lifecycleStatus, state: 'active', last_activity_at: now(), days_remaining_to_delete: null },
  });
};

/** Ends a set for everybody; an incident takes its groups along. */
export const deactivate = (world: World, jid: Jid) => {
  if (kindOf(jid) === 'incident') for (const group of groupsOf(world, jid)) deactivate(world, group.jid);
  changeProfile(world, jid, { active: false });
  for (const user of [...world.invites.get(jid)!.keys()]) setInvite(world, jid, user, 'retracted');
  setMembers(world, jid, new Map(membersOf(world, jid).map((user) => [user, 'none'])));
};
