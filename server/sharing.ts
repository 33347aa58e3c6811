import { refuse } from './routing';
import { belongings, giveBack, home, isDeleted, lies, move, pushObject, specialFolder, spread, withdraw } from './tree';
import { nameOf, type Jid, type ObjectRecord, type SetRecord, type World } from './world';

const loansTo = (object: ObjectRecord, receiver: Jid) => object.shared_with.filter((one) => one.shared_with === receiver);
const requireLoan = (world: World, object: ObjectRecord, receiver: Jid) =>
  loansTo(object, receiver).length > 0 || refuse(`${object.name} is not shared with ${nameOf(world, receiver)}`);

/** Lets another set have an object. All that lies in it is shared with the same rights. */
export const lend = (world: World, object: ObjectRecord, { jid, type, rootNodeId }: SetRecord, role: string, folder = rootNodeId!) => {
  const { nodeId, owner } = home(object);
  for (const one of belongings(world, nodeId)) {
    one.shared_by_info = { object_owner: owner };
    if (loansTo(one, jid).length === 0) one.shared_with.push({ type, shared_with: jid, role, name: nameOf(world, jid) });
  }
  spread(world, nodeId, folder, (one) => one);
};

/** What the receivers of a shared object may do with it from now on. */
export const changeLoan = (world: World, object: ObjectRecord, receiver: Jid, role: string) => {
  requireLoan(world, object, receiver);
  for (const one of belongings(world, home(object).nodeId)) {
    for (const loan of loansTo(one, receiver)) loan.role = role;
    pushObject(world, one);
  }
};

/** Takes a shared object back. What others have put into a shared folder stays with their set. */
export const endLoan = (world: World, object: ObjectRecord, receiver: Jid) => {
  const { nodeId } = home(object);
  requireLoan(world, object, receiver);
  if (isDeleted(world, nodeId)) refuse(`${object.name} is deleted`);
  const lent = object.nodes.filter((one) => one.owner === receiver && one.nodeId !== nodeId);
  const own = new Set(belongings(world, nodeId));
  const others = lent.flatMap((one) => withdraw(world, one.nodeId)).filter((one) => !own.has(one.object));
  giveBack(world, others);
  for (const one of own) {
    one.shared_with = one.shared_with.filter((loan) => loan.shared_with !== receiver);
    if (one.shared_with.length === 0) one.shared_by_info = {};
    pushObject(world, one);
  }
};

/** Gives a group the folder of resources of its incident. */
export const lendResources = (world: World, group: SetRecord) => {
  const folder = specialFolder(world, world.sets.get(group.incident!)!.rootNodeId!, 'is_incident_shared_files');
  lend(world, world.placements.get(folder)!, group, 'readonly');
};

/** What has come into the resources of an incident in one set comes to all the others that have them. */
export const spreadResource = (world: World, object: ObjectRecord, folder: number) => {
  if (!lies(world, folder, 'is_incident_shared_files')) return;
  const { nodeId } = object.nodes.find(({ parentNodeId }) => parentNodeId === folder)!;
  for (const twin of world.placements.get(folder)!.nodes)
    if (!object.nodes.some(({ owner }) => owner === twin.owner)) spread(world, nodeId, twin.nodeId, (one) => one);
};

/** Puts an object into its owner's recycle bin. It leaves all other sets, and so does what lies in it. */
export const discard = (world: World, object: ObjectRecord) => {
  const { nodeId, parentNodeId, tree_path } = home(object);
  // A deletion whose answer was lost comes again.
  if (isDeleted(world, nodeId)) return;
  const elsewhere = belongings(world, nodeId).flatMap(({ nodes }) => nodes.filter((one) => !one.tree_path.includes(nodeId)));
  const lent = elsewhere.flatMap((one) => (world.placements.has(one.nodeId) ? withdraw(world, one.nodeId) : []));
  world.withdrawn.set(nodeId, lent);
  world.deletedFrom.set(nodeId, parentNodeId);
  move(world, nodeId, specialFolder(world, tree_path.at(-1)!, 'is_recycle_bin'));
};

/** Takes an object out of the bin, and gives it back to the sets that it has left. */
export const restore = (world: World, object: ObjectRecord) => {
  const { nodeId, tree_path } = home(object);
  if (!isDeleted(world, nodeId)) refuse(`${object.name} is not deleted`);
  const before = world.deletedFrom.get(nodeId) ?? 0;
  // Its folder may be gone by now.
  move(world, nodeId, world.placements.has(before) && !isDeleted(world, before) ? before : tree_path.at(-1)!);
  giveBack(world, world.withdrawn.get(nodeId) ?? []);
  world.withdrawn.delete(nodeId);
};
