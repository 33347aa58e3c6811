import { item, publish, retract, sessionsOf } from './push';
import { holds, isCleared, mayTouch } from './roles';
import { refuse } from './routing';
import { createObject, kindOf, now, place, type Jid, type Placed, type ObjectRecord, type Placement, type World } from './world';
import { element, type Xml } from './xml';

const placementAt = (world: World, node: number) => world.placements.get(node)?.nodes.find(({ nodeId }) => nodeId === node);

/** The set and the container that a node belongs to. */
const containerOf = (world: World, node: number) => {
  const root = placementAt(world, node)?.tree_path.at(-1) ?? node;
  for (const { jid, rootNodeId, archiveNodeId } of world.sets.values()) {
    if (rootNodeId === root) return { owner: jid, container: 'share' as const };
    if (archiveNodeId === root) return { owner: jid, container: 'archive' as const };
  }
  return refuse('There is no such folder');
};

/** What clients read from an element of its own; the rest travels together. */
const TEXTS = [
  ...['name', 'type', 'uri', 'thumbnail', 'created', 'creator', 'modified', 'modified_by', 'sitreptype', 'sitrep_status'],
  ...['latitude', 'longitude', 'min_required_clearance_level', 'version', 'bookmark_url'],
];
const FLAGS = ['mappable', 'is_inbox', 'is_recycle_bin', 'is_incident_shared_files', 'is_gms_folder', 'is_default_map'];
const RECORDS = {
  nodes: 'nodes',
  shared_with: 'shared_with_info',
  shared_by_info: 'shared_by_info',
  gms_data: 'gms_data',
  rapidsos_data: 'rapidsos_data',
};

const objectElement = ({ jid, protected: isProtected, ...object }: ObjectRecord) => {
  const known = new Set([...TEXTS, ...FLAGS, ...Object.keys(RECORDS)]);
  const extra = Object.fromEntries(Object.entries(object).filter(([field]) => !known.has(field)));
  return element(
    'object',
    { id: jid, protected: isProtected ? 'True' : 'False' },
    ...TEXTS.map((field) => (object[field] == null ? null : element(field, {}, String(object[field])))),
    ...FLAGS.map((field) => element(field, {}, object[field] ? 'True' : 'False')),
    ...Object.entries(RECORDS).map(([field, name]) => (object[field] ? element(name, {}, JSON.stringify(object[field])) : null)),
    element('extradata', {}, JSON.stringify(extra)),
  );
};

/** Everybody who sees what lies at a node. */
const readersOf = (world: World, node: number) => {
  const { owner, container } = containerOf(world, node);
  const object = world.placements.get(node)!;
  return [owner, ...(world.members.get(owner)?.keys() ?? [])].filter(
    (user) => holds(world, user, owner, container, 'objects.view_container') && isCleared(world, user, object),
  );
};

/** Everybody who sees one of an object's places. */
export const viewersOf = (world: World, { nodes }: ObjectRecord) => new Set(nodes.flatMap(({ nodeId }) => readersOf(world, nodeId)));

const tell = (world: World, node: number, news: Xml, readers = readersOf(world, node)) => {
  const { owner, container } = containerOf(world, node);
  world.changes.get(owner)!.file = now();
  publish(sessionsOf(world, readers), `${kindOf(owner)}:${owner}:objects?type=${container}`, news);
};

/** Shows an object as it stands to everybody who sees one of its places. */
export const pushObject = (world: World, object: ObjectRecord) => {
  const roots = new Map(object.nodes.map(({ nodeId, tree_path }) => [tree_path.at(-1), nodeId]));
  for (const node of roots.values()) tell(world, node, item(object.jid, objectElement(object)));
};

export const change = (world: World, object: ObjectRecord, user: Jid, fields: Partial<ObjectRecord>) => {
  Object.assign(object, fields, { modified: now(), modified_by: user });
  pushObject(world, object);
};

/** Gives a file another level. Whose own is lower loses it. */
export const classify = (world: World, object: ObjectRecord, user: Jid, level: number) => {
  const before = object.nodes.map(({ nodeId }) => ({ nodeId, readers: readersOf(world, nodeId) }));
  change(world, object, user, { min_required_clearance_level: level });
  for (const { nodeId, readers } of before) {
    const lower = readers.filter((reader) => !isCleared(world, reader, object));
    tell(world, nodeId, retract(nodeId), lower);
  }
};

const childrenOf = (world: World, node: number): number[] => world.folders.get(node) ?? [];

export const lies = (world: World, node: number, mark: 'is_recycle_bin' | 'is_incident_shared_files') =>
  !!placementAt(world, node)?.tree_path.some((above) => world.placements.get(above)?.[mark]);

export const isDeleted = (world: World, node: number) => lies(world, node, 'is_recycle_bin');

/** Lays what is at a node, with all below it, into a folder: the same objects once more, or copies of them. */
export const spread = (world: World, node: number, folder: number, from: (object: ObjectRecord) => ObjectRecord) => {
  const object = from(world.placements.get(node)!);
  const inside = childrenOf(world, node).slice();
  const placed = place(world, object, containerOf(world, folder).owner, folder);
  pushObject(world, object);
  for (const child of inside) spread(world, child, placed, from);
  return object;
};

