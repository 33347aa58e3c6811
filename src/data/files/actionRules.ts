import { state } from '../../store/access';
import { holds } from '../rights/mayDo';
import { setByJid, setByNodeId } from '../sets/selectors';
import type { LocalFile } from './fileUtils';
import { leadsToBin } from './isInBin';
import { QmObject } from './itemModels';
import type { ObjectEntry } from './objectIndex';
import { FOLDER } from './objectTypes';
import { indexedObjects } from './selectors';
import type { NodeId } from './types';

/** What can be done with a file towards a folder. */
export const ACTION = { COPY: 1, MOVE: 2, SHARE_EDIT: 3, SHARE_READ_ONLY: 4, SELECT: 5, UPLOAD: 6, PUBLISH: 7, UPDATE: 8 } as const;
export type Action = (typeof ACTION)[keyof typeof ACTION];
const { COPY, MOVE, SHARE_EDIT, SHARE_READ_ONLY, SELECT, PUBLISH, UPDATE } = ACTION;

/** An object at one of its places, one that the app has just made, or a file of this device. */
export type Subject = ObjectEntry | QmObject | LocalFile;

type Id = NodeId | null | undefined;
/** Node ids come as numbers and, from routes, as texts. */
const isSame = (a: Id, b: Id) => a != null && String(a) === String(b);

const isMade = (subject: Subject): subject is QmObject => subject instanceof QmObject;
const isFile = (subject: Subject): subject is LocalFile => !isMade(subject) && !('jid' in subject);

/** Everything that the rules know about one object and one folder. What the store does not know gives no right. */
export const getActionMeta = (subject: Subject, targetSetJid: string, targetNodeId: NodeId | undefined) => {
  const all = state();
  const index = indexedObjects(all);
  const { nodeId: places } = index;

  const sourceNodeId = 'nodeId' in subject ? (subject.nodeId as NodeId) : undefined;
  const source: Partial<ObjectEntry> = places.get(sourceNodeId) ?? {};
  const target: Partial<ObjectEntry> = places.get(targetNodeId) ?? {};
  const { tree_path: sourcePath = [], permissions: rights = {}, shared_with: shares = [], nodes = [] } = source;
  const lender = source.shared_by_info?.object_owner;

  const sourceRoot = sourcePath.at(-1);
  const sourceSet = setByNodeId(all, sourceRoot);
  const sourceJid = sourceSet?.jid;
  const sourceContainer = isSame(sourceRoot, sourceSet?.archiveNodeId) ? 'archive' : 'share';
  const targetRoot = target.tree_path?.at(-1) ?? targetNodeId;
  const targetContainer = isSame(targetRoot, setByJid(all, targetSetJid)?.archiveNodeId) ? 'archive' : 'share';

  const isRoot = isSame(targetRoot, targetNodeId);
  const mayFill = isRoot
    ? holds(all, targetSetJid, targetContainer, 'objects.change_container')
    : target.type === FOLDER && 'objects.change_object' in (target.permissions ?? {});

  const hasSameOwners = !lender || (lender === targetSetJid && lender === (target.shared_by_info?.object_owner ?? lender));
  const isOwned = !lender || (lender === source.owner && hasSameOwners);
  const isBelowShare = !isOwned && sourcePath.slice(1).some((node) => places.get(node)?.shared_with?.length);
  const belongsToTarget = source.owner === targetSetJid;
  const isDeleted = leadsToBin(sourcePath, index);
  const may = (action: string) => !isDeleted && `objects.${action}_object` in rights;
  const hasSameContainer = sourceContainer === targetContainer;

  return {
    file: isFile(subject) ? subject : undefined,
    model: isMade(subject) ? subject : undefined,
    fileJid: 'jid' in subject ? subject.jid : undefined,
    sourceNodeId,
    sourceJid,
    targetSetJid,
    targetNodeId,
    targetContainer,
    /** It lies in this container of the target already. */
    inContainer:
      hasSameContainer && (targetSetJid === sourceJid || targetSetJid === lender || shares.some((one) => one.shared_with === targetSetJid)),
    /** This place is the target's own, or the only one. */
    isSharedNode: belongsToTarget || nodes.length <= 1,
    inTargetNode: isSame(source.parentNodeId, targetNodeId),
    writableFrom: !!sourceJid && holds(all, sourceJid, sourceContainer, 'objects.change_container'),
    writableTarget: mayFill && !leadsToBin(target.tree_path ?? [], index),
    copyable: may('copy') && may('view'),
    shareable: may('share'),
    updatable: may('change'),
    movable: !isDeleted && !isBelowShare && (isOwned || (belongsToTarget && hasSameContainer) || (may('move') && may('delete'))),
  };
};
export type ActionMeta = ReturnType<typeof getActionMeta>;

const isThere = ({ inContainer, isSharedNode }: ActionMeta) => inContainer && isSharedNode;
const isNew = ({ file, model }: ActionMeta) => !!(file ?? model);
const mayShare = (meta: ActionMeta) => meta.shareable && !isThere(meta);

/** What a send may offer, in the order in which it is asked. */
const OFFERS: Partial<Record<Action, (meta: ActionMeta) => boolean>> = {
  [COPY]: (meta) => meta.copyable && meta.writableTarget && !isThere(meta),
  [MOVE]: ({ movable, writableTarget, writableFrom }) => movable && writableTarget && writableFrom,
  [SHARE_EDIT]: mayShare,
  [SHARE_READ_ONLY]: mayShare,
  [SELECT]: ({ inContainer }) => inContainer,
  [PUBLISH]: (meta) => meta.writableTarget && isNew(meta),
  [UPDATE]: (meta) => meta.updatable && isNew(meta),
};
export const isOffered = (meta: ActionMeta, action: Action) => !!OFFERS[action]?.(meta);

/** Offered actions that lead nowhere, because it is there already. */
export const isDisabled = ({ inContainer, isSharedNode }: ActionMeta, action: Action) =>
  inContainer && (action === SHARE_EDIT || action === SHARE_READ_ONLY || (action === MOVE && !isSharedNode));

const TRANSFERS: Action[] = [COPY, MOVE, SHARE_EDIT, SHARE_READ_ONLY];

/** What a menu offers. It shares only where something can also be put, and lets everything be selected that can be brought there. */
export const getActions = (
  subject: Subject,
  targetSetJid: string,
  targetNodeId: NodeId,
  wanted: Set<Action>,
): Partial<Record<Action, true>> => {
  const meta = getActionMeta(subject, targetSetJid, targetNodeId);
  const isOpen = (action: Action) =>
    isOffered(meta, action) && (meta.writableTarget || (action !== SHARE_EDIT && action !== SHARE_READ_ONLY));
  const isSelectable = () => meta.inContainer || meta.inTargetNode || TRANSFERS.some((action) => wanted.has(action) && isOpen(action));
  const offered = [...wanted].filter((action) => (action === SELECT ? isSelectable() : isOpen(action)));
  return Object.fromEntries(offered.map((action) => [action, true]));
};
