/*
 * Decides what a user may do with a set or an object, from role definitions and the affiliations
 * kept in the world. A question goes down through mayDo or mayTouch, which choose the list and
 * spell the permission, to holds, which searches the roles that rolesIn finds for the user in that
 * set. Nothing is cached, so a changed affiliation counts from the next question on.
 */
import { kindOf, type Jid, type ObjectRecord, type World } from './world';

export interface RoleDefinition {
  name: string;
  pretty_name: string;
  /**
   * Whoever has this affiliation to a set has the role there. A role without one has to be given
   * by name, as rolesIn does for a user's own workspace and for `extraRoles`.
   */
  affiliation?: string;
  /** Lists of permissions, under keys that end in "_permissions". */
  [list: string]: string | string[] | undefined;
}

const objects = (...actions: string[]) => actions.map((action) => `objects.${action}`);

const CONTAINER = objects('view_container', 'change_container', 'create_form');
const READ = objects('view_object', 'copy_object');
/**
 * Each level contains the one before it, READ in EDIT and EDIT in ALL. The roles share these
 * arrays, so changing one in place would change several roles.
 */
const EDIT = [...READ, ...objects('change_object', 'move_object', 'delete_object', 'share_object', 'break_share', 'restore_object')];
const ALL = [...EDIT, ...objects('hard_delete_object', 'change_permissions_on_object', 'lock_annotation')];

/** What each affiliation to a group or an incident may do with the set itself. */
const setActions: Record<string, string[]> = {
  manager: ['manage', 'manage_membership', 'list', 'delete', 'archive'],
  'manager-assistant': ['manage', 'manage_membership', 'list'],
  member: ['list'],
  'incident-manager': ['manage', 'manage_membership', 'list', 'delete', 'archive'],
  'incident-manager-assistant': ['manage', 'manage_membership', 'list'],
};

/**
 * For "group", the affiliation "member" gives the role "group-member" with "groups.list_group".
 * mayDo builds its permission by the same pattern, so the two have to change together.
 */
const rolesOfSets = (kind: 'group' | 'incident'): RoleDefinition[] =>
  Object.entries(setActions).map(([affiliation, actions]) => {
    const manages = actions.includes('manage');
    return {
      name: `${kind}-${affiliation}`,
      pretty_name: affiliation,
      affiliation,
      [`${kind}_permissions`]: [...actions.map((action) => `${kind}s.${action}_${kind}`), ...(manages ? [`${kind}s.send_sms`] : [])],
      share_permissions: CONTAINER,
      archive_permissions: [],
      objects_in_share_default_permissions: manages ? ALL : EDIT,
      objects_in_inc_resources_permissions: manages ? ALL : READ,
      form_objects_in_share_permissions: manages ? ALL : EDIT,
      obj_shr_with_ed_permissions: EDIT,
      obj_shr_with_ro_permissions: READ,
    };
  });

/** Handed out to the clients, which draw their menus from it; the server checks rights by the same lists. */
export const roleDefinitions: Record<string, RoleDefinition[]> = {
  user_roles: [
    {
      name: 'qm-user-default-self',
      pretty_name: 'Own workspace',
      share_permissions: CONTAINER,
      archive_permissions: CONTAINER,
      objects_in_share_default_permissions: ALL,
      objects_in_archive_default_permissions: ALL,
      form_objects_in_share_permissions: ALL,
      obj_shr_with_ed_permissions: EDIT,
      obj_shr_with_ro_permissions: READ,
    },
  ],
  department_roles: [
    {
      name: 'dept-manager',
      pretty_name: 'Manager',
      affiliation: 'manager',
      dept_permissions: ['agency.view_department', 'agency.create_group', 'agency.create_incident'],
      archive_permissions: CONTAINER,
      objects_in_archive_default_permissions: ALL,
      form_objects_in_share_permissions: ALL,
      linked_member_permissions: ['chat_user', 'invite_user_to_group', 'invite_user_to_incident'].map((action) => `auth.${action}`),
    },
    {
      name: 'dept-member',
      pretty_name: 'Member',
      affiliation: 'member',
      dept_permissions: ['agency.view_department', 'agency.create_group'],
      archive_permissions: objects('view_container'),
      objects_in_archive_default_permissions: READ,
      form_objects_in_share_permissions: READ,
      linked_member_permissions: ['auth.chat_user'],
    },
    { name: 'qm-group-admin', pretty_name: 'Joins groups by himself', dept_permissions: ['agency.view_department'] },
  ],
  group_roles: rolesOfSets('group'),
  incident_roles: rolesOfSets('incident'),
  site_roles: [
    {
      name: 'site-member',
      pretty_name: 'Member',
      affiliation: 'member',
      archive_permissions: objects('view_container'),
      objects_in_archive_default_permissions: READ,
      form_objects_in_share_permissions: READ,
    },
  ],
};

