/*
 * Fills a world with enough people, groups, files and messages to try it at the size of a region.
 * People come first, since groups draw their members from them, and messages last, since they need
 * groups with members. One seeded generator serves all choices, so adding or moving a draw changes
 * everything after it; only the times of messages follow the clock.
 */
import { dice } from './dice';
import { say } from './features/chat';
import { report } from './presence';
import { addSet, chatTime, kindOf, plant, type Tree, type World } from './world';

const PEOPLE = 2000;
const GROUPS = 300;
const MEMBERS = 25;
const FILES = 20_000;
const MESSAGES = 10_000;
const MINUTE = 60_000;

const FIRST = [
  'Anna',
  'Bas',
  'Chloe',
  'Daan',
  'Emma',
  'Finn',
  'Gita',
  'Hugo',
  'Iris',
  'Jan',
  'Kim',
  'Lars',
  'Mila',
  'Noah',
  'Olga',
  'Pim',
  'Rosa',
  'Sem',
  'Tess',
  'Wout',
];
const LAST = [
  'Adams',
  'Bakker',
  'Costa',
  'Dekker',
  'Evans',
  'Fischer',
  'Groen',
  'Haas',
  'Ivanov',
  'Jansen',
  'Kaya',
  'Lopez',
  'Meyer',
  'Nagy',
  'Otten',
  'Peters',
  'Quist',
  'Rossi',
  'Smit',
  'Visser',
];
const AREAS = ['North', 'East', 'South', 'West', 'Harbour', 'Old Town', 'Airport', 'Canal', 'Station', 'Market'];
const DUTIES = ['Patrol', 'Engine', 'Ladder', 'Medics', 'Rescue', 'Boats', 'Logistics', 'Drones', 'Traffic', 'Reserve'];
const WORDS =
  'hydrant bridge truck hose gate north quay ready meeting report road closed open water crew shift key radio check done soon'.split(' ');
const KINDS = [
  { type: 'application/pdf', ending: 'pdf', uri: 'f/plan.pdf' },
  { type: 'image/png', ending: 'png', uri: 'f/quay.png', thumbnail: 'f/quay.png', width: 640, height: 480 },
];

/** Puts a whole region into Alice's department, the same one at each start, and Alice into all its groups. */
export const enlarge = (world: World) => {
  const alice = `alice@${world.domain}`;
  // Alice and her department must already be in the world, or this fails at once.
  const dept = world.sets.get(alice)!.defaultDept!;
  const random = dice(7);
  const number = (below: number) => Math.floor(random() * below);
  const pick = <T>(list: T[]) => list[number(list.length)];
  const words = (count: number) => Array.from({ length: count }, () => pick(WORDS)).join(' ');

  const people = Array.from({ length: PEOPLE }, (_, index) => {
    const [username, firstName, lastName] = [`p${index + 1}`, pick(FIRST), pick(LAST)];
    const jid = `${username}@${world.domain}`;
    addSet(world, { jid, username, firstName, lastName, alias: `${firstName} ${lastName}`, defaultDept: dept }, jid);
    world.members.get(dept)!.set(jid, 'member');
    // One in five is online with a position, which makes 400 of the 2000.
    if (index % 5 === 0) {
      world.presences.set(`${jid}/hh.${username}`, 'online');
      report(world, `${jid}/hh.${username}`, [{ lat: 52.3 + random() / 5, lon: 4.8 + random() / 4, accuracy: 10 }]);
    }
    return jid;
  });

  const files = (count: number): Tree[] =>
    Array.from({ length: count }, (_, index) => {
      // The ending serves the name alone and is kept out of the tree node.
      const { ending, ...kind } = pick(KINDS);
      return { ...kind, name: `${words(2)} ${index + 1}.${ending}` };
    });

  for (let index = 0; index < GROUPS; index++) {
    // Alice stands first and the manager second. A person picked twice has a single entry in the
    // member map, so a group can be smaller than MEMBERS.
    const team = [alice, ...Array.from({ length: MEMBERS - 1 }, () => pick(people))];
    const name = `${pick(AREAS)} ${pick(DUTIES)} ${index + 1}`;
    const { jid, rootNodeId } = addSet(world, { jid: `r${index + 1}@group.${world.domain}`, name, deptOwner: dept }, team[1]);
    team.forEach((person, place) => world.members.get(jid)!.set(person, place === 1 ? 'manager' : 'member'));

    // The folders are files too, and a twentieth of them.
    const share = Math.floor(((index + 1) * FILES) / GROUPS) - Math.floor((index * FILES) / GROUPS);
    // Of 66 nodes, 4 are folders and 62 files.
    const folders = Math.ceil(share / 20);
    const content = files(share - folders);
    // Files are dealt out in turn: with four folders, the first gets files 0, 4, 8 and so on.
    const trees = Array.from({ length: folders }, (_, folder) => ({
      name: `${words(1)} ${folder + 1}`,
      type: 'folder',
      children: content.filter((_file, place) => place % folders === folder),
    }));
    plant(world, trees, jid, rootNodeId!, team[1]);
  }

  // The prefix picks the groups made above and passes over sample groups such as g1.
  const groups = [...world.sets.keys()].filter((jid) => kindOf(jid) === 'group' && jid.startsWith('r'));
  for (let index = 0; index < MESSAGES; index++) {
    // Going round the groups gives each 33 or 34 of the 10,000 messages.
    const target = groups[index % groups.length];
    const sender = pick([...world.members.get(target)!.keys()]);
    // Messages run from oldest to newest, a minute apart: the first lies 10,000 minutes back,
    // almost seven days, and the last one minute.
    const delay = chatTime(Date.now() - (MESSAGES - index) * MINUTE);
    // The device is named as in the presences above, and a text has 3 to 11 words.
    say(world, `${sender}/hh.${sender.split('@')[0]}`, { target, text: words(3 + number(9)), delay });
  }
};
