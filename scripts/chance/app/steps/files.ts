/*
 * Random steps of somebody who works with files. Each step picks a target from the present state
 * of the store, starts a request without waiting for its end, and returns a sentence that tells
 * what it does, or undefined when nothing suits. New things get their place from folderFor, while
 * many changes to existing ones go through fileFor, which filters by right and by bin. Words that
 * a change frees or puts in a second place go to release before the request starts, so that order
 * has to stay.
 */
import { getGeotagParams, HAS_LOCATION_MAPPED, NO_GEOTAG } from '../../../../src/camera/geotag';
import { ACTION, getActions, type Action } from '../../../../src/data/files/actionRules';
import { FileSystem } from '../../../../src/data/files/fileSystem';
import { leadsToBin } from '../../../../src/data/files/isInBin';
import { Bookmark, type QmObject } from '../../../../src/data/files/itemModels';
import type { ObjectEntry } from '../../../../src/data/files/objectIndex';
import { objectDelete, objectMeta, objectRestore } from '../../../../src/data/files/objects';
import { BOOKMARK, BookmarkType, FOLDER, QM_RAPID_SOS } from '../../../../src/data/files/objectTypes';
import { publishOnce } from '../../../../src/data/files/published';
import { objectClearance, objectDuplicate, objectShareRole, objectUnshare } from '../../../../src/data/files/requests';
import { indexedObjects } from '../../../../src/data/files/selectors';
import { SharingType } from '../../../../src/data/files/sharing';
import type { NodeId } from '../../../../src/data/files/types';
import { holds } from '../../../../src/data/rights/mayDo';
import { setByJid } from '../../../../src/data/sets/selectors';
import { myLocation } from '../../../../src/data/sets/workspaceSelectors';
import { attempt } from '../../../../src/data/transfers/failure';
import { queueNewFile } from '../../../../src/data/transfers/newFile';
import { spacesOf } from '../../../../src/files/spaces';
import { canBringAnywhere } from '../../../../src/files/targets';
import { pickedAddress } from '../../../../src/platform/browserFiles';
import { dispatch, state } from '../../../../src/store/access';
import { insistently, nameOf, type Hand, type Step } from '../hand';

/**
 * Goes by node and not by object: one that stands in three places gives up to three entries, each
 * with its own tree_path and permissions. A node that the index does not know drops out through
 * the empty array.
 */
const entries = () =>
  state()
    .objects.keys()
    .flatMap((jid) => {
      const index = indexedObjects(state());
      return (state().objects.get(jid)?.nodes ?? []).flatMap(({ nodeId }) => index.nodeId.get(nodeId) ?? []);
    });
/**
 * Looks only whether the key is there, whatever its value, so 'change' asks for the key
 * objects.change_object. An entry without permissions has no right at all.
 */
const may = (right: string) => (entry: ObjectEntry) => `objects.${right}_object` in (entry.permissions ?? {});
const isDeleted = ({ tree_path }: ObjectEntry) => leadsToBin(tree_path, indexedObjects(state()));
/**
 * This is not about who the owner is. It keeps the steps away from entries that are still pending,
 * from protected ones and from the fixed containers such as the bin and the inbox.
 */
const isOwn = (entry: ObjectEntry) =>
  !entry.pending && !entry.protected && !entry.is_recycle_bin && !entry.is_inbox && !entry.is_incident_shared_files;

/**
 * The state of the bin has to match exactly: by default only entries outside it count, and with
 * inBin true only those in it. The steps that call this check for undefined, which they get when
 * no entry passes the four tests.
 */
export const fileFor = ({ pick }: Hand, right: string, isMeant: (entry: ObjectEntry) => boolean = () => true, inBin = false) =>
  pick(entries().filter((entry) => isOwn(entry) && may(right)(entry) && isMeant(entry) && isDeleted(entry) === inBin));

