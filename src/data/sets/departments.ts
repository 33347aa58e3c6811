import { ApiEndpoints } from '../../net/endpoints';
import { fetchAccepted, get, post } from '../../net/request';
import { buildEndpoint } from '../../net/servers';
import { checkedSets, dropNulls } from './checked';

/** What other departments may ask of a department, in the order in which the server wants it. */
const RIGHTS = [
  'visibility',
  'location_tracking',
  'member_drafting',
  'member_inviting',
  'direct_chat',
  'department_admin',
  'location_admin',
] as const;
export type DepartmentRights = { [right in (typeof RIGHTS)[number]]?: boolean };

export type DepartmentTreeNode = {
  jid: string;
  name: string;
  alias?: string;
  /** It grants what was asked for; no other can be picked. */
  visible?: boolean;
  number_of_users?: number;
  children?: DepartmentTreeNode[];
};

const ANY = { headers: { Accept: '*/*', 'Content-Type': 'application/x-www-form-urlencoded' } };

/** All departments, those marked that grant these rights: a right is asked for by being named. */
export const fetchDeptsTree = async (rights: DepartmentRights = {}): Promise<DepartmentTreeNode[]> => {
  const asked = RIGHTS.filter((right) => right in rights).map((right) => `${right}=1`);
  const query = asked.length > 0 ? `?${asked.join('&')}` : '';
  const reply = await fetchAccepted<{ departments?: DepartmentTreeNode[] }>(buildEndpoint(ApiEndpoints.FETCH_DEPTS_TREE) + query, get(ANY));
  dropNulls(reply);
  return reply.departments ?? [];
};

/** Department → name, of those in the tree that can be picked. */
export const visibleDepartments = (tree: DepartmentTreeNode[]): Record<string, string> =>
  Object.assign(
    {},
    ...tree.map(({ jid, name, visible, children = [] }) => ({ ...(visible && { [jid]: name }), ...visibleDepartments(children) })),
  );

export type Search = { departments: string[]; search: string; filters: string[]; signal?: AbortSignal };

/** The people of several departments who fit a text. */
export const crossDeptUserSearch = async ({ departments, search, filters, signal }: Search) => {
  const fields = { departments: JSON.stringify(departments), search, filters: JSON.stringify(filters) };
  const url = buildEndpoint(ApiEndpoints.CROSS_DEPT_USER_SEARCH);
  const { result } = await fetchAccepted<{ result?: unknown[] }>(url, post(fields, { ...ANY, signal }));
  return checkedSets({ ...result });
};
