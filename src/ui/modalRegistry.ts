import { createElement, type ComponentType } from 'react';
import { onDemand, type Load } from './onDemand';
import { WindowOnItsWay } from './OnItsWay';
import type { Windows } from './windows';

const NAMES = [
  'ActiveDepartment',
  'AudioRecorderModal',
  'CameraModal',
  'Confirmation',
  'CreateOfflineView',
  'CoordinateModal',
  'DepartmentSelectorModal',
  'EditAliasModal',
  'EditNotesModal',
  'FeatureLayerInfo',
  'FeatureLayerObjects',
  'FileModal',
  'FilePicker',
  'FileSystemAction',
  'FileViewer',
  'GMS',
  'GroupOverlayOption',
  'GroupOverlaysModal',
  'Metadata',
  'MyPermissionModal',
  'OfflineMaps',
  'RapidSOSModal',
  'RemoteFeatureLayers',
  'SelectRecipient',
  'SetTrackingModal',
  'ShareSettings',
  'SitrepModal',
  'StatusModal',
  'Stream',
  'TextInputModal',
  'UserPickerModal',
  'UserTrackingModal',
  'ExtensionConfirmModal',
] as const satisfies (keyof Windows)[];
type Name = (typeof NAMES)[number];

const owners: { [name in Name]?: ComponentType<Windows[name]> } = {};

/** Feature folders register what screens of others open, since those cannot import it. It is imported like a screen. */
export const registerModal = <Opened extends Name>(name: Opened, load: Load<Windows[Opened]>) =>
  void Object.assign(owners, { [name]: onDemand(load, WindowOnItsWay) });

/** A button that opens a window is there as soon as somebody has brought the window. */
export const hasModal = (name: Name) => name in owners;

/** A component that stays the same and looks for its owner's when it is drawn, so that screens can take it while they load. */
const modalOf = (name: Name) => {
  const Modal = (properties: object) => {
    const owner = owners[name] as ComponentType | undefined;
    return owner ? createElement(owner, properties) : null;
  };
  Modal.displayName = name;
  return Modal;
};

export const featureModals = Object.fromEntries(NAMES.map((name) => [name, modalOf(name)])) as {
  [name in Name]: ComponentType<Windows[name]>;
};