/** A container that I can fill, or a folder in it. */
export const folderFor = ({ pick, random }: Hand) => {
  // The right to publish is asked for the space here and for each folder again below, so whichever
  // becomes the parent node has passed the test itself.
  const space = pick(spacesOf(state()).filter(({ set, nodeId }) => FileSystem.canPublishTo(set.jid, nodeId)));
  if (!space) return undefined;
  // The last id in tree_path is the direct parent, so only folders right under the space count.
  // Deeper ones stay out.
  const inside = entries().filter(
    (entry) => entry.type === FOLDER && entry.tree_path.at(-1) === space.nodeId && FileSystem.canPublishTo(space.set.jid, entry.nodeId),
  );
  // A draw of 0.3 goes for a folder and one of 0.7 for the space itself. A space without a
  // suitable folder also ends up as its own parent node, by the fallback below.
  const folder = random() < 0.4 ? pick(inside) : undefined;
  const container = space.isArchive ? ('archive' as const) : ('share' as const);
  return {
    setJid: space.set.jid,
    containerType: container,
    parentNode: folder?.nodeId ?? space.nodeId,
    name: folder ? `${folder.name} of ${space.name}` : space.name,
  };
};

/** Where the words stand that are written into a report. */
export const textOf = (name?: string) => `report ${name}`;

/** What is written about a file, or in it, goes with it, or is there once more. */
const releaseAll = ({ release }: Hand, file: ObjectEntry) => {
  // Looks for the id anywhere in tree_path, so this finds what lies at any depth below a folder.
  // For a plain file nothing is found and only its own words are released.
  const inside = entries().filter(({ tree_path }) => tree_path.includes(file.nodeId));
  // Three things per object: its name as a word, the key under which its name stands, and the key
  // for the text of a report by that name.
  for (const { name, jid } of [file, ...inside]) [name, nameOf(jid), textOf(name)].forEach(release);
};

const upload: Step = (hand) => {
  const folder = folderFor(hand);
  if (!folder) return undefined;
  // The name is also the content of the file, which makes name.length the right size in bytes as
  // long as the word is plain ASCII.
  const name = `${hand.word(true)}.txt`;
  // The readable name is only for the sentence. What remains, setJid, containerType and
  // parentNode, goes into the queue as it is.
  const { name: folderName, ...place } = folder;
  queueNewFile({ ...place, file: { name, uri: pickedAddress(new File([name], name)), size: name.length, type: 'text/plain' } });
  return `uploads ${name} to ${folderName}`;
};

/** The head of a picture of one point; nobody looks at the rest. */
const PICTURE = 'GIF89a\x01\0\x01\0';

const photograph: Step = (hand) => {
  const folder = folderFor(hand);
  if (!folder) return undefined;
  const name = `${hand.word(true)}.jpg`;
  const position = myLocation(state());
  // Without a choice in the settings the location counts as mapped, and without a known position
  // the photo gets no geotag whatever the settings say.
  const { coords, mappable } = position ? getGeotagParams(state().geotagSettings ?? HAS_LOCATION_MAPPED, position) : NO_GEOTAG;
  const { name: folderName, ...place } = folder;
  // All characters of PICTURE are below 128, so its 10 characters become 10 bytes and the size
  // agrees with the content.
  const file = { name, uri: pickedAddress(new File([PICTURE], name)), size: PICTURE.length, type: 'image/jpeg' };
  // The mappable flag travels only together with coordinates; without them the whole field stays
  // undefined.
  queueNewFile({ ...place, file, coords: coords ? { ...coords, mappable } : undefined });
  return `photographs ${name}${coords ? ` at ${coords.lat}, ${coords.lon}` : ''} for ${folderName}`;
};

const create: Step = (hand) => {
  const folder = folderFor(hand);
  if (!folder) return undefined;
  const name = hand.word(false);
  const { name: folderName, ...place } = folder;
  // Made once, outside the function that is tried again, so that all tries go through the same
  // publisher. Making it inside would give each try one of its own.
  const publish = publishOnce({ type: FOLDER, ...place });
  void insistently(attempt(() => publish(name)));
  return `makes the folder "${name}" in ${folderName}`;
};

const rename: Step = (hand) => {
  const file = fileFor(hand, 'change');
  if (!file) return undefined;
  // The old name is released before the new word is drawn under the key of this object, and both
  // happen before the request goes out.
  hand.release(file.name);
  const name = hand.word(false, nameOf(file.jid));
  void insistently(objectMeta(file.jid, { name }));
  return `renames "${file.name}" to "${name}"`;
};

/**
 * Makes one step per action. The folder is drawn first, and getActions then judges each entry
 * against that very destination, so what may be brought depends on where it would go.
 */
