/** A node's number; the placeholder of a waiting upload has its identifier instead. */
export type NodeId = number | string;

/** One place of an object in a container's tree. */
export type ObjectNode = {
  nodeId: NodeId;
  parentNodeId: NodeId;
  /** The set whose container this is. */
  owner: string;
  /** From the node itself up to the container's root. */
  tree_path: NodeId[];
};

export type ShareEntry = { shared_with: string; role: string; type?: string; name?: string };

/** A file, folder, whiteboard, report or other item of a set, as the server describes it. A field that somebody begins to read gets its place here. */
export type ObjectRecord = {
  jid: string;
  /** A MIME type or one of the app's object kinds. */
  type: string;
  name: string;
  /** Missing on an entry that only holds a read mark. */
  nodes?: ObjectNode[];
  /** The folder under which the server listed it. */
  parentNodeId?: NodeId;
  uri?: string | null;
  thumbnail?: string | null;
  created?: string | null;
  modified?: string | null;
  creator?: string | null;
  modified_by?: string | null;
  shared_with?: ShareEntry[];
  shared_by_info?: { object_owner?: string };
  sitreptype?: string | null;
  sitrep_status?: string | null;
  status_color?: string | null;
  longitude?: number | null;
  latitude?: number | null;
  /** A text that the server sends in place of "True" or "False" is passed on as it is. */
  mappable?: boolean | string;
  min_required_clearance_level?: number;
  /** Of a picture. */
  width?: number;
  height?: number;
  /** The format from which a layer of the map was made. */
  featureslayerobject_data?: { geojson_data_source?: string };
  bookmark_url?: string | null;
  /** How a web link is to be shown. */
  params?: { display?: number; permissions?: number };
  /** What kind of page a web link leads to. */
  sub_type?: string | null;
  gms_data?: Record<string, any>;
  rapidsos_data?: Record<string, any>;
  version?: number;
  data?: Record<string, any>;
  protected?: boolean;
  is_inbox?: boolean;
  is_recycle_bin?: boolean;
  is_incident_shared_files?: boolean;
  is_gms_folder?: boolean;
  is_default_map?: boolean;

  // Written by this client
  /** What I may do with it: each right is a key. */
  permissions?: Record<string, unknown>;
  retracted?: boolean;
  /** How often the connection had been lost when the record was last confirmed. */
  synced?: number;
  _read?: boolean;
  /** The placeholder of an upload that is not published yet. */
  pending?: boolean;
  /** Why the server did not take a report, "" when it did not say. */
  refused?: string;
};

export type ObjectMap = Record<string, ObjectRecord>;

/** A node that goes, with its object and the set that held it, where they are known. */
export type RetractedNode = [nodeId: NodeId, [jid: string | undefined, owner: string | undefined]];

/** Times up to which a container's content is known, and its new files and messages have been announced. */
export type ContainerCursors = { objects?: string; objectNotifications?: string; chatNotifications?: string };
export type ContainerState = Record<string, ContainerCursors>;
