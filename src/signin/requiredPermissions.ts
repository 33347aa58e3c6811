/*
 * Holds the table of what the app asks Android for, and turns it into calls to the platform. The
 * table is filtered once by the API level of the device, when the module loads. Statuses travel in
 * maps keyed by permission name: one function fills such a map for the whole device, one for a
 * single category after a request, and one sums up a category from it. Battery and notifications
 * have platform calls of their own and join the maps under their own keys.
 */
import { CommonIcons } from '../icons/common';
import { TabIcons } from '../icons/tabs';
import {
  androidApiLevel,
  checkIgnoreBatteryOptimizations,
  checkNotifications,
  checkPermissions,
  Permissions,
  requestIgnoreBatteryOptimizations,
  requestNotifications,
  requestPermissions,
  type PermissionStatus,
  type PermissionStatuses,
} from '../platform/permissions';

/**
 * The names of one category are requested together, and it counts as granted only when all of them
 * are.
 */
export type Category = {
  /** The version of Android that introduced it. */
  from: number;
  /** What has to be granted, as keys of the statuses. */
  names: string[];
  icon: string;
  title: string;
  prompt: string;
  explanation?: string;
};

/**
 * Keys for the two that do not go through the general permission calls. Each has to be the sole
 * name of its category, because `requestCategory` looks at the first name only.
 */
const BATTERY = 'battery';
const NOTIFICATION = 'notification';

/** In the order in which they are asked for. */
const CATEGORIES: Category[] = [
  {
    from: 0,
    names: [Permissions.ACCESS_COARSE_LOCATION, Permissions.ACCESS_FINE_LOCATION],
    icon: CommonIcons.pin(),
    title: 'login:permissionWizard:location',
    prompt: 'login:permissionWizard:locationPrompt',
    explanation: 'login:permissionWizard:locationExplanation',
  },
  {
    from: 29,
    names: [Permissions.ACCESS_BACKGROUND_LOCATION],
    icon: TabIcons.mapIcon('#fff'),
    title: 'login:permissionWizard:backgroundLocation',
    prompt: 'login:permissionWizard:backgroundLocationPrompt',
    explanation: 'login:permissionWizard:backgroundLocationExplanation',
  },
  {
    from: 0,
    names: [Permissions.RECORD_AUDIO],
    icon: CommonIcons.microphone(),
    title: 'login:permissionWizard:microphone',
    prompt: 'login:permissionWizard:microphonePrompt',
  },
  {
    from: 0,
    names: [Permissions.CAMERA],
    icon: TabIcons.cameraIcon('#fff'),
    title: 'login:permissionWizard:camera',
    prompt: 'login:permissionWizard:cameraPrompt',
  },
  {
    from: 31,
    names: [Permissions.BLUETOOTH_CONNECT, Permissions.BLUETOOTH_SCAN],
    icon: CommonIcons.nearbyDevices('#fff'),
    title: 'login:permissionWizard:nearbyDevices',
    prompt: 'login:permissionWizard:nearbyDevicesPrompt',
  },
  {
    from: 33,
    names: [NOTIFICATION],
    icon: CommonIcons.notifications('#fff'),
    title: 'login:permissionWizard:notifications',
    prompt: 'login:permissionWizard:notificationsPrompt',
  },
  {
    from: 29,
    names: [BATTERY],
    icon: CommonIcons.battery('#fff'),
    title: 'login:permissionWizard:unrestrictedBattery',
    prompt: 'login:permissionWizard:unrestrictedBatteryPrompt',
  },
];

/**
 * The bound is inclusive: level 29 gets the entries from 29, while 28 is left with location,
 * microphone and camera. Filtering keeps the order of the table.
 */
export const requirementsOf = (apiLevel: number) => CATEGORIES.filter(({ from }) => from <= apiLevel);
/** What this device's version of Android has to be asked for. */
export const Requirements = requirementsOf(androidApiLevel);

/** "granted" when everything of it is, else what is wrong with the first that is not. */
export const getCategoryStatus = ({ names }: Category, statuses: PermissionStatuses): PermissionStatus => {
  // A name without a status is not granted either. The order of the names matters, since the first
  // hit decides.
  const missing = names.find((name) => statuses[name] !== 'granted');
  // For location with a granted rough position and a blocked exact one, the result is "blocked";
  // with no status for the exact one it is "unavailable".
  return missing === undefined ? 'granted' : (statuses[missing] ?? 'unavailable');
};

/**
 * The two special keys are taken out before the general check and filled in by their own calls.
 * They are there on older versions as well, where no category looks them up.
 */
export const checkRequirements = async (): Promise<PermissionStatuses> => ({
  ...(await checkPermissions(Requirements.flatMap(({ names }) => names).filter((name) => name !== BATTERY && name !== NOTIFICATION))),
  [BATTERY]: await checkIgnoreBatteryOptimizations(),
  [NOTIFICATION]: await checkNotifications(),
});

/**
 * The result holds only the names of this category, so it is an update to the map of
 * `checkRequirements` and no replacement for it.
 */
export const requestCategory = async ({ names }: Category): Promise<PermissionStatuses> => {
  if (names[0] === BATTERY) return { [BATTERY]: await requestIgnoreBatteryOptimizations() };
  if (names[0] === NOTIFICATION) return { [NOTIFICATION]: await requestNotifications() };
  return requestPermissions(names);
};