const bring =
  (action: Action, verb: string): Step =>
  (hand) => {
    const folder = folderFor(hand);
    const file =
      folder &&
      hand.pick(
        entries().filter((entry) => isOwn(entry) && getActions(entry, folder.setJid, folder.parentNode, new Set([action]))[action]),
      );
    // A folder cannot go into something below itself: if the destination has the file's node in
    // its tree_path, the step gives up. Without a folder there is no file either, so the first
    // test ends the step before folder.parentNode is read.
    if (!file || indexedObjects(state()).nodeId.get(folder.parentNode)?.tree_path.includes(file.nodeId)) return undefined;
    // Of the four actions only the copy makes the names, and the texts inside, appear a second
    // time.
    if (action === ACTION.COPY) releaseAll(hand, file);
    // The last function answers any question about the action with the same one for all, so nobody
    // has to choose in a window.
    void FileSystem.send(folder.setJid, folder.parentNode, [file], new Set([action]), {}, () => ({ action, forAll: true }));
    return `${verb} "${file.name}" to ${folder.name}`;
  };

const duplicate: Step = (hand) => {
  // Only what lies directly in the archive node of its owner counts as archived. An entry in a
  // folder of the archive has that folder as its last id, and is asked for the right on the share.
  const isArchived = ({ owner, tree_path }: ObjectEntry) => tree_path.at(-1) === setByJid(state(), owner)?.archiveNodeId;
  const mayFill = (entry: ObjectEntry) => holds(state(), entry.owner, isArchived(entry) ? 'archive' : 'share', 'objects.change_container');
  const file = fileFor(hand, 'change', (entry) => entry.type !== FOLDER && mayFill(entry));
  // The server has to offer the duplicate action as well; the right on the file alone is not
  // enough.
  if (!file || !state().capabilities.Objects?.Actions.Duplicate) return undefined;
  releaseAll(hand, file);
  void dispatch(attempt(() => objectDuplicate(file.nodeId)));
  return `duplicates "${file.name}" of ${file.owner}`;
};

const locate: Step = (hand) => {
  const file = fileFor(hand, 'change', ({ type }) => type !== FOLDER && type !== QM_RAPID_SOS);
  if (!file) return undefined;
  // A draw divided by 50 adds at most 0.02 degrees: 0.5 gives longitude 4.91 and latitude 52.38.
  // All places so lie within one small area.
  const place = { longitude: 4.9 + hand.random() / 50, latitude: 52.37 + hand.random() / 50, mappable: true };
  // Only a file that has both coordinates can have just its flag turned, and then in half of the
  // cases. Otherwise it gets the new place, which also puts it on the map.
  const change = file.latitude && file.longitude && hand.random() < 0.5 ? { mappable: !file.mappable } : place;
  void dispatch(objectMeta(file.jid, change));
  return `has "${file.name}" on the map: ${JSON.stringify(change)}`;
};

const classify: Step = (hand) => {
  // A missing level counts as 0, and somebody at level 0 has nothing to give, so the step ends
  // below.
  const own = Number(state().users[state().me]?.clearance_level ?? 0);
  const file = fileFor(hand, 'change_permissions_on', ({ type }) => type !== FOLDER);
  if (!file || own === 0) return undefined;
  // The added 1 lets the own level take part: with level 3 a draw of 0.9 gives 3.6 and so 3, and a
  // draw of 0.2 gives 0. The result does not go above the own level.
  const level = Math.floor(hand.random() * (own + 1));
  void dispatch(attempt(() => objectClearance(file.jid, level)));
  return `gives "${file.name}" of ${file.owner} the level ${level}`;
};

/** A link as its window makes it, anew or of one that is there. */
const linkTo = (hand: Hand, name: string, file?: ObjectEntry) => {
  // The permissions run from 0 to 7, since a draw below 1 times 8 is rounded down.
  const params = { display: hand.random() < 0.5 ? 1 : 0, permissions: Math.floor(hand.random() * 8) };
  const address = `https://${hand.word(false, file && `address of ${file.jid}`)}.test/`;
  // With a file its jid and node go along, so the model stands for the link that is there. Without
  // one both are undefined and the model is a new link.
  return new Bookmark(file?.jid, name, undefined, address, hand.pick(Object.values(BookmarkType))!, params, undefined, file?.nodeId);
};
export const sendModel = (setJid: string, nodeId: NodeId, model: QmObject, action: Action) =>
  insistently(async () => {
    // Starts as false again for each try. The send tells of success only through onSuccess, so
    // this flag is what lets a try report whether it has saved.
    let isSaved = false;
    // Somebody may have renamed it between two tries.
    model.name = state().objects.get(model.jid ?? '')?.name ?? model.name;
    const onSuccess = () => void (isSaved = true);
    await FileSystem.send(setJid, nodeId, [model], new Set([action]), { onSuccess }, () => ({ action, forAll: true }));
    return isSaved;
  });

