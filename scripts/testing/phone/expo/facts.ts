/*
 * Answers the app's questions about the phone from one shared device object and from app.json. The
 * network, language, link, secrets and battery restriction are read from the device when asked, so
 * a change shows in the next answer, while most other values are constants. A change of the
 * network is also sent out as an event.
 */
import { createHash, randomBytes, randomUUID } from 'node:crypto';
import { join } from 'node:path';
import type { App } from '../app';
import type { StandIn } from '../expoBridge';
import { read } from '../sources';

const { expo: config } = JSON.parse(read(join(__dirname, '../../../../app.json')));

/** What the phone knows about itself and the app. */
export const facts = ({ device, emitExpo }: App): Record<string, StandIn> => {
  const network = () => ({
    type: device.isOnline ? 'WIFI' : 'NONE',
    isConnected: device.isOnline,
    isInternetReachable: device.isOnline,
  });
  // The state is built anew for each event, so a listener gets the same answer as somebody who
  // calls getNetworkStateAsync at that moment.
  device.network.add(() => emitExpo('ExpoNetwork', 'onNetworkStateChanged', network()));
  // Only the first hyphen is removed: 'SHA-256' becomes 'SHA256', a name that createHash knows.
  // The hash is returned unfinished, because one caller wants it as encoded text and the other as
  // raw bytes.
  const digest = (algorithm: string, data: string | Uint8Array) => createHash(algorithm.replace('-', '')).update(data);
  return {
    NativeModulesProxy: { constants: { viewManagersMetadata: {}, modulesConstants: {}, exportedMethods: {} } },
    ExponentConstants: {
      constants: { manifest: JSON.stringify(config), deviceName: 'Stand-in', executionEnvironment: 'bare', statusBarHeight: 24 },
    },
    ExpoApplication: {
      applicationId: config.android.package,
      applicationName: config.name,
      nativeApplicationVersion: config.version,
      nativeBuildVersion: '1',
      androidId: 'a1b2c3d4e5f60718',
      getInstallReferrerAsync: () => '',
    },
    ExpoDevice: {
      isDevice: true,
      brand: 'Stand-in',
      manufacturer: 'Stand-in',
      modelName: 'Stand-in',
      deviceType: 1,
      osName: 'Android',
      osVersion: '15',
      platformApiLevel: 35,
      deviceName: 'Stand-in',
      designName: null,
      productName: null,
      deviceYearClass: 2024,
      totalMemory: 8e9,
      supportedCpuArchitectures: ['arm64-v8a'],
      hasPlatformFeatureAsync: () => true,
      osBuildId: '1',
      osInternalBuildId: '1',
      osBuildFingerprint: '1',
    },
    ExpoCrypto: {
      getRandomValues: (array: Uint8Array) => void array.set(randomBytes(array.length)),
      randomUUID: () => randomUUID(),
      digestStringAsync: (algorithm: string, text: string, { encoding }: { encoding: 'hex' | 'base64' }) =>
        digest(algorithm, text).digest(encoding),
      // The result goes into the caller's buffer, which must hold the whole hash: SHA-256 needs 32
      // bytes, and set throws a RangeError when there are fewer.
      digest: (algorithm: string, output: Uint8Array, data: Uint8Array) => void output.set(digest(algorithm, data).digest()),
    },
    ExpoLocalization: {
      // The language is cut by position, so 'de-DE' gives 'de' and 'DE'. That needs a language of
      // two letters; without a region, as in 'de', regionCode is an empty string.
      getLocales: () => [
        {
          languageTag: device.language,
          languageCode: device.language.slice(0, 2),
          regionCode: device.language.slice(3),
          textDirection: device.language.startsWith('ar') ? 'rtl' : 'ltr',
          measurementSystem: 'metric',
          decimalSeparator: '.',
          digitGroupingSeparator: ',',
        },
      ],
      getCalendars: () => [{ calendar: 'gregory', timeZone: 'Europe/Berlin', uses24hourClock: true, firstWeekday: 2 }],
    },
    ExpoNetwork: { getNetworkStateAsync: network, getIpAddressAsync: () => '192.168.1.20' },
    ExpoBattery: {
      isSupported: true,
      getBatteryLevelAsync: () => 0.8,
      getBatteryStateAsync: () => 1,
      isLowPowerModeEnabledAsync: () => false,
      isBatteryOptimizationEnabledAsync: () => !device.isUnrestricted,
    },
    ExpoSecureStore: {
      // A key that is not stored gives null, but a stored empty string comes back as it is, since
      // ?? replaces only null and undefined.
      getValueWithKeyAsync: (key: string) => device.secrets.get(key) ?? null,
      // Here the value comes before the key, while the device's store takes the key first.
      setValueWithKeyAsync: (value: string, key: string) => void device.secrets.set(key, value),
      deleteValueWithKeyAsync: (key: string) => void device.secrets.delete(key),
    },
    ExpoLinking: { getLinkingURL: () => device.link, clearInitialURL: () => void (device.link = null) },
  };
};
