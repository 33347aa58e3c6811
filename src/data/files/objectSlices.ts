/*
 * Holds what the store knows of objects and of the containers they lie in: the records, how far
 * each container is loaded, its cursors, and a count of lost connections. The slices share no data
 * but answer some of the same actions: a finished load marks a container as completed and moves
 * its cursors, and CLEAR_STATE resets all four. The functions at the end build the actions.
 */
import { LargeMap } from '../../core/largeMap';
import { mapValues } from '../../core/utils';
import { slice } from '../../store/slice';
import type { Sitrep } from '../reports/slices';
import { withoutLeft, type MyAffiliationAction } from '../sets/records';
import type { ContainerCursors, ContainerState, ObjectMap, ObjectRecord, RetractedNode } from './types';

// How far a container's content is loaded; one without a state is not.
export const LOAD_ERROR = -100;
export const LOAD_PENDING = 0;
/**
 * The one state that SET_UNLOADED_OBJECTS turns into LOAD_ERROR.
 */
export const LOAD_REQUESTED = 100;
export const LOAD_COMPLETED = 200;

/** Ends the key of a set's archive; the set's own JID is the key of its share container. */
export const ARCHIVE_KEY = '/archive';

type Rights = Record<string, Record<string, unknown>>;

type ObjectAction =
  | { type: 'OBJECT_READ'; payload: { id: string } }
  | { type: 'OBJECT_UNREAD'; payload: { id: string } }
  | { type: 'UPDATE_OBJECTS'; objects: ObjectMap }
  | { type: 'UPDATE_OBJECT_RIGHTS'; rights: Rights }
  | { type: 'RETRACT_NODES'; payload: { nodes: RetractedNode[] } }
  | { type: 'SET_SITREP'; sitrep: Sitrep };

type ContainerAction =
  | { type: 'SET_LOADING_OBJECTS'; payload: Record<string, number> }
  | { type: 'SET_LOADED_OBJECTS'; payload: Record<string, string> }
  | { type: 'SET_UNLOADED_OBJECTS'; payload: string[] }
  | { type: 'SET_CONTAINER_NOTIFICATION_CURSOR'; data: { id: string; cursor: string } }
  | { type: 'SET_CONTAINER_STATE'; data: { containers: ContainerState } }
  | { type: 'CLEAR_NEW_MESSAGES'; jids: string[]; now: string }
  | { type: 'CLEAR_ALL_NEW_MESSAGES'; now: string }
  | { type: 'UNSYNC_STATE' }
  | MyAffiliationAction;

const empty = () => ({});

const withRead = (objects: LargeMap<ObjectRecord>, id: string, _read: boolean) =>
  objects.update([id], (_, object) => ({ ...object, _read }) as ObjectRecord);

/**
 * An entry carries the node's ID, then the object's JID and the owner whose share goes with the
 * node. Other shares stay, and shared_by_info with them; once no share is left, it is emptied.
 */
const withoutNode = (object: ObjectRecord, [nodeId, [, owner]]: RetractedNode): ObjectRecord => {
  const shares = object.shared_with?.filter((share) => share.shared_with !== owner);
  return {
    ...object,
    nodes: object.nodes?.filter((node) => node.nodeId !== nodeId),
    shared_with: shares,
    shared_by_info: shares?.length ? object.shared_by_info : {},
  };
};

/** Everything that I can see in my sets, by JID. */
export const objects = slice<LargeMap<ObjectRecord>, ObjectAction>(new LargeMap(), {
  OBJECT_READ: (current, { payload }) => withRead(current, payload.id, true),
  OBJECT_UNREAD: (current, { payload }) => withRead(current, payload.id, false),
  UPDATE_OBJECTS: (current, action) => current.with(action.objects),
  // The new permissions replace the old ones whole. The check on the object keeps rights for an
  // unknown JID from creating a record.
  UPDATE_OBJECT_RIGHTS: (current, { rights }) =>
    current.update(Object.keys(rights), (jid, object) => object && { ...object, permissions: rights[jid] }),
  RETRACT_NODES: (current, { payload }) => {
    const changed = new Map<string, ObjectRecord>();
    for (const entry of payload.nodes) {
      const jid = entry[1][0] ?? '';
      // Looks at this action's own results first: if nodes 1 and 2 of one object go together, the
      // second step must start from [2], not from [1, 2], or node 1 would come back.
      const object = changed.get(jid) ?? current.get(jid);
      if (object) changed.set(jid, withoutNode(object, entry));
    }
    // An object without a place left is given up: undefined takes its key out of the map.
    return current.update(changed.keys(), (jid) => (changed.get(jid)!.nodes?.length ? changed.get(jid) : undefined));
  },
  // Fields that the report does not carry keep their value; retracted is written last and so is
  // false whatever the report says.
  SET_SITREP: (current, { sitrep }) =>
    current.update([sitrep.jid], (_, object) => ({ ...object, ...sitrep, retracted: false }) as ObjectRecord),
  CLEAR_STATE: () => new LargeMap(),
});

