import type { SetMap } from '../data/sets/types';
import { AppStore } from '../root/store';
import type { State } from '../store/access';
import { listEntries } from './list';

const [ME, FIRE, FLOOD] = ['me@h', 'fire@incident.h', 'flood@incident.h'];
const group = (name: string, incident?: string) => ({ jid: `${name}@group.h`, name, type: 'group', active: true, incident });
const incident = (jid: string, name: string) => ({ jid, name, type: 'incident', active: true });
const byJid = (sets: { jid: string }[]) => Object.fromEntries(sets.map((set) => [set.jid, set])) as SetMap;
const marks = (...names: string[]) =>
  Object.fromEntries(names.map((name) => [name.includes('@') ? name : `${name}@group.h`, true as const]));

const groups = byJid([group('Alpha'), group('Boats', FLOOD), group('Pumps', FIRE), group('Medics', FIRE), group('Zulu')]);
const incidents = byJid([incident(FIRE, 'Fire'), incident(FLOOD, 'Flood')]);
const start: State = {
  ...AppStore.getState(),
  me: ME,
  users: byJid([{ jid: ME }]),
  groups,
  incidents,
  permissions: Object.fromEntries([...Object.keys(groups), FIRE, FLOOD].map((jid) => [jid, {}])),
  invites: {
    'new@group.h': { [ME]: { name: 'Invited', status: 'pending' } },
    'old@group.h': { [ME]: { name: 'Old', status: 'declined' } },
  },
  activeGroups: [ME],
};

/** Indented below its incident; "!" has news, "+" is new, "?" is an invitation. */
const drawn = (state: State) =>
  listEntries(state).map(({ set, isInvite, child, highlight, newGroup }) =>
    [child && '- ', set.name ?? 'me', highlight && '!', newGroup && '+', isInvite && '?'].filter(Boolean).join(''),
  );

test.each<[string, Partial<State>, string]>([
  ['in my own workspace incidents are folded', {}, 'me Invited? Fire Flood Alpha Zulu'],
  ['that of the group I work in is open', { activeGroups: ['Pumps@group.h'] }, 'me Invited? Fire - Medics - Pumps Flood Alpha Zulu'],
  ['news below a folded incident shows at it', { newMessages: marks('Pumps', 'Zulu') }, 'me Invited? Fire! Flood Alpha Zulu!'],
  [
    'news below an open one shows at the group',
    { activeGroups: [FIRE], newMessages: marks('Pumps') },
    'me Invited? Fire - Medics - Pumps! Flood Alpha Zulu',
  ],
  [
    'news of an incident to which I do not belong shows at the group in which I read it',
    { permissions: { 'Pumps@group.h': {}, 'Zulu@group.h': {} }, newMessages: marks(FIRE) },
    'me Invited? Pumps! Zulu',
  ],
  ['new sets rise', { newGroups: marks('Zulu', ME) }, 'me Invited? Zulu+ Fire Flood Alpha'],
  ['an incident rises with its new group', { newGroups: marks('Boats') }, 'me Invited? Flood+ Fire Alpha Zulu'],
  ['and takes its open groups along', { newGroups: marks('Boats'), activeGroups: [FLOOD] }, 'me Invited? Flood+ - Boats+ Fire Alpha Zulu'],
  [
    'a search finds folded groups, but neither me nor invitations',
    { groupTabFilters: { groupFilterText: 'M', filterOnJid: null } },
    'Medics Pumps',
  ],
  [
    'a group is shown with its family, below what is new elsewhere',
    { newGroups: marks('Zulu', 'new'), groupTabFilters: { groupFilterText: '', filterOnJid: 'Pumps@group.h' } },
    'Invited? Zulu+ Fire - Medics - Pumps',
  ],
  ['one of no incident alone', { groupTabFilters: { groupFilterText: '', filterOnJid: 'Alpha@group.h' } }, 'Alpha'],
])('%s', (_, change, expected) => expect(drawn({ ...start, ...change }).join(' ')).toBe(expected));

test('an entry stays the same object while nothing in it has changed', () => {
  const before = listEntries(start);
  const renamed = { ...start, groups: { ...groups, 'Zulu@group.h': { ...groups['Zulu@group.h'], name: 'Zero' } } };
  const changed = listEntries(renamed).filter((entry) => !before.includes(entry));
  expect(changed.map(({ set }) => set.name)).toEqual(['Zero']);
});
