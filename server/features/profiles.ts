/*
 * Changes the profiles of users, groups and incidents, and keeps passwords and client settings in
 * the accounts. A profile change is translated to the stored field names, then checked against the
 * list for its type and against the rules for names, departments and aliases; changeProfile runs
 * last, so a refused request changes nothing.
 */
import { affiliationOf, mayDo } from '../roles';
import { json, refuse, text, type Feature } from '../routing';
import { changeProfile } from '../sets';
import type { Jid, SetRecord, World } from '../world';

/** Some fields travel to the server under other names than back. */
const NAMES: Record<string, string> = {
  pref_units: 'prefUnits',
  first_name: 'firstName',
  last_name: 'lastName',
  default_dept: 'defaultDept',
};

const PLACE = ['color', 'latitude', 'longitude', 'resolution'];
/**
 * Works as an allow list: for a type without an entry here, any field sent is refused.
 */
const CHANGEABLE: Record<string, string[]> = {
  user: ['alias', 'notes', 'status', 'prefUnits', 'firstName', 'lastName', 'email', 'mobile', 'defaultDept', ...PLACE],
  group: ['name', ...PLACE],
  incident: ['name', ...PLACE],
};

/**
 * Ignores case, so "Bo" and "bo" are the same alias. A user without one counts as ''.
 */
const hasAlias = (alias: unknown) => (user: SetRecord) => String(user.alias ?? '').toLowerCase() === String(alias).toLowerCase();

const accountOf = (world: World, user: Jid) => world.accounts.get(user.split('@')[0])!;

/** What people tell about themselves and their groups, and what clients keep here for them. */
export const profiles: Feature = {
  routes: {
    'POST /api/groups/profile/set': ({ world, user, fields }) => {
      const set = world.sets.get(text(fields, 'jid')) ?? refuse('There is no such profile');
      // A user's profile can be changed by that user alone; other sets have to be active and need
      // the right to manage them.
      const isAllowed = set.type === 'user' ? set.jid === user : set.active && mayDo(world, user, set.jid, 'manage');
      if (!isAllowed) refuse('You may not change this profile');
      const data = json<Record<string, unknown>>(text(fields, 'data'));
      // For example, pref_units becomes prefUnits. Unknown names pass through unchanged and are
      // caught by the next check, which therefore has to follow the translation.
      const changes: Partial<SetRecord> = Object.fromEntries(Object.entries(data).map(([field, value]) => [NAMES[field] ?? field, value]));
      const wrong = Object.keys(changes).find((field) => !CHANGEABLE[set.type]?.includes(field));
      if (wrong) refuse(`"${wrong}" cannot be changed`);
      if ('name' in changes && !String(changes.name ?? '').trim()) refuse('A name is needed');
      if (changes.defaultDept && affiliationOf(world, user, changes.defaultDept) === 'none') refuse('You do not belong to this department');
      // The profile itself is left out, so that sending one's present alias again is no conflict.
      const colleagues = [...world.sets.values()].filter(
        (one) => one !== set && one.type === 'user' && one.defaultDept === set.defaultDept,
      );
      if (changes.alias && colleagues.some(hasAlias(changes.alias))) refuse(`A colleague is called "${changes.alias}" already`);
      changeProfile(world, set.jid, changes);
    },

    'POST /api/user/setpassword': ({ world, user, fields }) => {
      const account = accountOf(world, user);
      // This form reads its reason from another field than the rest.
      const deny = (error: string) => refuse(error, { error });
      if (text(fields, 'jid') !== user) deny('You may not change this password');
      if (text(fields, 'current') !== account.password) deny('The current password is not right');
      if (text(fields, 'password').length < 8) deny('The new password is too short');
      account.password = text(fields, 'password');
    },

    'GET /user/get_user_settings': ({ world, user, fields }) => {
      const key = text(fields, 'key');
      return { [key]: accountOf(world, user).settings.get(key) };
    },
    'POST /user/set_user_settings': ({ world, user, fields }) => {
      // The check accepts any JSON value, since the form of a setting is the client's affair.
      accountOf(world, user).settings.set(
        text(fields, 'key'),
        json(text(fields, 'data'), () => true),
      );
    },
  },
};
