import type { Integrations } from '../account/integrations';
import type { MapLayer, OutsideMap } from '../drawings/pageContract';
import type { SitrepType } from '../reports/slices';
import type { GroupLifecycleStatus, LifecyclePolicy } from './lifecycle';

export type SetKind = 'user' | 'dept' | 'group' | 'incident' | 'site';

/** "none" is no membership. A client also stores affiliations that it does not know, such as those beginning with "group-". */
export type AffiliationType =
  'manager' | 'manager-assistant' | 'member' | 'invited' | 'declined' | 'none' | 'incident-manager' | 'incident-manager-assistant';

/** A user, department, group, incident or site as the server describes it. A field that somebody begins to read gets its place here. */
export type SetRecord = {
  /** Its domain tells the kind. */
  jid: string;
  type?: SetKind;
  /** Users are shown by their alias. */
  name?: string;
  /** False once a group or incident has been deactivated. */
  active?: boolean;
  myAffiliation?: string;
  created?: string;
  creator?: string;
  deptOwner?: string;
  color?: string;
  /** Whiteboard of the set's map. */
  map?: string;
  rootNodeId?: number;
  archiveNodeId?: number;
  latitude?: number;
  longitude?: number;
  /** How far a map is zoomed in when it opens there, in metres of the map for each pixel. */
  resolution?: number;
  /** Written by this client: the record has been confirmed since the connection was last lost. */
  synced?: boolean;

  // Groups and incidents
  incident?: string;
  is_imt?: boolean;
  child?: boolean;
  mode?: string;
  lifecycleStatus?: GroupLifecycleStatus;
  /** The server has been asked to delete it. */
  deleted?: boolean;
  /** Maps of outside services that belong to it. */
  esri_maps?: OutsideMap[];

  // Users
  username?: string;
  alias?: string;
  firstName?: string;
  lastName?: string;
  email?: string;
  mobile?: string;
  /** Null when it has been cleared. */
  status?: { value: string; color?: string } | null;
  notes?: string;
  vigilanceState?: string;
  prefUnits?: 'US' | 'metric';
  clearance_level?: string;
  defaultDept?: string;
  /** I may ask this person into a set, or put the person there without asking. */
  invitable?: boolean;
  draftable?: boolean;

  // Departments
  quicktext?: QuickText[];
  mapLayers?: MapLayer[];
  sitrepTypes?: SitrepType[];
  integrations?: DepartmentIntegration[];
  /** Emergency callers can be looked up. */
  use_rapidsos?: boolean;
  external_integrations?: Integrations;
  statusOptions?: StatusOption[];
  /** What else its members tell about themselves, and how long that may be. */
  userprofile_extraparams?: { prettykeyname: string; valuedefn?: { maxlength?: number } }[];
  linkedDepts?: Record<string, string>;
  lifecyclePolicy?: LifecyclePolicy;
  allow_password_memory?: boolean;
  /** How often its members tell where they are, in seconds, and how exactly, in metres. */
  locationReportFast?: number;
  locationReportSlow?: number;
  locationReportAccuracyPreferred?: number | null;
  locationReportAccuracyWorst?: number | null;
};

/** What belongs together of what an outside service reports, such as all boats. */
export type IntegrationGroup = {
  groupId: number;
  displayName?: string;
  listOrder?: number;
  iconUrl?: string;
  iconColor?: string;
  /** The field of a position that tells where it is heading, and how its icon shows that. */
  orientation?: string;
  presentation?: string;
};
/** An outside service as a department has set it up: one reports positions, another one knows incidents. */
export type DepartmentIntegration = {
  integration_id: number;
  name: string;
  display_name?: string;
  groups?: IntegrationGroup[];
  options?: { [list in 'locations' | 'discipline']?: { name: string; value: string }[] };
};

/** One without a value stands for no status. */
export type StatusOption = { id?: number; order?: number; value: string; color?: string };
export type QuickText = { text: string; abbr: string };
export type SetMap = Record<string, SetRecord>;
/** Records as they arrive: a later one may hold only what has changed. */
export type IncomingSets = Record<string, Partial<SetRecord>>;

/** One member of a set. The three names of the member are the same JID. */
export type AffiliateEntry = { affiliation: string; invited?: unknown; member: string; user: string; jid: string };
/** A member as the server names it: in one of three fields. */
export type IncomingAffiliate = {
  affiliation?: string;
  invited?: unknown;
  member?: string;
  user?: string;
  jid?: string;
  type?: string;
  alias?: string;
  profileHash?: string;
};
export type IncomingAffiliates = Record<string, IncomingAffiliate[]>;

/** Besides its name and affiliation, a role holds lists of permissions under keys such as "share_permissions". */
export type RoleDefinition = { name: string; pretty_name?: string; affiliation?: string; [list: string]: string | string[] | undefined };

/** An invitation of one user to one set. */
export type InviteRecord = { jid?: string; status?: string; name?: string };
/** Target set → invited user → invitation. */
export type InviteMap = Record<string, Record<string, InviteRecord>>;

export type GroupTabFilters = { groupFilterText: string; filterOnJid: string | null };
export type OtherGroups = { data: SetRecord[]; loading: boolean };
