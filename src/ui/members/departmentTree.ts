import { isFound } from '../../core/utils';
import type { DepartmentTreeNode } from '../../data/sets/departments';

/** A department as the list shows it. */
export type ShownDepartment = DepartmentTreeNode & {
  children: ShownDepartment[];
  /** It is what was searched for. */
  highlight?: boolean;
  /** It stands there for what lies below it, which has to be seen. */
  toggled?: boolean;
};

/** Gets a copy, in which it may take away `visible`: then the department is shown, but cannot be picked. */
export type DepartmentFilter = (node: ShownDepartment) => boolean;

/** The departments that fit a text, with those above them. One that the filter refuses goes with all below it. */
export const deepFilter = (nodes: readonly DepartmentTreeNode[], search: string, filterFn?: DepartmentFilter): ShownDepartment[] =>
  nodes.flatMap((node) => {
    const children = deepFilter(node.children ?? [], search, filterFn);
    const fits = isFound(search, node.alias || node.name) || String(node.number_of_users) === search;
    const shown = { ...node, children, highlight: !!search && fits, toggled: !!search && children.length > 0 };
    if (filterFn && !filterFn(shown)) return [];
    return fits || shown.toggled ? [shown] : [];
  });

/** Everything in these branches, top departments first. */
export const allIn = (nodes: readonly DepartmentTreeNode[]): string[] =>
  nodes.flatMap(({ jid, children = [] }) => [jid, ...allIn(children)]);

/** What has to be open for these departments to be seen. */
export const pathsTo = (nodes: readonly DepartmentTreeNode[], wanted: ReadonlySet<string>): string[] =>
  nodes.flatMap(({ jid, children = [] }) => {
    const below = pathsTo(children, wanted);
    return below.length > 0 || children.some((child) => wanted.has(child.jid)) ? [jid, ...below] : [];
  });

/** Whether everything below a department is selected. A child counts by itself, or by all that it holds. */
export const holdsAll = ({ children = [] }: DepartmentTreeNode, selection: ReadonlySet<string>): boolean =>
  children.length > 0 && children.every((child) => selection.has(child.jid) || holdsAll(child, selection));

/** Takes a department and all below it, or lets them go when some of those below are selected. */
export const toggleBranch = (node: ShownDepartment, selection: ReadonlySet<string>) => {
  const below = allIn(node.children);
  const branch = new Set([node.jid, ...below]);
  if (below.some((jid) => selection.has(jid))) return new Set([...selection].filter((jid) => !branch.has(jid)));
  return new Set([...selection, ...branch]);
};

export const toggle = (selection: ReadonlySet<string>, jid: string) => {
  const next = new Set(selection);
  if (!next.delete(jid)) next.add(jid);
  return next;
};
