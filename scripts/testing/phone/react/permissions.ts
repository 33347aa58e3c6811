/*
 * Answers checks from the grants of the device and hands requests on to the device.
 */
import type { App } from '../app';
import type { Methods } from '../reactBridge';

export const permissions = ({ activity, device }: App): Record<string, Methods> => {
  // Only a permission that is not granted yet needs an activity. The async methods below turn the
  // throw into a rejected promise.
  const ask = (name: string) => {
    if (device.grants.get(name) !== 'granted' && !activity.exists())
      throw new Error('Tried to use permissions API while not attached to an Activity.');
    return device.ask(name);
  };
  return {
    PermissionsAndroid: {
      checkPermission: async (name: string) => device.grants.get(name) === 'granted',
      requestPermission: async (name: string) => ask(name),
      requestMultiplePermissions: async (names: string[]) => Object.fromEntries(names.map((name) => [name, ask(name)])),
    },
  };
};
