import { isGroupJid, isIncidentJid } from '../../core/jid';
import { without } from '../../core/without';
import { slice } from '../../store/slice';
import type { MyAffiliationAction } from '../sets/records';
import { getPermissionSetsFromRoles, typeAffiliationRoleDefinitionMap, type PermissionSet } from './permissionSets';

/** Set JID → what I may do there. A group or incident is one of mine only while it has an entry. */
export type Permissions = Record<string, PermissionSet>;

type PermissionAction = { type: 'BUILD_PERMISSIONS'; permissions: Permissions } | MyAffiliationAction;

const grantedBy = (jid: string, affiliation: string) => {
  const names = typeAffiliationRoleDefinitionMap[isGroupJid(jid) ? 'group' : 'incident']?.[affiliation];
  return names && getPermissionSetsFromRoles(names);
};

export const permissions = slice<Permissions, PermissionAction>(
  {},
  {
    // Sets that the new build does not mention keep their entry.
    BUILD_PERMISSIONS: (current, action) => ({ ...current, ...action.permissions }),
    UPDATE_MY_AFFILIATION: (current, { jid, myAffiliation }) => {
      // Without this a department would be looked up among the incident roles. "none" needs no
      // lookup and drops the entry whatever the kind of set.
      if (myAffiliation !== 'none' && !isGroupJid(jid) && !isIncidentJid(jid)) return current;
      const others = without(current, jid);
      const granted = myAffiliation === 'none' ? undefined : grantedBy(jid, myAffiliation);
      return granted ? { ...others, [jid]: granted } : others;
    },
    CLEAR_STATE: () => ({}),
  },
);
