import { weakMapMemoize } from 'reselect';
import { pickBy } from '../../core/utils';
import type { Permissions } from '../rights/permissions';
import type { SetRecord } from '../sets/types';
import type { NodeId, ObjectRecord } from './types';

/** Each right is a key. Objects of the same standing share one record. */
export type Rights = Record<string, unknown>;

const NONE: Rights = {};

const SHARE_ROLES: Record<string, string | undefined> = { canedit: 'objShrWithEd', readonly: 'objShrWithRo' };

const SHARING = new Set(['objects.share_object', 'objects.break_share']);

const limited = weakMapMemoize((area: Rights, isDeleted: boolean, isBelowShare: boolean): Rights =>
  pickBy(area, (_, right) => !(isDeleted && right === 'objects.change_object') && !(isBelowShare && SHARING.has(right))),
);

const union = (grants: Rights[]): Rights => (grants.length > 1 ? Object.assign({}, ...grants) : (grants[0] ?? NONE));

/** What the folders above a place say about everything below them. */
type Above = { isDeleted: boolean; isResource: boolean; isShared: boolean };

/** Tells what I may do with an object. */
export const createRights = (
  /** What lies at a node. */
  objectAt: (node: NodeId) => ObjectRecord | undefined,
  /** The set whose container has this root node. */
  setAt: (root: NodeId) => SetRecord | undefined,
  permissions: Permissions,
  isForm: (sitrepType: string) => boolean,
) => {
  const isArchive = (root?: NodeId | null) => root != null && setAt(root)?.archiveNodeId === root;

  // Thousands of files lie in the same few folders.
  const known = new Map<NodeId, Above>();
  const above = (path: NodeId[]): Above => {
    let found = known.get(path[1]);
    if (!found) {
      const folders = path.slice(1).map(objectAt);
      found = {
        isDeleted: folders.some((folder) => folder?.is_recycle_bin),
        isResource: folders.some((folder) => folder?.is_incident_shared_files),
        isShared: folders.some((folder) => folder?.shared_with?.length),
      };
      known.set(path[1], found);
    }
    return found;
  };

  /** What lies in a recycle bin cannot be changed, and what lies in a shared folder is shared with it. */
  const granted = (owner: string, area: string | undefined, isDeleted: boolean, isBelowShare: boolean) => {
    const rights = permissions[owner]?.[area ?? ''];
    if (!rights) return NONE;
    return isDeleted || isBelowShare ? limited(rights, isDeleted, isBelowShare) : rights;
  };

  const sharedIn = ({ nodes = [], shared_with: shares = [], is_recycle_bin: isBin }: ObjectRecord) =>
    shares.flatMap(({ shared_with: target, role }): Rights[] => {
      const path = nodes.findLast(({ owner }) => owner === target)?.tree_path;
      if (!path || !permissions[target]) return [];
      const { isDeleted, isShared } = above(path);
      return [granted(target, isDeleted || isBin ? 'objShrWithRo' : SHARE_ROLES[role], isDeleted || !!isBin, isShared)];
    });

  const own = ({ nodes = [], sitreptype, is_recycle_bin: isBin, is_incident_shared_files: isResources }: ObjectRecord) =>
    nodes.map(({ owner, tree_path: path }) => {
      const { isDeleted, isResource, isShared } = above(path);
      const area =
        (sitreptype && isForm(sitreptype) && 'formObjectsInShare') ||
        (owner && isArchive(path.at(-1)) && 'objectsInArchiveDefault') ||
        ((isResource || isResources) && 'objectsInIncResources') ||
        'objectsInShareDefault';
      return granted(owner, area, isDeleted || !!isBin, isShared);
    });

  return (object: ObjectRecord): Rights => {
    const owner = object.shared_by_info?.object_owner;
    const home = object.nodes?.find((node) => node.owner === owner);
    const ownerArea = isArchive(home?.tree_path.at(-1)) ? 'objectsInArchiveDefault' : 'objectsInShareDefault';
    const isSharedIn = owner && !permissions[owner]?.[ownerArea];
    return union(isSharedIn ? sharedIn(object) : own(object));
  };
};
