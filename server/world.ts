import type { Duplex } from 'node:stream';
import type { Socket } from 'node:net';

/** "name@domain" of a user, "id@class.domain" of everything else; with "/resource" behind it, one device of a user. */
export type Jid = string;
export type Kind = 'user' | 'dept' | 'group' | 'incident' | 'site';

/** What everybody who may see the set gets to read; the clients know more fields than the server looks at. */
export interface SetRecord {
  jid: Jid;
  type: Kind;
  name?: string;
  alias?: string;
  username?: string;
  active?: boolean;
  deptOwner?: Jid;
  defaultDept?: Jid;
  incident?: Jid;
  map?: Jid;
  rootNodeId?: number;
  archiveNodeId?: number;
  linkedDepts?: Record<Jid, Jid>;
  lifecyclePolicy?: { inactive_extend_days: number };
  lifecycleStatus?: { state: string; last_activity_at?: string; days_remaining_to_delete: number | null; extensions_remaining: number };
  [field: string]: unknown;
}

export interface Placement {
  nodeId: number;
  parentNodeId: number;
  owner: Jid;
  tree_path: number[];
}

/** An object at one of its places. */
export interface Placed {
  object: ObjectRecord;
  placement: Placement;
}

export interface ObjectRecord {
  jid: Jid;
  type: string;
  name: string;
  uri: string | null;
  nodes: Placement[];
  shared_with: { type: string; shared_with: Jid; role: string; name: string }[];
  shared_by_info: { object_owner?: Jid };
  [field: string]: unknown;
}

export interface Message {
  id: string;
  type: 'group' | 'incident' | 'agency' | 'chat';
  to: Jid;
  toAlias: string;
  from: Jid;
  fromAlias: string;
  body: string;
  delay: string;
  attachment: Jid | null;
  attachmentInfo: { uri: string; thumbnailUrl: string; width: number; height: number } | null;
}

export interface Drawing {
  /** The `feature` element as text. */
  feature: string;
  publisher: Jid;
  creator: Jid;
  timestamp: string;
  created_timestamp: string;
}

export interface Position {
  timestamp: string;
  mode: string;
  source: string;
  lat: number;
  lon: number;
  bearing: number;
  speed: number;
  accuracy: number;
  altitude: number;
  is_emergency: boolean;
}

export interface LifecycleEvent {
  event_type: string;
  actor_username: string;
  occurred_at: string;
  metadata: object | null;
}

interface Account {
  password: string;
  refusal?: string;
  firstLogIn?: boolean;
  capabilities?: object;
  /** What clients keep on the server, by key. */
  settings: Map<string, unknown>;
}

/** One log-in of one device. */
export interface Session {
  id: string;
  user: Jid;
  resource: string;
  xmppToken: string;
  refreshToken: string;
  subscriptions: Record<string, string[]>;
  subscribedUntil: number;
  /** Set while the device is connected. */
  socket?: { close(): void; terminate(): void };
  /** Set while the device is also present: takes a frame. */
  send?: (frame: string) => void;
  /** Proves who comes to the signalling service for live video. */
  videoToken: string;
  videoSocket?: Socket;
  /** Leaves the socket open, but nothing passes any more. */
  fallSilent?: () => void;
}

/** What happens to the next requests of a path; "/tiles/*" stands for every path that begins so. */
export interface Fault {
  path: string;
  times: number;
  /** The answer comes this many milliseconds late. */
  delay?: number;
  /** The request changes nothing and is answered with this status; 0 cuts the connection. */
  status?: number;
  reason?: string;
  /** The request does its work, and the connection breaks before the answer. */
  isLost?: boolean;
}

export type ObjectFields = { name: string; type: string } & Record<string, unknown>;
export type Tree = ObjectFields & { children?: Tree[] };

