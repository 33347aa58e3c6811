import { i18n } from '../i18n';
import { askPermissions } from '../platform/askPermissions';
import { androidApiLevel, Permissions } from '../platform/permissions';
import { offerSettings } from '../ui/offerSettings';

/** What this version of Android has a permission for: the pictures themselves, and the places that are stored in them. */
export const mediaPermissions = (apiLevel: number) => [
  ...(apiLevel < 33 ? [Permissions.READ_EXTERNAL_STORAGE] : []),
  ...(apiLevel >= 29 ? [Permissions.ACCESS_MEDIA_LOCATION] : []),
];

const TITLE = 'Required media permissions are not granted';
const TEXT = 'Would you like to go to device Settings to grant the required media permissions?';

/** Makes sure that the phone's pictures can be read. After "settings" it has to be asked again, once the user is back. */
export const requestMediaPermission = async (): Promise<'granted' | 'denied' | 'settings'> => {
  const statuses = await askPermissions(mediaPermissions(androidApiLevel));
  if (Object.values(statuses).every((status) => status === 'granted')) return 'granted';
  return (await offerSettings(TITLE, '', i18n.getFixedT('en'), TEXT)) ? 'settings' : 'denied';
};