const link: Step = (hand) => {
  const folder = folderFor(hand);
  if (!folder) return undefined;
  const made = linkTo(hand, hand.word(false));
  void sendModel(folder.setJid, folder.parentNode, made, ACTION.PUBLISH);
  return `makes the link "${made.name}" to ${made.url} in ${folder.name}`;
};
const relink: Step = (hand) => {
  const file = fileFor(hand, 'change', ({ type }) => type === BOOKMARK);
  if (!file) return undefined;
  // The old address is free before linkTo draws the next one under the key of the same object.
  hand.release(file.bookmark_url ?? '');
  const changed = linkTo(hand, file.name, file);
  // An update is sent to the node of the link itself, where a new link is sent to its parent node.
  void sendModel(file.owner, file.nodeId, changed, ACTION.UPDATE);
  return `has "${file.name}" lead to ${changed.url}`;
};

const changeShare: Step = ({ pick }) => {
  // A share that is there is not enough: the entry must also allow one of the two share actions in
  // some place.
  const hasSettings = (entry: ObjectEntry) => canBringAnywhere(entry, [ACTION.SHARE_EDIT, ACTION.SHARE_READ_ONLY]);
  const file = pick(entries().filter((entry) => isOwn(entry) && entry.shared_with?.length && hasSettings(entry)));
  const share = file && pick(file.shared_with!);
  if (!share) return undefined;
  // Whatever the role is, the new one differs: CAN_EDIT becomes READ_ONLY, and everything else
  // becomes CAN_EDIT.
  const role = share.role === SharingType.CAN_EDIT ? SharingType.READ_ONLY : SharingType.CAN_EDIT;
  void dispatch(attempt(() => objectShareRole(file.jid, share.shared_with, role)));
  return `shares "${file.name}" with ${share.name} as ${role}`;
};
const unshare: Step = ({ pick }) => {
  // Here the right break_share decides alone, without the test of isOwn that changeShare makes.
  const file = pick(entries().filter((entry) => may('break_share')(entry) && entry.shared_with?.length));
  const share = file && pick(file.shared_with!);
  if (!share) return undefined;
  void dispatch(attempt(() => objectUnshare(file.jid, share.shared_with)));
  return `ends the share of "${file.name}" with ${share.name}`;
};

const remove: Step = (hand) => {
  const file = fileFor(hand, 'delete');
  if (!file) return undefined;
  // Nothing is released here, because the object can still come back from the bin under its name.
  // The step that deletes for good does release its words.
  void dispatch(objectDelete([file.jid]));
  return `deletes "${file.name}" of ${file.owner}`;
};
const destroy: Step = (hand) => {
  // The undefined keeps the default test, which accepts each entry, so that the last argument can
  // ask for what is in the bin.
  const file = fileFor(hand, 'hard_delete', undefined, true);
  if (!file) return undefined;
  // Has to come before the request, since it reads from the store what lies inside the file.
  releaseAll(hand, file);
  void dispatch(objectDelete([file.jid], true));
  return `deletes "${file.name}" of ${file.owner} for good`;
};
const restore: Step = (hand) => {
  const file = fileFor(hand, 'restore', undefined, true);
  if (!file) return undefined;
  void dispatch(objectRestore([file.jid]));
  return `restores "${file.name}" of ${file.owner}`;
};

/**
 * An even draw takes a step that stands here twice, such as upload, twice as often.
 */
export const files: Step[] = [
  upload,
  upload,
  photograph,
  create,
  link,
  relink,
  rename,
  locate,
  classify,
  duplicate,
  bring(ACTION.MOVE, 'moves'),
  bring(ACTION.COPY, 'copies'),
  bring(ACTION.SHARE_EDIT, 'shares'),
  bring(ACTION.SHARE_READ_ONLY, 'lends'),
  changeShare,
  unshare,
  remove,
  destroy,
  restore,
];
