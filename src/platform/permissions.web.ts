import { i18n } from '../i18n';
import { openAndClose } from './browserDevices';
import { answered, collectStatuses, Permissions, type PermissionStatus } from './permissionTypes';
import { settle } from './settle';
import { showToast } from './toast';

export { Permissions, type PermissionStatus, type PermissionStatuses } from './permissionTypes';

/** A browser counts as this version of Android; another one can be set to see what its users are asked. */
export const androidApiLevel = Number(globalThis.localStorage?.getItem('androidApiLevel')) || 33;

const kinds: Record<string, 'geolocation' | 'microphone' | 'camera'> = {
  [Permissions.ACCESS_COARSE_LOCATION]: 'geolocation',
  [Permissions.ACCESS_FINE_LOCATION]: 'geolocation',
  [Permissions.RECORD_AUDIO]: 'microphone',
  [Permissions.CAMERA]: 'camera',
};

const statusOf = { granted: 'granted', prompt: 'denied', default: 'denied', denied: 'blocked' } as const;

const focusMs = 1000;

/** Firefox tells it only to the window that has the focus, and nobody may have to wait for that to be signed in. */
const isThere = async (input: MediaDeviceKind) => {
  const devices = await settle(navigator.mediaDevices.enumerateDevices(), focusMs).catch(() => undefined);
  return !devices || devices.some(({ kind }) => kind === input);
};
const inputs: Partial<Record<string, MediaDeviceKind>> = { microphone: 'audioinput', camera: 'videoinput' };

/** What a browser has no permission for counts as granted. A device that is missing cannot be allowed either. */
export const checkPermission = (name: string) =>
  answered(async () => {
    const kind = kinds[name];
    if (!kind) return 'granted';
    const status = statusOf[(await navigator.permissions.query({ name: kind as PermissionName })).state];
    const input = inputs[kind];
    return status === 'blocked' || !input || (await isThere(input)) ? status : 'unavailable';
  });

const locate = async () => {
  const permission = await navigator.permissions.query({ name: 'geolocation' });
  await new Promise((found, failed) => {
    navigator.geolocation.getCurrentPosition(found, failed, { maximumAge: Infinity });
    // A first position can take long, and only the answer matters here.
    permission.onchange = failed;
  });
};

/** A browser asks when something is used. */
const use = { geolocation: locate, microphone: () => openAndClose({ audio: true }), camera: () => openAndClose({ video: true }) };

// Somebody may never answer the browser's question.
const patienceMs = 60_000;

export const requestPermission = (name: string) =>
  answered(async () => {
    const status = await checkPermission(name);
    if (status !== 'denied') return status;
    return settle(use[kinds[name]](), patienceMs).then(
      () => 'granted',
      () => checkPermission(name),
    );
  });

export const checkPermissions = (names: string[]) => collectStatuses(names, checkPermission);
export const requestPermissions = (names: string[]) => collectStatuses(names, requestPermission);

export const checkNotifications = () => answered(async () => (globalThis.Notification ? statusOf[Notification.permission] : 'granted'));

export const requestNotifications = () =>
  answered(async () => {
    if (globalThis.Notification) await settle(Notification.requestPermission(), patienceMs).catch(() => undefined);
    return checkNotifications();
  });

export const checkIgnoreBatteryOptimizations = async (): Promise<PermissionStatus> => 'granted';
export const requestIgnoreBatteryOptimizations = checkIgnoreBatteryOptimizations;

// No page can open the browser's settings.
const hint = async () => showToast(i18n.t('mobile:permissions:alertBodyChange'));
export const openAppSettings: () => Promise<void> = hint;
export const openBatterySettings: () => Promise<void> = hint;
