import { items } from '../../server/features/items';
import type { Call } from '../../server/routing';
import { createSampleWorld } from '../../server/sample';
import { addSet, chatTime, plant, type Message, type Tree, type World } from '../../server/world';

const SIZE = { users: 2000, groups: 300, filesPerGroup: 66, messagesPerGroup: 33 };
const ME = 'alice@localhost';

const numbered = (count: number) => Array.from({ length: count }, (_, index) => index);

const files = (group: number): Tree[] =>
  numbered(6).map((folder) => ({
    name: `Folder ${folder}`,
    type: 'folder',
    children: numbered(SIZE.filesPerGroup / 6).map((file) => {
      const name = `Report ${group}-${folder}-${file}.pdf`;
      return { name, type: 'application/pdf', uri: `f/${group}/${name}`, latitude: 52.3 + file / 1000, longitude: 4.9, mappable: true };
    }),
  }));

const message = (world: World, to: string, toAlias: string, from: string, index: number): Message => ({
  id: String(world.nextId()),
  type: 'group',
  to,
  toAlias,
  from: `${from}/hh.1`,
  fromAlias: from,
  body: `Message ${index}: two engines on their way to the quay, hydrants are marked on the map.`,
  delay: chatTime(Date.now() - index * 60_000),
  attachment: null,
  attachmentInfo: null,
});

const enlarge = (world: World) => {
  const users = numbered(SIZE.users).map((number) => {
    const username = `user${number}`;
    const record = { username, alias: `Firefighter ${number}`, email: `${username}@quelmira.example`, defaultDept: 'd1@agency.localhost' };
    const { jid } = addSet(world, { ...record, jid: `${username}@localhost`, status: { value: 'On duty', color: '#45ff00' } }, ME);
    world.members.get('d1@agency.localhost')!.set(jid, 'member');
    return jid;
  });
  for (const number of numbered(SIZE.groups)) {
    const name = `Team ${number}`;
    const { jid, rootNodeId } = addSet(world, { jid: `large${number}@group.localhost`, name, deptOwner: 'd1@agency.localhost' }, ME);
    const members = numbered(20).map((place) => users[(number * 7 + place * 13) % users.length]);
    for (const member of [ME, ...members]) world.members.get(jid)!.set(member, member === ME ? 'manager' : 'member');
    plant(world, files(number), jid, rootNodeId!, members[0]);
    world.messages.set(
      jid,
      numbered(SIZE.messagesPerGroup).map((index) => message(world, jid, name, members[index % 20], index)),
    );
  }
};

/** What the server answers to a client of a large organisation, as texts. */
export const largeAnswers = () => {
  const world = createSampleWorld('localhost');
  enlarge(world);
  const ask = (fields: Record<string, string>) => {
    const call = { world, user: ME, fields: new URLSearchParams(fields) } as Call;
    return JSON.stringify({ success: true, ...(items.routes!['POST /api/requestItems'](call) as object) });
  };
  const groups = [...world.sets.values()].filter(({ type }) => type === 'group');
  const query = (terms: (rootNodeId: number) => object) =>
    ask({ q: JSON.stringify(Object.fromEntries(groups.map(({ jid, rootNodeId }) => [jid, terms(rootNodeId!)]))) });
  return {
    logIn: ask({ login: 'true' }),
    roster: ask({ q: JSON.stringify({ 'd1@agency.localhost': { affiliates: 1 } }) }),
    members: query(() => ({ affiliates: 1, invites: 1 })),
    files: query((node) => ({ [`files(nodeId=${node},recursive)`]: 1, containerTimestamp: 1 })),
  };
};

export type Answers = ReturnType<typeof largeAnswers>;
