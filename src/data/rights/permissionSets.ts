/** Permission kind ("share", "group", …) → the permissions held, each present as a key. */
export type PermissionSet = Record<string, Record<string, 1>>;
type RolesByAffiliation = Record<string, Record<string, string[]>>;

let rolePermissionSets: Record<string, PermissionSet> = {};

/** Kind of set → affiliation → the roles that it brings. */
export let typeAffiliationRoleDefinitionMap: RolesByAffiliation = {};

/** The server's roles, told once per connect; the slices look up in them what a changed affiliation brings. */
export const learnRoles = (sets: Record<string, PermissionSet>, byAffiliation: RolesByAffiliation) => {
  rolePermissionSets = sets;
  typeAffiliationRoleDefinitionMap = byAffiliation;
};

/** What several roles allow together; nothing for a single role that the server has not defined. */
export const getPermissionSetsFromRoles = (names: readonly string[]): PermissionSet | undefined => {
  if (names.length === 1) return rolePermissionSets[names[0]];
  const union: PermissionSet = {};
  for (const name of names) {
    for (const [kind, granted] of Object.entries(rolePermissionSets[name] ?? {})) union[kind] = { ...union[kind], ...granted };
  }
  return union;
};
