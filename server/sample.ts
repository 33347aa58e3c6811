/*
 * Builds a world full of sample content from the JSON files of one folder. The files are merged
 * into one record, then accounts and sets with their folders are made, and after them shared
 * objects, team lists, messages and positions, which look up the sets, members and folders made
 * before. Much of this goes through the functions that features use, such as say, lend and report.
 * Times are counted back from the moment of loading.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { mergeWith } from 'lodash';
import { say } from './features/chat';
import { report } from './presence';
import { lend, lendResources } from './sharing';
import { specialFolder } from './tree';
import {
  addSet,
  chatTime,
  createObject,
  createWorld,
  place,
  plant,
  type Facts,
  type Jid,
  type LifecycleEvent,
  type SetRecord,
  type Tree,
  type World,
} from './world';

interface Sample extends Facts {
  password: string;
  accounts: Record<string, object>;
  sets: Record<
    Jid,
    Omit<SetRecord, 'jid'> & {
      members?: Record<string, string>;
      invites?: Record<string, string>;
      guests?: string[];
      events?: LifecycleEvent[];
    }
  >;
  /**
   * Keys are full device addresses and are used as they stand, while members, accounts and senders
   * are bare names that get the domain added.
   */
  devices: Record<Jid, Record<string, unknown>>;
  /** What every department's map can show. */
  mapLayers: object[];
  /** Lies in every set. */
  tree: Tree[];
  /** What every incident has for its groups. */
  resources: Tree[];
  recycled: Tree[];
  archive: Tree[];
  shared: (Tree & { from: Jid; to: Jid; role: string })[];
  /** Where they lie, and who is on them. */
  teamLists: { set: Jid; name: string; members: Record<string, string> }[];
  drawings: Record<string, string>;
  /** Those that an incident has for its groups; the groups have the others. */
  commonDrawings: string[];
  /** Sender, text and the name of an attached file, for every group and incident. */
  chat: [string, string, string?][];
  announcements: [string, string][];
  private: [string, string, string][];
}

const MINUTE = 60_000;
const UNITS = { m: MINUTE, h: 60 * MINUTE, d: 24 * 60 * MINUTE };

const FOLDER = join(__dirname, 'sample');
/** These stand first, so that a feature can add to people and sets without changing their order. */
const BASE = ['people.json', 'sets.json'];

/** "now-7d" in a file becomes that time, "{address}" the server's. */
const read = (file: string, address: string): Partial<Sample> =>
  JSON.parse(readFileSync(join(FOLDER, file), 'utf8').replaceAll('{address}', address), (_key, value) => {
    // "now-7d" gives 7 and "d", so 7 × 86,400,000 ms are taken from the present time. A value of
    // another form gives no unit and stays as it is.
    const [, amount, unit] = /^now-(\d+)([mhd])$/.exec(value) ?? [];
    return unit ? new Date(Date.now() - Number(amount) * UNITS[unit as keyof typeof UNITS]).toISOString() : value;
  });

/** Each feature keeps its share in a file of its own; records of one key become one record, and lists follow one another. */
const readAll = (address: string): Sample => {
  // A Set keeps the place of the first mention, so the base files stay in front when the folder
  // lists them again. Every entry of the folder is parsed, so only JSON files may lie there.
  const files = new Set([...BASE, ...readdirSync(FOLDER)]);
  const shares = [...files].map((file) => read(file, address));
  // By itself lodash would merge lists by index, and [1, 2] with [3] would become [3, 2]; this
  // makes it [1, 2, 3]. Returning undefined leaves everything else to the usual deep merge.
  return mergeWith({}, ...shares, (one: unknown, other: unknown) => (Array.isArray(one) ? one.concat(other) : undefined));
};

