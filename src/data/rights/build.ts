import camelCase from 'lodash/camelCase';
import isEqual from 'lodash/isEqual';
import type { Thunk } from '../../store/access';
import { objectsIn, updateRights } from '../files/objects';
import type { RoleDefinition } from '../sets/types';
import { getPermissionSetsFromRoles, learnRoles, type PermissionSet } from './permissionSets';
import type { Permissions } from './permissions';

/** Every user may fill in forms of their own, whatever the server's role says. */
const SELF = 'qm-user-default-self';
const withForms = (role: RoleDefinition): RoleDefinition => ({
  ...role,
  share_permissions: [...(role.share_permissions ?? []), 'objects.create_form'],
});

const permissionSet = (role: RoleDefinition, hasSms: boolean) => {
  const set: PermissionSet = {};
  for (const key of Object.keys(role)) {
    const end = key.indexOf('_perm', 1);
    if (end < 0) continue;
    const granted = ((role[key] ?? []) as string[]).filter((text) => hasSms || !text.endsWith('.send_sms'));
    set[camelCase(key.slice(0, end))] = Object.fromEntries(granted.map((text) => [text, 1]));
  }
  return set;
};

/** Works out from my roles what I may do in each set, and with the files that are loaded already. */
export const buildPermissions = (): Thunk => (dispatch, getState) => {
  const { roles, roleDefinitions, settings, permissions: before } = getState();
  const sets: Record<string, PermissionSet> = {};
  const byAffiliation: Record<string, Record<string, string[]>> = {};
  for (const [kind, definitions] of Object.entries(roleDefinitions)) {
    const names = (byAffiliation[kind] = {} as Record<string, string[]>);
    for (const role of Object.values(definitions)) {
      sets[role.name] = permissionSet(role.name === SELF ? withForms(role) : role, !!settings.use_twilio);
      if (role.affiliation) (names[role.affiliation] ??= []).push(role.name);
    }
  }
  learnRoles(sets, byAffiliation);

  const permissions: Permissions = {};
  const mine = { ...roles.department, ...roles.group, ...roles.incident, ...roles.user, ...roles.site };
  for (const jid of Object.keys(mine)) {
    const granted = getPermissionSetsFromRoles(mine[jid]);
    if (granted) permissions[jid] = granted;
  }
  dispatch({ type: 'BUILD_PERMISSIONS', permissions });
  // While the connection was lost I may have become something else in a set. Only a few have files here: to compare all takes long.
  const files = Object.keys(permissions).flatMap((jid) => {
    const known = objectsIn(getState(), jid);
    return known.length > 0 && !isEqual(before[jid], permissions[jid]) ? known : [];
  });
  dispatch(updateRights(files));
};
