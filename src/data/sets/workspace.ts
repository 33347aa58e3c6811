import { AppConfig } from '../../core/config';
import { without } from '../../core/without';
import { slice } from '../../store/slice';
import { withoutLeft, type MyAffiliationAction } from './records';
import type { GroupTabFilters, OtherGroups, SetRecord } from './types';

type WorkspaceAction =
  | { type: 'SET_ME'; meJid: string }
  | { type: 'SET_DEFAULT_DEPT'; deptJid: string }
  | { type: 'SET_DEFAULT_SITE'; id: string }
  | { type: 'TOGGLE_ACTIVE_GROUP'; jid: string }
  | { type: 'NEW_GROUP_NOTIFICATION'; id: string }
  | { type: 'CLEAR_NEW_GROUPS'; ids: string[] }
  | { type: 'CLEAR_ALL_NEW_GROUPS' }
  | { type: 'UPDATE_NEW_GROUP_USERS'; users: Record<string, true> }
  | { type: 'UPDATE_GROUP_FILTERS'; workspace: string; groups: string[] }
  | { type: 'SET_GROUP_FILTERS'; filters: Record<string, string[]> }
  | { type: 'ADD_TO_GROUP_FILTER'; workspace: string; group: string }
  | { type: 'SET_GROUP_MANAGER_FILTER'; filters: Partial<GroupTabFilters> }
  | { type: 'UPDATE_OTHER_GROUPS' }
  | { type: 'FORGET_LAST_ACCOUNT' }
  | { type: 'UPDATE_OTHER_GROUPS_SUCCESS'; groups: SetRecord[] }
  | { type: 'UPDATE_OTHER_GROUPS_ERROR' }
  | MyAffiliationAction;

const empty = () => ({});
const none = () => '';

/** My bare JID. This and the two below are empty while nobody is signed in. */
export const me = slice<string, WorkspaceAction>('', { SET_ME: (_, { meJid }) => meJid, CLEAR_STATE: none });
export const defaultDept = slice<string, WorkspaceAction>('', { SET_DEFAULT_DEPT: (_, { deptJid }) => deptJid, CLEAR_STATE: none });
export const defaultSite = slice<string, WorkspaceAction>('', { SET_DEFAULT_SITE: (_, { id }) => id, CLEAR_STATE: none });

const toggled = (list: string[], jid: string) => (list.includes(jid) ? list.filter((other) => other !== jid) : [...list, jid]);

/** The first is the active workspace. */
export const activeGroups = slice<string[], WorkspaceAction>([], {
  TOGGLE_ACTIVE_GROUP: (current, { jid }) => {
    if (AppConfig.features.multiGroup) return toggled(current, jid);
    return jid === current[0] ? current : [jid];
  },
  CLEAR_STATE: () => [],
});

/** The sets that became mine since I last opened them, and the invitations at which I have not looked. */
export const newGroups = slice<Record<string, true>, WorkspaceAction>(
  {},
  {
    NEW_GROUP_NOTIFICATION: (current, { id }) => ({ ...current, [id]: true }),
    TOGGLE_ACTIVE_GROUP: (current, { jid }) => (jid in current ? without(current, jid) : current),
    UPDATE_MY_AFFILIATION: withoutLeft,
    CLEAR_NEW_GROUPS: (current, { ids }) => ids.reduce<Record<string, true>>(without, current),
    CLEAR_ALL_NEW_GROUPS: empty,
    CLEAR_STATE: empty,
  },
);

export const newGroupUsers = slice<Record<string, true> | null, WorkspaceAction>(null, {
  UPDATE_NEW_GROUP_USERS: (_, { users }) => users,
  CLEAR_STATE: () => null,
});

/** Workspace → the sets whose messages, files and map content it shows together. */
export const groupFilters = slice<Record<string, string[]>, WorkspaceAction>(
  {},
  {
    UPDATE_GROUP_FILTERS: (current, { workspace, groups }) => ({ ...current, [workspace]: groups }),
    SET_GROUP_FILTERS: (_, { filters }) => filters,
    ADD_TO_GROUP_FILTER: (current, { workspace, group }) => {
      const filter = current[workspace];
      return !filter || filter.includes(group) ? current : { ...current, [workspace]: [...filter, group] };
    },
    CLEAR_STATE: empty,
  },
);

const NO_FILTERS: GroupTabFilters = { groupFilterText: '', filterOnJid: null };

export const groupTabFilters = slice<GroupTabFilters, WorkspaceAction>(NO_FILTERS, {
  SET_GROUP_MANAGER_FILTER: (current, { filters }) => ({ ...current, ...filters }),
  CLEAR_STATE: () => NO_FILTERS,
});

/** The groups of a department that I am not in. */
export const otherGroups = slice<OtherGroups, WorkspaceAction>(
  { data: [], loading: false },
  {
    UPDATE_OTHER_GROUPS: () => ({ data: [], loading: true }),
    UPDATE_OTHER_GROUPS_SUCCESS: (_, { groups }) => ({ data: groups, loading: false }),
    UPDATE_OTHER_GROUPS_ERROR: () => ({ data: [], loading: false }),
    FORGET_LAST_ACCOUNT: () => ({ data: [], loading: false }),
  },
);

const action = <A extends WorkspaceAction>(record: A) => record;

export const setMe = (meJid: string) => action({ type: 'SET_ME', meJid });
export const setDefaultDept = (deptJid: string) => action({ type: 'SET_DEFAULT_DEPT', deptJid });
export const setDefaultSite = (id: string) => action({ type: 'SET_DEFAULT_SITE', id });
export const newGroupNotification = (id: string) => action({ type: 'NEW_GROUP_NOTIFICATION', id });
export const clearNewGroups = (ids: string[]) => action({ type: 'CLEAR_NEW_GROUPS', ids });
export const updateNewGroupUsers = (users: Record<string, true>) => action({ type: 'UPDATE_NEW_GROUP_USERS', users });
export const setGroupFilters = (filters: Record<string, string[]>) => action({ type: 'SET_GROUP_FILTERS', filters });
export const updateGroupFilters = (workspace: string, groups: string[]) => action({ type: 'UPDATE_GROUP_FILTERS', workspace, groups });
export const addToGroupFilter = (workspace: string, group: string) => action({ type: 'ADD_TO_GROUP_FILTER', workspace, group });
export const setGroupTabFilters = (filters: Partial<GroupTabFilters>) => action({ type: 'SET_GROUP_MANAGER_FILTER', filters });
export const updateOtherGroups = () => action({ type: 'UPDATE_OTHER_GROUPS' });
export const updateOtherGroupsSuccess = (groups: SetRecord[]) => action({ type: 'UPDATE_OTHER_GROUPS_SUCCESS', groups });
export const updateOtherGroupsError = () => action({ type: 'UPDATE_OTHER_GROUPS_ERROR' });