/** What the sample says once for the whole server. */
export interface Facts {
  domain: string;
  preLogin: Record<string, unknown>;
  settings: Record<string, unknown> & { external_integrations: Record<string, { id: string; extra: object }[]> };
  capabilities: Record<string, unknown>;
  links: Record<string, { kind: string; jid: Jid }>;
  /** How departments lie in one another, and what other departments may ask of each. */
  directory: Record<Jid, { parent?: Jid; rights: string[] }>;
  /** Users whom nobody can put into a set. */
  refusesRosters: Jid[];
  /** Set → user → roles that no affiliation brings. */
  extraRoles: Record<Jid, Record<Jid, string[]>>;
  /** What a log-in answer adds for the user's own department. */
  departmentData: Record<Jid, object>;
  /** Positions that outside integrations report, by integration. */
  feeds: Record<string, { id: string; feed_ids: number[] }[]>;
  metadata: { id: string }[];
  /** Incidents of the national dispatch system. */
  gms: ({ IncidentNummer: string; Meldkamer: string } & Record<string, unknown>)[];
  /** Where a played colleague walks up and down. */
  quay: [number, number][];
}

export type World = ReturnType<typeof createWorld>;

export const kindOf = (jid: Jid): Kind => {
  const kind = /@(group|incident|agency|site)\./.exec(jid)?.[1];
  return kind === 'agency' ? 'dept' : ((kind as Kind) ?? 'user');
};
export const bare = (jid: Jid) => jid.split('/', 1)[0];
let age = 0;
export const now = () => new Date(Date.now() - age).toISOString();
/** Makes what has been there for a while: a phone that signs in at once must not take it for new. */
export const inThePast = <T>(make: () => T): T => {
  age = 10_000;
  try {
    return make();
  } finally {
    age = 0;
  }
};
/** Chat carries whole seconds. */
export const chatTime = (at = Date.now()) => new Date(at).toISOString().replace(/\.\d+/, '');

export const nameOf = (world: World, jid: Jid) => {
  const record = world.sets.get(bare(jid));
  return record?.alias || record?.username || record?.name || jid;
};

export const createWorld = (address: string, facts: Facts) => {
  let lastId = 1000;
  return {
    ...facts,
    address,
    accounts: new Map<string, Account>(),
    sets: new Map<Jid, SetRecord>(),
    /** Set → member → affiliation. */
    members: new Map<Jid, Map<Jid, string>>(),
    /** Set → members who came by an invitation, and may leave as they came. */
    guests: new Map<Jid, Set<Jid>>(),
    /** Set → invited user → "pending" or "declined". */
    invites: new Map<Jid, Map<Jid, string>>(),
    /** By set; one-to-one messages stand under both users. */
    messages: new Map<Jid, Message[]>(),
    objects: new Map<Jid, ObjectRecord>(),
    /** Node id → the object that lies there. */
    placements: new Map<number, ObjectRecord>(),
    /** Node id → the node ids in that folder. */
    folders: new Map<number, number[]>(),
    /** Node id of what lies in a recycle bin → the folder where it lay before. */
    deletedFrom: new Map<number, number>(),
    /** The same node id → the places that it has left in other sets, with all that lay below them, upper ones first. */
    withdrawn: new Map<number, Placed[]>(),
    /** Team list → user → what the person becomes in a set. */
    teamLists: new Map<Jid, Map<Jid, string>>(),
    /** Whiteboard → feature id → drawing. */
    drawings: new Map<Jid, Map<string, Drawing>>(),
    /** Set → when its files and its chat last changed. */
    changes: new Map<Jid, { file: string; chat: string }>(),
    /** What befell a set, newest first. */
    events: new Map<Jid, LifecycleEvent[]>(),
    sessions: new Map<string, Session>(),
    /** Hear of each message. */
    listeners: [] as ((message: Message) => void)[],
    /** By device: "online" or "unavailable"; a device that is offline has no entry. */
    presences: new Map<Jid, string>(),
    positions: new Map<Jid, Position>(),
    /** User → the newest message with which that user calls for help. */
    calls: new Map<Jid, string>(),
    tasks: new Map<string, object>(),
    /** How long a task works, in milliseconds. */
    taskTime: 1000,
    /** How long the single sign-on's tokens are good, in seconds. */
    tokenTimes: { IdToken: 60 * 60, AccessToken: 60 * 60, RefreshToken: 24 * 60 * 60 },
    /** Every connection is cut, as when the network is gone. */
    isUnreachable: false,
    faults: [] as Fault[],
    /** The entry point that the answer to a log-in names; without one, uploads come straight here. */
    uploadProxy: undefined as string | undefined,
    /** The connections on which files are under way. */
    transfers: new Set<Duplex>(),
    /** How long each piece of a file takes, in milliseconds. */
    pace: 0,
    /** How many bytes of resumable uploads have come in. */
    received: 0,
    nextId: () => (lastId += 1),
  };
};