/**
 * The definitions and the log-in answer say "department" where kindOf says "dept". Names of
 * permission lists keep the short form, as in `dept_permissions`.
 */
const roleKind = { user: 'user', dept: 'department', group: 'group', incident: 'incident', site: 'site' } as const;

/**
 * No definition has the affiliation "none", so a stranger gets no role by it.
 */
export const affiliationOf = (world: World, user: Jid, set: Jid) => world.members.get(set)?.get(user) ?? 'none';

const rolesIn = (world: World, user: Jid, set: Jid) => {
  const affiliation = affiliationOf(world, user, set);
  // A user is also a set, the own workspace; there the one extra role is fixed and `extraRoles` is
  // not asked.
  const extra = user === set ? ['qm-user-default-self'] : (world.extraRoles[set]?.[user] ?? []);
  return roleDefinitions[`${roleKind[kindOf(set)]}_roles`].filter((role) => role.affiliation === affiliation || extra.includes(role.name));
};

/**
 * One role with the permission is enough, so rights of several roles add up and none takes any
 * away. The list is named without "_permissions"; a role that lacks it counts as a no.
 */
export const holds = (world: World, user: Jid, set: Jid, list: string, permission: string) =>
  rolesIn(world, user, set).some((role) => role[`${list}_permissions`]?.includes(permission));

/** Whether the user may manage, manage_membership, list, delete or archive the group or incident. */
export const mayDo = (world: World, user: Jid, set: Jid, action: string) => {
  const kind = kindOf(set);
  // "manage_membership" in a group becomes "groups.manage_membership_group" in
  // `group_permissions`. Departments name their permissions in another way, "agency.create_group"
  // for example, so those have to be asked through holds.
  return holds(world, user, set, kind, `${kind}s.${action}_${kind}`);
};

/** All my role names, as the log-in answer has them: kind → set → names. */
export const rolesOf = (world: World, user: Jid) => {
  const roles: Record<string, Record<Jid, string[]>> = { user: {}, department: {}, group: {}, incident: {}, site: {} };
  // The user's own jid is added because the workspace role does not depend on an entry in
  // `members`.
  for (const set of [user, ...world.members.keys()]) {
    const names = rolesIn(world, user, set).map((role) => role.name);
    if (names.length > 0) roles[roleKind[kindOf(set)]][set] = names;
  }
  return roles;
};

/** A file above somebody's level is not there for that person. */
export const isCleared = (world: World, user: Jid, { min_required_clearance_level: level }: ObjectRecord) =>
  Number(level ?? 0) <= Number(world.sets.get(user)?.clearance_level ?? 0);

/** An object lies in several places; each gives the rights that the user's role in its owner has there. */
export const mayTouch = (world: World, user: Jid, object: ObjectRecord, action: string) =>
  isCleared(world, user, object) &&
  object.nodes.some(({ owner, tree_path }) => {
    const lender = object.shared_by_info.object_owner;
    // The share's role limits only places outside the lender. If A lends a file to B as
    // "readonly", a manager of B cannot delete it by its place there, but a member of A can by the
    // place in A.
    const role = lender && lender !== owner ? object.shared_with.find((share) => share.shared_with === owner)?.role : undefined;
    const inResources = tree_path.some((node) => world.placements.get(node)?.is_incident_shared_files);
    const inArchive = world.sets.get(owner)?.archiveNodeId === tree_path.at(-1);
    // The first match decides: the resources of an incident come before the role of a share, and
    // that before the archive.
    const list = inResources
      ? 'objects_in_inc_resources'
      : role === 'canedit'
        ? 'obj_shr_with_ed'
        : role === 'readonly'
          ? 'obj_shr_with_ro'
          : inArchive
            ? 'objects_in_archive_default'
            : 'objects_in_share_default';
    return holds(world, user, owner, list, `objects.${action}`);
  });