/**
 * How often the connection has been lost and brought back: what was loaded between the two may have changed before anything was pushed
 * again. Each object keeps the number at which it was last confirmed: marking all takes long.
 */
export const lostConnections = slice<number, ContainerAction>(0, {
  UNSYNC_STATE: (current) => current + 1,
  // Newly set container cursors count like a lost connection, so objects confirmed before them
  // have a lower number.
  SET_CONTAINER_STATE: (current) => current + 1,
  CLEAR_STATE: () => 0,
});

/** Container → how far it is loaded. */
export const objectsLoading = slice<Record<string, number>, ContainerAction>(
  {},
  {
    SET_LOADING_OBJECTS: (current, { payload }) => ({ ...current, ...payload }),
    // Only the keys matter here; the timestamps are for containerState, which handles the same
    // action.
    SET_LOADED_OBJECTS: (current, { payload }) => ({ ...current, ...mapValues(payload, () => LOAD_COMPLETED) }),
    SET_UNLOADED_OBJECTS: (current, { payload }) => {
      // If one key is at LOAD_REQUESTED and another already at LOAD_COMPLETED, a failure reported
      // for both marks only the first.
      const left = payload.filter((key) => current[key] === LOAD_REQUESTED);
      return { ...current, ...Object.fromEntries(left.map((key) => [key, LOAD_ERROR])) };
    },
    UPDATE_MY_AFFILIATION: (current, { jid, myAffiliation }) => (myAffiliation === 'none' ? { ...current, [jid]: LOAD_PENDING } : current),
    // Archives go back to pending while share containers keep their state: a set's JID at 200
    // stays there, but its archive key at 200 goes to 0.
    UNSYNC_STATE: (current) => mapValues(current, (state, key) => (key.endsWith(ARCHIVE_KEY) ? LOAD_PENDING : state)),
    CLEAR_STATE: empty,
  },
);

const withCursor = (containers: ContainerState, id: string, cursors: ContainerCursors) => ({
  ...containers,
  [id]: { ...containers[id], ...cursors },
});

export const containerState = slice<ContainerState, ContainerAction>(
  {},
  {
    CLEAR_NEW_MESSAGES: (current, { jids, now }) =>
      jids.reduce((containers, jid) => withCursor(containers, jid, { chatNotifications: now }), current),
    // Sets each cursor that a container has, not the chat one alone; a missing cursor stays
    // missing.
    CLEAR_ALL_NEW_MESSAGES: (current, { now }) => mapValues(current, (cursors) => mapValues(cursors, () => now)),
    SET_CONTAINER_NOTIFICATION_CURSOR: (current, { data }) => withCursor(current, data.id, { objectNotifications: data.cursor }),
    // A container named in the data is replaced whole, so cursors that the data lacks are gone.
    SET_CONTAINER_STATE: (current, { data }) => ({ ...current, ...data.containers }),
    SET_LOADED_OBJECTS: (current, { payload }) => {
      const next = { ...current };
      for (const [id, loaded] of Object.entries(payload)) {
        // The later of the two is kept: announced at 10:00 and loaded as of 09:00 leaves 10:00.
        // They are compared as strings, which needs timestamps of one sortable format.
        const announced = current[id]?.objectNotifications;
        next[id] = { ...current[id], objects: loaded, objectNotifications: announced && announced > loaded ? announced : loaded };
      }
      return next;
    },
    // Should I be let in again, that is news.
    UPDATE_MY_AFFILIATION: withoutLeft,
    CLEAR_STATE: empty,
  },
);

/**
 * Returns the record as it is; the type parameter lets the compiler check it and keep its literal
 * type.
 */
const action = <A extends ObjectAction | ContainerAction>(record: A) => record;

export const objectRead = (id: string) => action({ type: 'OBJECT_READ', payload: { id } });
export const objectUnread = (id: string) => action({ type: 'OBJECT_UNREAD', payload: { id } });
export const setLoadingObjects = (states: Record<string, number>) => action({ type: 'SET_LOADING_OBJECTS', payload: states });
/** These could not be loaded. What a later question has brought meanwhile stays. */
export const setUnloadedObjects = (keys: string[]) => action({ type: 'SET_UNLOADED_OBJECTS', payload: keys });
export const setLoadedObjects = (timestamps: Record<string, string>) => action({ type: 'SET_LOADED_OBJECTS', payload: timestamps });

export const setNotificationCursor = (id: string, cursor: string) =>
  action({ type: 'SET_CONTAINER_NOTIFICATION_CURSOR', data: { id, cursor } });
export const setContainersState = (containers: ContainerState) => action({ type: 'SET_CONTAINER_STATE', data: { containers } });