export const createSampleWorld = (address: string): World => {
  const {
    password,
    accounts,
    sets,
    devices,
    mapLayers,
    tree,
    resources,
    recycled,
    archive,
    shared,
    teamLists,
    drawings,
    commonDrawings,
    chat,
    announcements,
    ...rest
  } = readAll(address);
  // `private` cannot name a variable in a module, hence the new name. What is left over goes to
  // the world as its facts.
  const { private: letters, ...facts } = rest;
  const world = createWorld(address, facts);
  const jidOf = (name: string) => `${name}@${world.domain}`;

  // The account's fields come last, so one can bring a password or settings of its own.
  for (const [name, account] of Object.entries(accounts)) world.accounts.set(name, { password, settings: new Map(), ...account });

  // Members, invites, guests and events are split off because the world keeps them in maps by set,
  // not in the record. The set has to be added before its maps are filled.
  for (const [jid, { members = {}, invites = {}, guests = [], events = [], ...record }] of Object.entries(sets)) {
    const set = addSet(world, defaults({ jid, ...record } as SetRecord), jidOf('bob'));
    if (set.type === 'dept') set.mapLayers = mapLayers;
    for (const [name, affiliation] of Object.entries(members)) world.members.get(set.jid)!.set(jidOf(name), affiliation);
    for (const [name, status] of Object.entries(invites)) world.invites.get(set.jid)!.set(jidOf(name), status);
    world.guests.set(set.jid, new Set(guests.map(jidOf)));
    world.events.set(set.jid, events);

    const creator = `${jidOf('bob')}/hh.bob`;
    if (set.rootNodeId) {
      plant(world, tree, set.jid, set.rootNodeId, creator);
      plant(world, recycled, set.jid, specialFolder(world, set.rootNodeId, 'is_recycle_bin'), creator);
    }
    if (set.archiveNodeId) plant(world, archive, set.jid, set.archiveNodeId, creator);
    if (set.type === 'incident')
      plant(world, resources, set.jid, specialFolder(world, set.rootNodeId!, 'is_incident_shared_files'), creator);
    if (set.incident) lendResources(world, set);
    if (set.map) {
      const time = new Date().toISOString();
      const drawn = { publisher: jidOf('bob'), creator: jidOf('bob'), timestamp: time, created_timestamp: time };
      // The map of an incident's group shows the drawings of both, by their ids: none may come twice.
      const isIncident = set.type === 'incident';
      // With drawings a, b and c, of which b is common, an incident gets b, its group a and c, and
      // a set with no incident all three.
      const own = Object.entries(drawings).filter(([id]) => (!isIncident && !set.incident) || commonDrawings.includes(id) === isIncident);
      world.drawings.set(set.map, new Map(own.map(([id, feature]) => [`${jid.split('@')[0]}-${id}`, { feature, ...drawn }])));
    }
  }

  for (const { from, to, role, ...fields } of shared) {
    const object = createObject(world, fields, `${jidOf('bob')}/hh.bob`);
    place(world, object, from, world.sets.get(from)!.rootNodeId!);
    lend(world, object, world.sets.get(to)!, role);
  }

  for (const { set, name, members } of teamLists) {
    const { rootNodeId, archiveNodeId } = world.sets.get(set)!;
    const object = createObject(world, { name, type: 'application/x-vnd.ostrevan.tl' }, `${jidOf('bob')}/hh.bob`);
    // A set without a root folder gets the list in its archive.
    place(world, object, set, rootNodeId ?? archiveNodeId!);
    world.teamLists.set(object.jid, new Map(Object.entries(members).map(([user, affiliation]) => [jidOf(user), affiliation])));
  }

  const write = (target: Jid, lines: [string, string, string?][]) => {
    const members = world.members.get(target)!;
    for (const [index, [name, line, fileName]] of lines.entries()) {
      // A sender who is not in the set is replaced by its first member, so a set that gets lines
      // needs at least one.
      const sender = members.has(jidOf(name)) ? jidOf(name) : [...members.keys()][0];
      // The file is searched by name directly in the root folder, not deeper; when none is found
      // the message goes out without an attachment.
      const file =
        fileName &&
        world.folders
          .get(world.sets.get(target)!.rootNodeId!)
          ?.map((node) => world.placements.get(node)!)
          .find((one) => one.name === fileName);
      // Lines lie ten minutes apart: of three, the first is 30 minutes old and the last 10. They
      // have to be said in order, because "{previous}" takes the id of the latest message so far.
      say(world, `${sender}/hh.${sender.split('@')[0]}`, {
        target,
        text: line.replace('{previous}', world.messages.get(target)?.at(-1)?.id ?? ''),
        delay: chatTime(Date.now() - (lines.length - index) * 10 * MINUTE),
        attachment: file ? file.jid : null,
      });
    }
  };
  for (const set of world.sets.values()) {
    if (set.type === 'group' || set.type === 'incident') write(set.jid, chat);
    if (set.type === 'dept' && world.members.get(set.jid)!.has(jidOf('alice'))) write(set.jid, announcements);
  }
  for (const [from, to, line] of letters)
    say(world, `${jidOf(from)}/hh.${from}`, { target: jidOf(to), text: line, delay: chatTime(Date.now() - 60 * MINUTE) });

  for (const [device, position] of Object.entries(devices)) {
    // Set directly, so no presence news goes out, unlike with setPresence.
    world.presences.set(device, 'online');
    // report checks the place and throws on one that cannot exist, which would stop the building
    // of the world. A device can state its own accuracy in place of 5.
    if (position.lat) report(world, device, [{ accuracy: 5, ...position }]);
  }
  return world;
};

/** What the files need not repeat for each set. */
const defaults = (record: SetRecord): SetRecord => {
  const [id, domain] = record.jid.split('@');
  // A domain without a dot marks a person. Departments and sites pass unchanged, and the rest,
  // such as groups and incidents, get an owner and a creation time; values from the files win over
  // these.
  if (!domain.includes('.'))
    return { username: id, defaultDept: 'd1@agency.localhost', clearance_level: 1, notes: '', invitable: true, draftable: true, ...record };
  return domain.startsWith('agency') || domain.startsWith('site')
    ? record
    : { deptOwner: 'd1@agency.localhost', created: CREATED, ...record };
};
const CREATED = '2025-01-01T08:00:00.000Z';
