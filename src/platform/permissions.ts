import * as Application from 'expo-application';
import { isBatteryOptimizationEnabledAsync } from 'expo-battery';
import { ActivityAction, startActivityAsync } from 'expo-intent-launcher';
import * as Notifications from 'expo-notifications';
import { Linking, PermissionsAndroid, Platform, type Permission } from 'react-native';
import { AppState } from './appState';
import { answered, collectStatuses, Permissions, type PermissionStatus, type PermissionStatuses } from './permissionTypes';
import type { Subscription } from './subscription';

export { Permissions, type PermissionStatus, type PermissionStatuses } from './permissionTypes';

export const androidApiLevel = Number(Platform.Version);

const statusOf = { granted: 'granted', denied: 'denied', never_ask_again: 'blocked' } as const;

const { ACCESS_COARSE_LOCATION, ACCESS_FINE_LOCATION } = Permissions;

/** The system tells only when it is asked whether it would still ask, so a check never answers "blocked". */
export const checkPermission = (name: string) =>
  answered(async () => ((await PermissionsAndroid.check(name as Permission)) ? 'granted' : 'denied'));

export const checkPermissions = (names: string[]) => collectStatuses(names, checkPermission);

/** An answer comes together with the return to the app. */
const ANSWER_MS = 1000;

/** The system's question goes with the app's screen, and nobody answers it any more. Then what the app may do on its return is the answer. */
const orAsItStands = async <T>(question: Promise<T>, check: () => Promise<T>) => {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let appState: Subscription | undefined;
  const late = new Promise<void>((resolve) => {
    appState = AppState.add((to) => {
      clearTimeout(timer);
      if (to === 'active') timer = setTimeout(resolve, ANSWER_MS);
    });
  });
  try {
    return await Promise.race([question, late.then(check)]);
  } finally {
    appState?.remove();
    clearTimeout(timer);
  }
};

/** One question for all: the system ignores one about the exact position that leaves out the rough one. */
export const requestPermissions = (names: string[]): Promise<PermissionStatuses> => {
  const answers = PermissionsAndroid.requestMultiple(names as Permission[]);
  const statuses = collectStatuses(names, (name) => answered(async () => statusOf[(await answers)[name as Permission]]));
  return orAsItStands(statuses, () => checkPermissions(names));
};

export const requestPermission = async (name: string): Promise<PermissionStatus> => {
  const statuses = await requestPermissions(name === ACCESS_FINE_LOCATION ? [ACCESS_COARSE_LOCATION, name] : [name]);
  return statuses[name];
};

const notificationStatus = ({ granted, canAskAgain }: { granted: boolean; canAskAgain: boolean }): PermissionStatus =>
  granted ? 'granted' : canAskAgain ? 'denied' : 'blocked';

export const checkNotifications = () => answered(async () => notificationStatus(await Notifications.getPermissionsAsync()));
export const requestNotifications = () => {
  const status = answered(async () => notificationStatus(await Notifications.requestPermissionsAsync()));
  return orAsItStands(status, checkNotifications);
};

export const checkIgnoreBatteryOptimizations = () =>
  answered(async () => ((await isBatteryOptimizationEnabledAsync()) ? 'denied' : 'granted'));

export const requestIgnoreBatteryOptimizations = () =>
  answered(async () => {
    await startActivityAsync(ActivityAction.REQUEST_IGNORE_BATTERY_OPTIMIZATIONS, { data: `package:${Application.applicationId}` });
    return checkIgnoreBatteryOptimizations();
  });

export const openAppSettings = (): Promise<void> => Linking.openSettings();
export const openBatterySettings = async (): Promise<void> => {
  await startActivityAsync(ActivityAction.IGNORE_BATTERY_OPTIMIZATION_SETTINGS);
};
