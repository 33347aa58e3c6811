/*
 * Describes what a server can offer and keeps the answer in two places: the slice, for code that
 * reads the store, and a set of file formats, for code that does not. Both are filled by
 * setCapabilities, which expects a tree already laid over the defaults.
 */
import type { Thunk } from '../../store/access';
import { slice } from '../../store/slice';

/** What a server can offer, all of it off. The keys are spelt as the servers spell them; others do not count. */
export const CAPABILITIES = {
  DataLifecycle: false,
  Groups: { TeamLists: false, TeamListAffiliations: false, TeamListMerge: false, TeamListImport: false, Invites: false },
  FilePreProcessing: { KML: false, KMZ: false },
  Resources: { Site: false },
  Chat: { Broadcasts: { Agency: false } },
  Tracking: { Metadata: { Query: { Beacons: false } } },
  Objects: {
    Actions: { Duplicate: false, ResumableUpload: false },
    FeatureData: { SnapshotAnnotations: false, SnapshotPlacemarkAnnotations: false, SnapshotJsonAnnotations: false },
    SitReps: { Version: '0', SetNameOnPublish: false },
    FileUpalodV2: false,
    FeatureLayerObjectUpload: false,
    ImportPlacemarkAnnotations: false,
    FeatureLayer: { Create: { GEOJSON: false } },
  },
  Incidents: { Version: '0', Invites: false, RemoveFromIncident: false },
  Whiteboards: { Labels: false, BaseImageAPI: false, NumericLineThickness: false },
  AsyncEndpoints: {
    GroupAffils: false,
    IncidentAffils: false,
    ApplyTeamList: false,
    RestoreGroup: false,
    RestoreIncident: false,
    CreateIncidentSubgroup: false,
    ConvertGroupToIncident: false,
    CopyGroupToIncident: false,
  },
  Locations: { ExternalLocationsArchive: false },
  Users: {
    SettingsStorage: false,
    BulkUserStatusUpdate: false,
    BulkUserNotesClear: false,
    BulkUserAliasRevert: false,
  },
};

/**
 * Taken from the defaults, so a key added there is known to the compiler everywhere. It promises
 * nothing about values from a server: deepMerge takes a leaf as given, whatever its type.
 */
export type CapabilityTree = typeof CAPABILITIES;

type CapabilitiesAction = { type: 'SET_CAPABILTIES'; capabilities: CapabilityTree };

/** Empty while nobody is signed in. */
export const capabilities = slice<Partial<CapabilityTree>, CapabilitiesAction>(
  {},
  { SET_CAPABILTIES: (_, action) => action.capabilities, CLEAR_STATE: () => ({}) },
);

/** The formats that the server takes apart itself, so that the app leaves such files alone. */
export const BackendFilePreProcessing = new Set<string>();

export const setCapabilities =
  (tree: CapabilityTree): Thunk =>
  (dispatch) => {
    // The set is emptied in place because importers hold this very object. Without this, a format
    // of the previous tree would stay: KML first and nothing later would still give KML.
    BackendFilePreProcessing.clear();
    for (const [format, done] of Object.entries(tree.FilePreProcessing ?? {})) {
      // Leaves arrive unchecked, so only true itself counts, not 1 or a text such as "false".
      if (done === true) BackendFilePreProcessing.add(format);
    }
    // Comes last, so that whatever runs on the change of state finds the set already up to date.
    dispatch({ type: 'SET_CAPABILTIES', capabilities: tree } satisfies CapabilitiesAction);
  };
