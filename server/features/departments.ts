import { isTexts, json, text, type Feature } from '../routing';
import { membersOf, recordFor } from '../sets';
import type { Jid, World } from '../world';

/** A department with those below it; visible are those in which the asking screen may do at least one of the things that it is for. */
const branch = (world: World, asked: string[], parent?: Jid): object[] =>
  Object.entries(world.directory)
    .filter(([, entry]) => entry.parent === parent)
    .map(([jid, { rights }]) => {
      const { name, alias } = world.sets.get(jid)!;
      const purposes = asked.filter((right) => right !== 'visibility');
      const visible = rights.includes('visibility') && (purposes.length === 0 || purposes.some((right) => rights.includes(right)));
      return { jid, name, alias, visible, number_of_users: membersOf(world, jid).length, children: branch(world, asked, jid) };
    });

/** The searched fields of a user, by the names of the search form. */
const FIELDS: Record<string, string> = { Username: 'username', Alias: 'alias', Fname: 'firstName', Lname: 'lastName' };

export const departments: Feature = {
  routes: {
    'GET /api/dept/tree': ({ world, fields }) => ({ departments: branch(world, [...fields.keys()]) }),

    'POST /api/dept/users_search': ({ world, user, fields }) => {
      const wanted = fields.get('search')?.toLowerCase() ?? '';
      const searched = json<string[]>(text(fields, 'filters'), isTexts).map((filter) => FIELDS[filter]);
      const people = json<Jid[]>(text(fields, 'departments'), isTexts)
        .filter((jid) => world.directory[jid]?.rights.includes('visibility'))
        .flatMap((jid) => membersOf(world, jid))
        .map((jid) => world.sets.get(jid)!);
      const found = people.filter((person) =>
        searched.some((field) =>
          String(person[field] ?? '')
            .toLowerCase()
            .includes(wanted),
        ),
      );
      return { result: found.map((person) => recordFor(world, user, person)) };
    },
  },
};
