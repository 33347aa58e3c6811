/*
 * Holds the server's role definitions, in full and flattened, and the names of my roles in each
 * set. One action fills both forms of the definitions from the same lists and replaces what was
 * there. My roles are set as a whole and then follow my affiliation in single groups and
 * incidents, with names from the map that learnRoles fills during a build.
 */
import { isGroupJid, isIncidentJid } from '../../core/jid';
import { without } from '../../core/without';
import { slice } from '../../store/slice';
import type { MyAffiliationAction } from '../sets/records';
import type { RoleDefinition } from '../sets/types';
import { typeAffiliationRoleDefinitionMap } from './permissionSets';

type RoleLists = Record<string, RoleDefinition[]>;
/** Kind → set → the names of my roles there. */
type MyRoles = Record<string, Record<string, string[]>>;
type RoleAction = { type: 'SET_ROLE_DEFINITIONS'; definitions: RoleLists } | { type: 'SET_MY_ROLES'; roles: MyRoles } | MyAffiliationAction;

const empty = () => ({});

/** The server's keys begin with the kind: "group_roles" are about groups. */
const byKindAndName = <T>(definitions: RoleLists, read: (role: RoleDefinition) => T | undefined) => {
  const kinds: Record<string, Record<string, T>> = {};
  for (const [key, list] of Object.entries(definitions)) {
    const roles = (kinds[key.split('_', 1)[0]] ??= {});
    for (const role of list) {
      const value = read(role);
      // A role for which read gives undefined is left out, though its kind still has an entry. Of
      // two roles with the same name in a kind, the later one stays.
      if (value) roles[role.name] = value;
    }
  }
  return kinds;
};

const flatten = (role: RoleDefinition): Record<string, 1> | undefined => {
  // Strings such as the name and the affiliation drop out here. A role "a" with share_permissions
  // ["objects.view_object"] becomes { "objects.view_object": 1 }, and one whose only list is empty
  // becomes {}, which is still kept.
  const lists = Object.values(role).filter((field) => !!field && typeof field === 'object');
  return lists.length > 0 ? Object.fromEntries(lists.flatMap((list) => Object.values(list).map((text) => [text, 1]))) : undefined;
};

export const roleDefinitions = slice<Record<string, Record<string, RoleDefinition>>, RoleAction>(
  {},
  { SET_ROLE_DEFINITIONS: (_, { definitions }) => byKindAndName(definitions, (role) => role), CLEAR_STATE: empty },
);

/** Kind → role → every text in its lists, each present as a key. */
export const flatRoleDefinitions = slice<Record<string, Record<string, Record<string, 1>>>, RoleAction>(
  {},
  { SET_ROLE_DEFINITIONS: (_, { definitions }) => byKindAndName(definitions, flatten), CLEAR_STATE: empty },
);

export const roles = slice<MyRoles, RoleAction>(
  {},
  {
    SET_MY_ROLES: (_, action) => action.roles,
    UPDATE_MY_AFFILIATION: (current, { jid, myAffiliation }) => {
      const kind = (isGroupJid(jid) && 'group') || (isIncidentJid(jid) && 'incident');
      if (!kind) return current;
      const others = without(current[kind] ?? {}, jid);
      const names = typeAffiliationRoleDefinitionMap[kind]?.[myAffiliation] ?? [];
      // An affiliation that brings no role leaves the set with an empty list; only "none" takes
      // the set out.
      return { ...current, [kind]: myAffiliation === 'none' ? others : { ...others, [jid]: names } };
    },
    CLEAR_STATE: empty,
  },
);

/**
 * Checks the record against RoleAction while the creators keep their narrower return type.
 */
const action = <A extends RoleAction>(record: A) => record;

export const setRoleDefinitions = (definitions: RoleLists) => action({ type: 'SET_ROLE_DEFINITIONS', definitions });
export const setMyRoles = (mine: MyRoles) => action({ type: 'SET_MY_ROLES', roles: mine });
