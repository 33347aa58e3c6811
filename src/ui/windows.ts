/*
 * Holds types alone: the imports are all `import type`, so naming a component such as
 * `UserPickerModal` here does not load it at run time. The record at the end ties the name of a
 * window to the props it takes, and a few small shapes are intersected into its entries. Data goes
 * into a window through these props and comes back through callbacks, which hand over jids, files,
 * places or answers.
 */
import type { ComponentProps } from 'react';
import type { Theme } from '../core/themes';
import type { OfflineSection, OfflineViewData } from '../data/drawings/offlineViews';
import type { MapLayer, Position, ZoomTileCounts } from '../data/drawings/pageContract';
import type { WhiteboardView } from '../data/drawings/slices';
import type { ObjectEntry } from '../data/files/objectIndex';
import type { NodeId } from '../data/files/types';
import type { TrackingMode } from '../data/positions/slices';
import type { PermissionSet } from '../data/rights/permissionSets';
import type { SetRecord } from '../data/sets/types';
import type { HandedFile } from '../data/transfers/newFile';
import type { DepartmentSelectorModal } from './members/DepartmentSelectorModal';
import type { UserPickerModal } from './members/UserPickerModal';

/**
 * Shown and hidden from outside: the window asks through `onRequestClose`, and whoever passes
 * `visible` decides.
 */
type Shown = { visible: boolean; onRequestClose: () => void };
type Container = 'share' | 'archive';

type OverlayPress = (jid: string, selected: boolean) => void;
/**
 * The three handlers share one signature, so the compiler does not notice when two of them are
 * swapped.
 */
type OverlayPresses = { handleLocationsPress: OverlayPress; handleAnnotationsPress: OverlayPress; handleFilesPress: OverlayPress };

/** What is told of a thing on the map: its own facts, or the records in the store that describe it. */
export type MetadataEntry =
  | {
      /**
       * `type` tells the two shapes apart: after a check for 'featureLayer' the compiler allows
       * `feature` and `layer`, otherwise `metadataIds`.
       */
      type: 'featureLayer';
      id?: string;
      label?: string;
      feature: { properties?: object };
      layer: { id: string; type?: number; remote?: boolean };
    }
  | { type: 'externalLocation' | 'resource' | 'annotation'; id?: string; metadataIds: string[] };

/** The windows that features open for each other, and what each is given. Their owners say what it means. */
export type Windows = {
  ActiveDepartment: Shown;
  AudioRecorderModal: { visible: boolean; nodeId?: NodeId; containerType?: Container; chatRecipient?: string; onClose: () => void };
  CameraModal: { visible: boolean; video?: boolean; handleFileSelect: (picture: HandedFile) => void; onRequestClose: () => void };
  Confirmation: {
    visible: boolean;
    message?: string;
    /**
     * The answers are the literals false and true, so one function that takes a boolean can be
     * passed for both handlers.
     */
    handleCancel: (answer: false) => void;
    handleConfirm: (answer: true) => void;
  };
  CoordinateModal: Shown & {
    theme: Theme;
    defaultValue: Position;
    mode?: 'home';
    /**
     * The coordinates come back by name, so a receiver cannot mistake their order.
     */
    onSubmit: (place: { longitude: number; latitude: number }) => void;
  };
  CreateOfflineView: Shown & {
    data?: OfflineViewData;
    onStartDownload: (name: string, zoomTileCounts: ZoomTileCounts) => void;
    onCancelDownload: () => void;
  };
  DepartmentSelectorModal: ComponentProps<typeof DepartmentSelectorModal>;
  EditAliasModal: Shown;
  EditNotesModal: Shown;
  ExtensionConfirmModal: {
    isVisible: boolean;
    label: string;
    title: string;
    subTitle: string;
    onSubmit: () => void;
    onClose: () => void;
  };
  FeatureLayerInfo: Shown & { context: string };
  FeatureLayerObjects: Shown & {
    theme: Theme;
    setId: string;
    nodeId?: NodeId;
    /**
     * A set, so a jid that is chosen twice is still handed over once.
     */
    handleSave: (jids: Set<string>) => void;
    handleImport: (jid: string, name: string) => void;
  };
  FileModal: {
    visible?: boolean;
    label: string;
    canPublish: boolean;
    imagesOnly?: boolean;
    modal?: boolean;
    textTab?: boolean;
    attachTo?: string;
    broadcast?: boolean;
    nodeId?: NodeId;
    rootNodes?: NodeId[];
    selectable?: (file: ObjectEntry) => boolean;
    /**
     * Takes a stored file or one that was just handed over, so the receiver has to tell them
     * apart. A handler written for `FilePicker`, which knows stored files alone, is too narrow for
     * this one under strict function types.
     */
    onFileSelect: (file: ObjectEntry | HandedFile) => void;
    onOpenCamera?: () => void;
    onRequestClose: () => void;
  };
  FilePicker: Shown & {
    rootNodes?: NodeId[];
    /**
     * The result is `unknown`, so a filter may return any value, such as an optional property of
     * the file, where `selectable` has to return a real boolean.
     */
    filter?: (file: ObjectEntry) => unknown;
    imagesOnly?: boolean;
    loading?: boolean;
    selectable?: (file: ObjectEntry) => boolean;
    onFileSelect: (file: ObjectEntry) => void;
  };
  /**
   * Accepts whatever is not a primitive, so the compiler checks no single prop of this window.
   */
  FileSystemAction: object;
  FileViewer: { jid: string; set?: SetRecord; container?: Container; onClose: () => void };
  GMS: Shown & { jid?: string; setJid?: string; nodeId?: NodeId };
  GroupOverlayOption: OverlayPresses & { group: SetRecord; theme: Theme };
  /**
   * Null and undefined are taken out of the type, so the opener has to settle that there are
   * overlays before it passes them.
   */
  GroupOverlaysModal: Shown & OverlayPresses & { theme: Theme; otherGroupOverlays: NonNullable<WhiteboardView['otherGroupOverlays']> };
  Metadata: Shown & { metadataInfo: { features: readonly MetadataEntry[] } };
  MyPermissionModal: Shown;
  OfflineMaps: Shown & {
    data?: readonly OfflineSection[];
    onDelete: (layerId: string, viewId: string) => void;
    onDeleteAll: () => void;
  };
  RapidSOSModal: Shown & { context: string };
  RemoteFeatureLayers: Shown & { theme: Theme; setId: string; layers: readonly MapLayer[]; handleSave: (ids: Set<string>) => void };
  SelectRecipient: Shown & {
    title: string;
    titleIcon?: string;
    users?: boolean;
    filter?: (set: SetRecord, permissions: PermissionSet) => boolean;
    disableFn?: (set: SetRecord) => boolean;
    onSelect: (jid: string) => void;
  };
  SetTrackingModal: Shown & { onSelect?: (mode: TrackingMode) => void };
  ShareSettings: Shown & { object: ObjectEntry };
  SitrepModal: Shown & {
    jid?: string;
    sitrepType: string;
    sitrepName?: string;
    set?: SetRecord;
    container?: Container;
    nodeId?: NodeId;
    onCreate?: (jid: string) => void;
    updateJid?: (jid: string) => void;
  };
  StatusModal: Shown;
  Stream: Shown & { theme: Theme };
  TextInputModal: Shown & { theme: Theme; label: string };
  /**
   * Taken from the component itself, so a change of its props reaches this entry without an edit
   * here.
   */
  UserPickerModal: ComponentProps<typeof UserPickerModal>;
  UserTrackingModal: Shown & { mapJid: string; whiteboardView?: WhiteboardView };
};
