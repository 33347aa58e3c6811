/*
 * Works out the rights on an object from the permissions of the sets it lies in or is shared with.
 * createRights binds one index, the sets and the permissions, and returns a function that picks a
 * permission area for each place, limits it by the folders above and joins the results.
 */
import { weakMapMemoize } from 'reselect';
import type { Permissions } from '../permissions/slice';
import type { ObjectIndex } from '../selectors/objectIndex';
import type { SetMap } from '../sets/types';
import { pickBy } from '../utils';
import type { NodeId, ObjectRecord } from './types';

/** Each right is a key. Objects of the same standing share one record. */
export type Rights = Record<string, unknown>;

/**
 * One shared record for everything without rights, so it must not be changed.
 */
const NONE: Rights = {};

const SHARE_ROLES: Record<string, string | undefined> = { canedit: 'objShrWithEd', readonly: 'objShrWithRo' };

const SHARING = new Set(['objects.share_object', 'objects.break_share']);

/**
 * Memoized by the identity of the area record and the two flags, so the result stays the same
 * object until permissions brings a new record.
 */
const limited = weakMapMemoize((area: Rights, isDeleted: boolean, isBelowShare: boolean): Rights =>
  pickBy(area, (_, right) => !(isDeleted && right === 'objects.change_object') && !(isBelowShare && SHARING.has(right))),
);

/**
 * Several grants merge into a new object; a single one is passed on as it is, which keeps its
 * memoized identity.
 */
const union = (grants: Rights[]): Rights => (grants.length > 1 ? Object.assign({}, ...grants) : (grants[0] ?? NONE));

/** Tells what I may do with an object. The index must hold it already, with the folders above it. */
export const createRights = (
  { nodeId: places }: ObjectIndex,
  /** Root node → set. */
  roots: SetMap,
  permissions: Permissions,
  isForm: (sitrepType: string) => boolean,
) => {
  const hasAny = (path: NodeId[], mark: 'is_recycle_bin' | 'is_incident_shared_files') => path.some((node) => places[node]?.[mark]);
  // Being a key of roots is not enough: the set found there must name this very node as its
  // archive.
  const isArchive = (root?: NodeId | null) => root != null && roots[root]?.archiveNodeId === root;

  /** What lies in a recycle bin cannot be changed, and what lies in a shared folder is shared with it. */
  const granted = (owner: string, area: string | undefined, path: NodeId[]) => {
    const rights = permissions[owner]?.[area ?? ''];
    if (!rights) return NONE;
    // The first node of the path is left out: for [7, 3, 1] only 3 and 1 are tested, so a share on
    // 7 itself takes no sharing rights away.
    const isBelowShare = path.slice(1).some((node) => places[node]?.shared_with?.length);
    return limited(rights, hasAny(path, 'is_recycle_bin'), isBelowShare);
  };

  const sharedIn = ({ nodes = [], shared_with: shares = [] }: ObjectRecord) =>
    shares.flatMap(({ shared_with: target, role }): Rights[] => {
      const path = nodes.findLast(({ owner }) => owner === target)?.tree_path;
      if (!path || !permissions[target]) return [];
      // In a recycle bin even canedit falls back to the read-only area.
      const area = hasAny(path, 'is_recycle_bin') ? 'objShrWithRo' : SHARE_ROLES[role];
      return [granted(target, area, path)];
    });

  const own = ({ nodes = [], sitreptype }: ObjectRecord) =>
    nodes.map(({ owner, tree_path: path }) => {
      // The first match wins: a form that lies in an archive still gets formObjectsInShare.
      const area =
        (sitreptype && isForm(sitreptype) && 'formObjectsInShare') ||
        (owner && isArchive(path.at(-1)) && 'objectsInArchiveDefault') ||
        (hasAny(path, 'is_incident_shared_files') && 'objectsInIncResources') ||
        'objectsInShareDefault';
      return granted(owner, area, path);
    });

  return (object: ObjectRecord): Rights => {
    const owner = object.shared_by_info?.object_owner;
    const ownerArea = isArchive(object.parentNodeId) ? 'objectsInArchiveDefault' : 'objectsInShareDefault';
    const isSharedIn = owner && !permissions[owner]?.[ownerArea];
    return union(isSharedIn ? sharedIn(object) : own(object));
  };
};
