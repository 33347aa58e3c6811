/*
 * Answers what clients ask about users, groups, departments and incidents. A query goes through
 * its sets one by one and lets TERMS answer each term; a login gets a fixed choice in the same
 * form. On the way both call the add function from records, which gathers the full records in maps
 * next to the answer, so that a set named many times is sent once.
 */
import { historyOf } from './chat';
import { isRecord, json, refuse, text, type Feature } from '../routing';
import { affiliationOf, holds, isCleared, mayDo, roleDefinitions, rolesOf } from '../roles';
import { membersOf, recordFor } from '../sets';
import { nameOf, type Jid, type SetRecord, type World } from '../world';

/** The records that an answer names, in the four maps in which clients look for them. */
const records = (world: World, user: Jid) => {
  const maps: Record<string, Record<Jid, SetRecord>> = { users: {}, groups: {}, depts: {}, incidents: {} };
  const add = (jid: Jid) => {
    const set = world.sets.get(jid);
    // The plural of the type picks the map, so a new type needs a map above. Sites have none and
    // are skipped, as are unknown jids.
    if (set && set.type !== 'site') maps[`${set.type}s`][jid] = recordFor(world, user, set);
  };
  return { maps, add };
};

/**
 * A set without an active field counts as current; only an explicit false drops it.
 */
const isMine = (world: World, user: Jid, set: SetRecord) => affiliationOf(world, user, set.jid) !== 'none' && set.active !== false;
const setsOf = (world: World, kind: string) => [...world.sets.values()].filter((set) => set.type === kind);

const invitesOf = (world: World, set: Jid) =>
  Object.fromEntries([...world.invites.get(set)!].map(([user, status]) => [user, { jid: set, name: nameOf(world, set), status }]));

/** Everything below a folder that the user may know of, once for each place where it lies. */
const list = (world: World, user: Jid, folder: number): object[] =>
  (world.folders.get(folder) ?? []).flatMap((node) => {
    const object = world.placements.get(node)!;
    // An object that the user is not cleared for hides everything below it too, because the
    // descent stops there.
    return isCleared(world, user, object) ? [{ ...object, parentNodeId: folder }, ...list(world, user, node)] : [];
  });

const filesOf = (world: World, user: Jid, set: SetRecord, folder: number) => {
  const place = world.placements.get(folder)?.nodes.find(({ nodeId }) => nodeId === folder);
  // The last step of the path is the root. With rootNodeId 7, a folder whose path ends in 7 lies
  // in the share. A root has no placement of its own and stands for itself. Folders of another set
  // match neither root and get an error as their answer, which leaves the other terms intact.
  const root = place?.tree_path.at(-1) ?? folder;
  const container = root === set.rootNodeId ? 'share' : root === set.archiveNodeId ? 'archive' : undefined;
  if (!container) return { error: 'There is no such folder' };
  return holds(world, user, set.jid, container, 'objects.view_container')
    ? list(world, user, folder)
    : { error: 'You may not see these files' };
};

/** What a query may ask about a set: the first expression that fits the term gives the answer. */
type Answer = (world: World, user: Jid, set: SetRecord, add: (jid: Jid) => void, ...found: string[]) => unknown;
/**
 * Groups caught by an expression reach the answer as strings after add: "chat(number=10,seq=55)"
 * gives "10" and "55", and without seq the last is undefined. Keep the expressions free of the g
 * flag: each is run twice on a name, and the second run would start where the first ended.
 */
