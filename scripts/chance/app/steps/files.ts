import { ACTION, getActions, type Action } from '../../../../src/data/files/actionRules';
import { FileSystem } from '../../../../src/data/files/fileSystem';
import type { ObjectEntry } from '../../../../src/data/files/objectIndex';
import { objectDelete, objectMeta, objectRestore } from '../../../../src/data/files/objects';
import { FOLDER } from '../../../../src/data/files/objectTypes';
import { publishOnce } from '../../../../src/data/files/published';
import { objectUnshare } from '../../../../src/data/files/requests';
import { indexedObjects } from '../../../../src/data/files/selectors';
import { leadsToBin } from '../../../../src/data/files/isInBin';
import { attempt } from '../../../../src/data/transfers/failure';
import { queueNewFile } from '../../../../src/data/transfers/newFile';
import { pickedAddress } from '../../../../src/platform/browserFiles';
import { dispatch, state } from '../../../../src/store/access';
import { spacesOf } from '../../../../src/files/spaces';
import { insistently, type Hand, type Step } from '../hand';

const entries = () =>
  state()
    .objects.keys()
    .flatMap((jid) => {
      const index = indexedObjects(state());
      return (state().objects.get(jid)?.nodes ?? []).flatMap(({ nodeId }) => index.nodeId.get(nodeId) ?? []);
    });
const may = (right: string) => (entry: ObjectEntry) => `objects.${right}_object` in (entry.permissions ?? {});
const isDeleted = ({ tree_path }: ObjectEntry) => leadsToBin(tree_path, indexedObjects(state()));
const isOwn = (entry: ObjectEntry) =>
  !entry.pending && !entry.protected && !entry.is_recycle_bin && !entry.is_inbox && !entry.is_incident_shared_files;

export const fileFor = ({ pick }: Hand, right: string, type?: string, inBin = false) =>
  pick(entries().filter((entry) => isOwn(entry) && may(right)(entry) && (!type || entry.type === type) && isDeleted(entry) === inBin));

/** A container that I can fill, or a folder in it. */
export const folderFor = ({ pick, random }: Hand) => {
  const space = pick(spacesOf(state()).filter(({ set, nodeId }) => FileSystem.canPublishTo(set.jid, nodeId)));
  if (!space) return undefined;
  const inside = entries().filter(
    (entry) => entry.type === FOLDER && entry.tree_path.at(-1) === space.nodeId && FileSystem.canPublishTo(space.set.jid, entry.nodeId),
  );
  const folder = random() < 0.4 ? pick(inside) : undefined;
  const container = space.isArchive ? ('archive' as const) : ('share' as const);
  return {
    setJid: space.set.jid,
    containerType: container,
    parentNode: folder?.nodeId ?? space.nodeId,
    name: folder ? `${folder.name} of ${space.name}` : space.name,
  };
};

const placeOf = (jid: string) => `name of ${jid}`;
/** Where the words stand that are written into a report. */
export const textOf = (name?: string) => `report ${name}`;

const upload: Step = (hand) => {
  const folder = folderFor(hand);
  if (!folder) return undefined;
  const name = `${hand.word(true)}.txt`;
  const { name: folderName, ...place } = folder;
  queueNewFile({ ...place, file: { name, uri: pickedAddress(new File([name], name)), size: name.length, type: 'text/plain' } });
  return `uploads ${name} to ${folderName}`;
};

const create: Step = (hand) => {
  const folder = folderFor(hand);
  if (!folder) return undefined;
  const name = hand.word(false);
  const { name: folderName, ...place } = folder;
  void insistently(attempt(publishOnce({ type: FOLDER, name, ...place })));
  return `makes the folder "${name}" in ${folderName}`;
};

const rename: Step = (hand) => {
  const file = fileFor(hand, 'change');
  if (!file) return undefined;
  hand.release(file.name);
  const name = hand.word(false, placeOf(file.jid));
  void insistently(objectMeta(file.jid, { name }));
  return `renames "${file.name}" to "${name}"`;
};

const bring =
  (action: Action, verb: string): Step =>
  (hand) => {
    const folder = folderFor(hand);
    const file =
      folder &&
      hand.pick(
        entries().filter((entry) => isOwn(entry) && getActions(entry, folder.setJid, folder.parentNode, new Set([action]))[action]),
      );
    if (!file || indexedObjects(state()).nodeId.get(folder.parentNode)?.tree_path.includes(file.nodeId)) return undefined;
    if (action === ACTION.COPY) {
      const inside = entries().filter(({ tree_path }) => tree_path.includes(file.nodeId));
      for (const { name, jid } of [file, ...inside]) [name, placeOf(jid), textOf(name)].forEach(hand.release);
    }
    void FileSystem.send(folder.setJid, folder.parentNode, [file], new Set([action]), {}, () => ({ action, forAll: true }));
    return `${verb} "${file.name}" to ${folder.name}`;
  };

const unshare: Step = ({ pick }) => {
  const file = pick(entries().filter((entry) => may('break_share')(entry) && entry.shared_with?.length));
  const share = file && pick(file.shared_with!);
  if (!share) return undefined;
  void dispatch(attempt(() => objectUnshare(file.jid, share.shared_with)));
  return `ends the share of "${file.name}" with ${share.name}`;
};

const remove: Step = (hand) => {
  const file = fileFor(hand, 'delete');
  if (!file) return undefined;
  void dispatch(objectDelete([file.jid]));
  return `deletes "${file.name}" of ${file.owner}`;
};
const restore: Step = (hand) => {
  const file = fileFor(hand, 'restore', undefined, true);
  if (!file) return undefined;
  void dispatch(objectRestore([file.jid]));
  return `restores "${file.name}" of ${file.owner}`;
};

export const files: Step[] = [
  upload,
  upload,
  create,
  rename,
  bring(ACTION.MOVE, 'moves'),
  bring(ACTION.COPY, 'copies'),
  bring(ACTION.SHARE_EDIT, 'shares'),
  bring(ACTION.SHARE_READ_ONLY, 'lends'),
  unshare,
  remove,
  restore,
];
