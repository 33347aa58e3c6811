import { build } from './build';

const agent = globalThis.navigator?.userAgent ?? '';
const [, browser = 'Browser', version = ''] = /(Edg|OPR|SamsungBrowser|Firefox|Chrome|Version)\/(\d+)/.exec(agent) ?? [];
const [, system = ''] = /\(([^;)]+(?:; [^;)]+)?)/.exec(agent) ?? [];

export const deviceModel = `${browser} ${version}`.trim();
export const deviceOs = system;
export const bundleId = build.bundleId;
export const isTablet = Math.min(globalThis.screen?.width ?? 0, globalThis.screen?.height ?? 0) >= 600;

/** The server that an empty "add server" field stands for: the one that this page came from. */
export const defaultServerAddress = globalThis.location?.host ?? build.defaultServerAddress;