const TERMS: [RegExp, Answer][] = [
  [
    /^affiliates(\(direct-chat-allowed\))?$/,
    (world, user, set, add, chatOnly) => {
      const isMember = affiliationOf(world, user, set.jid) !== 'none';
      const own = world.sets.get(user)!.defaultDept!;
      // Outsiders who look for people to chat with need the right to do so from their own
      // department, not from the set they ask about.
      if (chatOnly && !isMember && !holds(world, user, own, 'linked_member', 'auth.chat_user')) return [];
      // The members of a department are open to outsiders; those of a group or incident are not.
      if (!isMember && set.type !== 'dept') return [];
      // Nobody chats with himself, so the asking user is left out of that list only.
      const members = membersOf(world, set.jid).filter((member) => !chatOnly || member !== user);
      members.forEach(add);
      return members.map((member) => ({
        user: member,
        type: 'user',
        affiliation: affiliationOf(world, member, set.jid),
        invited: world.guests.get(set.jid)!.has(member),
      }));
    },
  ],
  [/^invites$/, (world, user, set) => (mayDo(world, user, set.jid, 'manage_membership') ? invitesOf(world, set.jid) : {})],
  [
    /^chat\(number=(\d+)(?:,seq=(\d+))?\)$/,
    (world, user, set, _add, number, before) => historyOf(world, user, set.jid, Number(number), before),
  ],
  [/^files\(nodeId=(\d+),recursive\)$/, (world, user, set, _add, folder) => filesOf(world, user, set, Number(folder))],
  [/^containerTimestamp$/, (world, _user, set) => world.changes.get(set.jid)!.file],
  // These terms get no field in the answer: they only add records to it.
  [
    /^(group|incident)s$/,
    (world, _user, set, add, kind) => setsOf(world, kind).forEach(({ jid, deptOwner }) => deptOwner === set.jid && add(jid)),
  ],
  [/^reason\(user=(.*)\)$/, (_world, _user, set, add) => add(set.jid)],
];

const query = (world: World, user: Jid, wanted: Record<string, unknown>) => {
  const { maps, add } = records(world, user);
  const entries = Object.entries(wanted).flatMap(([key, terms]) => {
    // The answer keeps the key "me" as it was asked, while its jid field holds the real one.
    const set = world.sets.get(key === 'me' ? user : key);
    // A set that is gone must not spoil the answer about the others.
    if (!set) return [];
    const entry: Record<string, unknown> = { jid: set.jid };
    const names = isRecord(terms) ? Object.keys(terms) : [];
    // A set without terms is a request for the record itself; with terms, the record comes only if
    // one of them adds it.
    if (names.length === 0) add(set.jid);
    for (const name of names) {
      // Unlike a missing set, an unknown term refuses the whole request.
      const [term, answer] = TERMS.find(([expression]) => expression.test(name)) ?? refuse(`Unknown term "${name}"`);
      entry[name] = answer(world, user, set, add, ...term.exec(name)!.slice(1));
    }
    return [[key, entry]];
  });
  return { query: Object.fromEntries(entries), ...maps };
};

/** Everything that a client shows first. */
const logInItems = (world: World, user: Jid) => {
  const { maps, add } = records(world, user);
  const container = (jid: Jid) => {
    const { file, chat } = world.changes.get(jid)!;
    // The key is spelled like the term of a query, so a client can read both answers alike. Its
    // number must match the 10 given to historyOf.
    return { jid, containerTimestamp: file, notificationTimestamps: { file, chat }, 'chat(number=10)': historyOf(world, user, jid, 10) };
  };
  // Does two things for a kind: adds the records to the maps and returns the containers with their
  // timestamps and latest messages.
  const mine = (kind: string) => {
    const sets = setsOf(world, kind).filter((set) => isMine(world, user, set));
    sets.forEach(({ jid }) => add(jid));
    return sets.map(({ jid }) => container(jid));
  };
  const defaultDept = world.sets.get(user)!.defaultDept!;
  const site = setsOf(world, 'site').find((set) => isMine(world, user, set));
  add(user);
  // Linked departments get a record but no container, unless the user belongs to them as well.
  Object.keys(world.sets.get(defaultDept)!.linkedDepts ?? {}).forEach(add);
  // The invites here are keyed by set, for one user; those of invitesOf are keyed by user, for one
  // set.
  const me = {
    ...container(user),
    defaultDept: { jid: defaultDept, ...world.departmentData[defaultDept] },
    'groups(mine)': mine('group'),
    'incidents(mine)': mine('incident'),
    depts: mine('dept'),
    invites: Object.fromEntries(
      [...world.invites].flatMap(([set, invites]) =>
        invites.has(user) ? [[set, { status: invites.get(user), name: nameOf(world, set) }]] : [],
      ),
    ),
    roles: { roles: rolesOf(world, user), definitions: roleDefinitions },
  };
  // Without a site of the user's own, the field is left out altogether.
  return { query: { me, ...(site && { site: { jid: site.jid, archiveNodeId: site.archiveNodeId } }) }, ...maps };
};

/**
 * A login needs no q, which is read only for other requests.
 */
export const items: Feature = {
  routes: {
    'POST /api/requestItems': ({ world, user, fields }) =>
      fields.get('login') === 'true' ? logInItems(world, user) : query(world, user, json(text(fields, 'q'))),
  },
};
