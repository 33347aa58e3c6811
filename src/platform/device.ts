import * as Application from 'expo-application';
import * as Device from 'expo-device';
import { build } from './build';

export const deviceModel = Device.modelName ?? 'Android';
export const deviceOs = Device.osVersion ?? '';
export const bundleId = Application.applicationId ?? build.bundleId;
export const isTablet = Device.deviceType === Device.DeviceType.TABLET;

/** The server that an empty "add server" field stands for. */
export const defaultServerAddress = build.defaultServerAddress;
