/*
 * Checks which categories an API level calls for, in which order, and how the statuses of one
 * category become a single one.
 */
import { Permissions, type PermissionStatus } from '../platform/permissions';
import { getCategoryStatus, requirementsOf } from './requiredPermissions';

/**
 * Keeps the third part of the key: "login:permissionWizard:camera" gives "camera".
 */
const titles = (apiLevel: number) => requirementsOf(apiLevel).map(({ title }) => title.split(':')[2]);

test.each([
  [34, ['location', 'backgroundLocation', 'microphone', 'camera', 'nearbyDevices', 'notifications', 'unrestrictedBattery']],
  [32, ['location', 'backgroundLocation', 'microphone', 'camera', 'nearbyDevices', 'unrestrictedBattery']],
  [30, ['location', 'backgroundLocation', 'microphone', 'camera', 'unrestrictedBattery']],
  [28, ['location', 'microphone', 'camera']],
])('Android %i asks for %j', (apiLevel, expected) => expect(titles(apiLevel)).toEqual(expected));

// The rough position is listed first in its category, so denied and blocked together give denied.
// A status that is missing counts as unavailable.
test.each<[PermissionStatus | undefined, PermissionStatus | undefined, PermissionStatus]>([
  ['granted', 'granted', 'granted'],
  ['granted', 'blocked', 'blocked'],
  ['denied', 'blocked', 'denied'],
  ['granted', undefined, 'unavailable'],
])('a rough position that is %s and an exact one that is %s count as %s', (coarse, fine, expected) => {
  const statuses = { [Permissions.ACCESS_COARSE_LOCATION]: coarse!, [Permissions.ACCESS_FINE_LOCATION]: fine! };
  // Location applies from level 0 and heads the table, so it is the first entry here.
  expect(getCategoryStatus(requirementsOf(0)[0], statuses)).toBe(expected);
});