export const copied =
  (world: World, user: Jid) =>
  ({ jid, nodes: _nodes, shared_with: _shares, shared_by_info: _lender, ...fields }: ObjectRecord) => {
    const copy = createObject(world, { ...fields, created: now(), modified: now(), modified_by: user }, user);
    const people = world.teamLists.get(jid);
    if (people) world.teamLists.set(copy.jid, new Map(people));
    return copy;
  };

/** The place where an object lies with its owner. */
export const home = ({ nodes, shared_by_info }: ObjectRecord) =>
  nodes.find(({ owner }) => owner === shared_by_info.object_owner) ?? nodes[0];

/** What is at home at a node or below it, without what others have lent. */
export const belongings = (world: World, node: number): ObjectRecord[] => {
  const object = world.placements.get(node)!;
  const inside = childrenOf(world, node).flatMap((child) => belongings(world, child));
  return home(object).nodeId === node ? [object, ...inside] : inside;
};

const detach = (world: World, node: number) => {
  const siblings = childrenOf(world, placementAt(world, node)!.parentNodeId);
  siblings.splice(siblings.indexOf(node), 1);
};

/** Takes one place away, with all that lies below it, and gives what lay where, the upper ones first. */
export const withdraw = (world: World, node: number): Placed[] => {
  tell(world, node, retract(node));
  const [object, placement] = [world.placements.get(node)!, placementAt(world, node)!];
  const below = childrenOf(world, node)
    .slice()
    .flatMap((child) => withdraw(world, child));
  detach(world, node);
  object.nodes = object.nodes.filter((one) => one !== placement);
  world.placements.delete(node);
  world.folders.delete(node);
  return [{ object, placement }, ...below];
};

/** Each comes into its old folder, or into its set's root when that is gone. What has been deleted for good stays away. */
export const giveBack = (world: World, places: Placed[]) => {
  for (const { object, placement } of places) {
    const { nodeId, parentNodeId, owner, tree_path } = placement;
    if (!world.objects.has(object.jid)) continue;
    place(world, object, owner, world.placements.has(parentNodeId) ? parentNodeId : tree_path.at(-1)!, nodeId);
    pushObject(world, object);
  }
};

const isNowhere = ({ object }: Placed) => object.nodes.length === 0;

/** Takes a place away for good. An object without a place is gone. */
export const remove = (world: World, node: number) => {
  const gone = withdraw(world, node);
  const lent = gone.flatMap(({ placement }) => world.withdrawn.get(placement.nodeId) ?? []);
  for (const { placement } of gone) world.withdrawn.delete(placement.nodeId);
  for (const { object } of [...gone, ...lent].filter(isNowhere)) world.objects.delete(object.jid);
};

/** Within one set a place keeps its number; elsewhere the object gets a new one. */
export const move = (world: World, node: number, folder: number) => {
  const placement = placementAt(world, node)!;
  const above = placementAt(world, folder)?.tree_path ?? [folder];
  if (above.includes(node)) refuse('A folder cannot lie in itself');
  const { owner } = containerOf(world, folder);
  if (owner !== placement.owner) {
    for (const { shared_by_info: lender } of belongings(world, node)) if (lender.object_owner) lender.object_owner = owner;
    spread(world, node, folder, (object) => object);
    return remove(world, node);
  }
  detach(world, node);
  placement.parentNodeId = folder;
  world.folders.set(folder, [...childrenOf(world, folder), node]);
  const settle = (moved: Placement, path: number[]) => {
    moved.tree_path = [moved.nodeId, ...path];
    pushObject(world, world.placements.get(moved.nodeId)!);
    for (const child of childrenOf(world, moved.nodeId)) settle(placementAt(world, child)!, moved.tree_path);
  };
  settle(placement, above);
};

/** The special folders of a container lie directly in its root. */
export const specialFolder = (world: World, root: number, mark: 'is_inbox' | 'is_recycle_bin' | 'is_incident_shared_files') =>
  childrenOf(world, root).find((node) => world.placements.get(node)![mark]) ?? refuse('There is no such folder');

/** A folder into which the user may put something. */
export const openFolder = (world: World, user: Jid, node: number) => {
  const { owner, container } = containerOf(world, node);
  const folder = world.placements.get(node);
  const mayChange = folder
    ? folder.type === 'folder' && !isDeleted(world, node) && mayTouch(world, user, folder, 'change_object')
    : holds(world, user, owner, container, 'objects.change_container');
  return mayChange ? node : refuse('You may not put anything here');
};

/** The object at a node with which the user may do this. */
export const objectAt = (world: World, user: Jid, node: number, action: string) => {
  const object = world.placements.get(node);
  if (!object || !mayTouch(world, user, object, 'view_object')) return refuse('There is no such file');
  return mayTouch(world, user, object, action) ? object : refuse(`You may not do this with ${object.name}`);
};

/** The same by the object's own name. */
export const objectFor = (world: World, user: Jid, jid: Jid, action: string) =>
  objectAt(world, user, world.objects.get(jid)?.nodes[0]?.nodeId ?? 0, action);
