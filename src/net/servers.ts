/*
 * Keeps the known servers, the chosen one and the language in memory, and hands each change to
 * Config without waiting for it. Endpoints take the server chosen at the moment of the call, so
 * one built earlier keeps its old address.
 */
import { Config } from '../core/deviceConfig';
import { languageOf } from '../i18n';
import { deviceLocale } from '../platform/locale';

export type ServerEntry = { name: string; address: string };
export type ServerMap = Record<string, ServerEntry>;

let servers: ServerMap = {};
let current: string | undefined;
let language: string | undefined;

export const ServerRegistry = {
  // Also undefined while the chosen id is missing from the map, so id and map may be set in either
  // order.
  getServer: (): ServerEntry | undefined => (current ? servers[current] : undefined),
  setServer: (id?: string | null) => {
    current = id || undefined;
    void Config.set('server', id ?? '');
  },
  setServers: (map?: ServerMap) => {
    servers = map ?? {};
    void Config.set('servers', JSON.stringify(map ?? []));
  },
  getLanguage: async () => {
    // Config is asked only until a language is known. With nothing stored, a device locale "de-AT"
    // is passed on as "de".
    language ??= languageOf((await Config.get('language')) || deviceLocale().slice(0, 2));
    return language;
  },
  setLanguage: (code: string) => {
    language = code;
    void Config.set('language', code);
  },
};

/** Host and port of an address as people copy it, from "https://host:8443/" for example. */
export const hostOf = (text: string) =>
  text
    .trim()
    .replace(/^[a-z][a-z\d+.-]*:\/\//i, '')
    .replace(/[/?#].*$/s, '');

export const buildProxyOrigin = (host: string) => `https://${host}`;
export const buildEndpoint = (path: string) => `https://${ServerRegistry.getServer()?.address ?? ''}${path}`;