export const createObject = (world: World, fields: ObjectFields, creator: Jid): ObjectRecord => ({
  uri: null,
  created: now(),
  creator,
  modified: now(),
  modified_by: creator,
  mappable: false,
  version: 1,
  ...fields,
  jid: `${world.nextId()}@object.${world.domain}`,
  nodes: [],
  shared_with: [],
  shared_by_info: {},
});

/** Lays an object into a folder of the owner; an object may lie in several places. */
export const place = (world: World, object: ObjectRecord, owner: Jid, folder: number, nodeId = world.nextId()) => {
  const above = world.placements.get(folder)?.nodes.find((node) => node.nodeId === folder)?.tree_path ?? [folder];
  object.nodes.push({ nodeId, parentNodeId: folder, owner, tree_path: [nodeId, ...above] });
  world.objects.set(object.jid, object);
  world.placements.set(nodeId, object);
  const siblings = world.folders.get(folder);
  if (siblings) siblings.push(nodeId);
  else world.folders.set(folder, [nodeId]);
  return nodeId;
};

export const plant = (world: World, trees: Tree[], owner: Jid, folder: number, creator: Jid) => {
  for (const { children = [], ...fields } of trees) {
    const object = createObject(world, fields, creator);
    plant(world, children, owner, place(world, object, owner, folder), creator);
    if (fields.is_default_map) world.sets.get(owner)!.map = object.jid;
  }
};

const RECYCLE_BIN: Tree = { name: 'Recycle Bin', type: 'folder', is_recycle_bin: true };
const SHARE: Tree[] = [
  { name: 'Inbox', type: 'folder', is_inbox: true },
  RECYCLE_BIN,
  { name: 'DefaultMap', type: 'application/x-vnd.ostrevan.wb', is_default_map: true, protected: true },
];

const RESOURCES: Tree = { name: 'Incident Resources', type: 'folder', is_incident_shared_files: true, protected: true };

/** A set comes with its folders and its map. Departments and sites have an archive, groups and incidents a share, users both. */
export const addSet = (world: World, record: { jid: Jid } & Partial<SetRecord>, creator: Jid) => {
  const type = kindOf(record.jid);
  const isWorkspace = type === 'group' || type === 'incident';
  const set: SetRecord = { ...(isWorkspace && { active: true, mode: 'normal', creator, created: now() }), ...record, type };
  world.sets.set(set.jid, set);
  world.members.set(set.jid, new Map());
  world.guests.set(set.jid, new Set());
  world.invites.set(set.jid, new Map());
  world.events.set(set.jid, []);
  world.changes.set(set.jid, { file: now(), chat: now() });
  if (type === 'user' || isWorkspace) {
    set.rootNodeId = world.nextId();
    plant(world, type === 'incident' ? [...SHARE, RESOURCES] : SHARE, set.jid, set.rootNodeId, creator);
  }
  if (!isWorkspace) {
    set.archiveNodeId = world.nextId();
    plant(world, [RECYCLE_BIN], set.jid, set.archiveNodeId, creator);
  }
  return set;
};
