export type PermissionStatus = 'granted' | 'denied' | 'blocked' | 'limited' | 'unavailable';
export type PermissionStatuses = Record<string, PermissionStatus>;

const android = <Name extends string>(name: Name) => `android.permission.${name}` as const;

/** The permissions by the names that Android gives them; they also serve as keys of what is stored about them. */
export const Permissions = {
  ACCESS_COARSE_LOCATION: android('ACCESS_COARSE_LOCATION'),
  ACCESS_FINE_LOCATION: android('ACCESS_FINE_LOCATION'),
  ACCESS_BACKGROUND_LOCATION: android('ACCESS_BACKGROUND_LOCATION'),
  ACCESS_MEDIA_LOCATION: android('ACCESS_MEDIA_LOCATION'),
  RECORD_AUDIO: android('RECORD_AUDIO'),
  CAMERA: android('CAMERA'),
  READ_EXTERNAL_STORAGE: android('READ_EXTERNAL_STORAGE'),
  BLUETOOTH_CONNECT: android('BLUETOOTH_CONNECT'),
  BLUETOOTH_SCAN: android('BLUETOOTH_SCAN'),
};

/** A question that fails leaves its permission "unavailable": somebody waits for an answer. */
export const answered = async (question: () => Promise<PermissionStatus>): Promise<PermissionStatus> => {
  try {
    return await question();
  } catch {
    return 'unavailable';
  }
};

export const collectStatuses = async (names: string[], ask: (name: string) => Promise<PermissionStatus>): Promise<PermissionStatuses> => {
  const statuses: PermissionStatuses = {};
  // One after another: two questions at once would hide each other.
  for (const name of names) statuses[name] = await ask(name);
  return statuses;
};
