/*
 * Holds the account's share of the store: settings, the list of servers, the state of the login
 * and a row of single facts. Handlers are keyed by action type and return the next value without
 * changing the current one. Only settings and preventAffiliationFlashMessages answer to
 * CLEAR_STATE here. The status texts of authentication are more than labels, since hasConnection
 * decides by them.
 */
import { without } from '../../core/without';
import type { ServerEntry, ServerMap } from '../../net/servers';
import { slice } from '../../store/slice';

export const MapMode = { VIEW: 0, EDIT: 1 } as const;

export type ExternalIntegration = { id: string | number; type: string; [field: string]: any };
export type Settings = {
  map: { mode: number; [field: string]: unknown };
  oidProviders: any[];
  map_defaults_json: Record<string, any>;
  external_integrations?: Record<string, ExternalIntegration[]>;
  domain?: string;
  panicButtonEnabled?: boolean;
  allowResetPassword?: boolean;
  capabilities?: Record<string, any>;
  aboutPageUrl?: string;
  /** The server can send text messages. */
  use_twilio?: boolean;
  /** False where the server's owner wants no crash reports. */
  bugsnag_enabled?: boolean;
  /** Of this device as it sees itself, and as the server sees it. */
  localIP?: string;
  serverIP?: string;
};
type Authentication = { status: string; reason?: unknown };
export type LoginCredentials = { username?: string; touched?: boolean };
type StatusColor = { value: string; color?: string };

type SettingsAction =
  | { type: 'SET_SETTINGS'; settings: Partial<Settings> }
  | { type: 'UPDATE_EXTERNAL_INTEGRATIONS'; externalIntegration: ExternalIntegration }
  | { type: 'REMOVE_EXTERNAL_INTEGRATION'; externalIntegrationType: string; externalIntegrationId: string | number }
  | { type: 'SET_IP_SETTINGS'; ipType: 'localIP' | 'serverIP'; ip: string }
  | { type: 'SET_MAP_MODE'; payload: { mode: number } };

type ServersAction =
  | { type: 'SET_SERVERS'; servers?: ServerMap }
  | { type: 'ADD_SERVER'; serverData: ServerEntry & { id: string } }
  | { type: 'REMOVE_SERVER'; serverId: string }
  | { type: 'EDIT_SERVER'; serverId: string; serverData: Partial<ServerEntry> };

/**
 * These texts must match the handler keys of authentication to the letter, including the space at
 * the end of one of them.
 */
type SessionAction =
  | { type: 'LOGGED_OUT' | 'CONNECTING' | 'CONNECTING_AUTH_COMPLETE' | 'LOGIN_COMPLETE' | 'DISCONNECTED' }
  | { type: 'DICONNECTED_UNAUTHORIZED ' | 'RECONNECTING' | 'OPEN_ELSEWHERE' | 'RECONNECT_COMPLETE' }
  | { type: 'LOGIN_FAILURE'; error: unknown };

/**
 * One union serves the small slices at the end, each of which handles just its own part of it.
 */
type FactAction =
  | { type: 'SET_SERVER'; server: string | null }
  | { type: 'SET_LOGIN_CREDENTIALS'; loginCredentials: LoginCredentials }
  | { type: 'SET_STATUS_COLORS'; statusColors: StatusColor[] }
  | { type: 'SET_OS_VER'; osver: string }
  | { type: 'SET_PLATFORM'; platform: string }
  | { type: 'SET_APP_VERSION'; appVersion: string }
  | { type: 'PREVENT_AFFILIATION_FLASH_MESSAGES'; prevent: boolean }
  | { type: 'SET_INITIAL_LOGIN'; initialLogin: boolean }
  | { type: 'PASSWORD_MEMORY_ALLOWED'; value: Record<string, any> }
  | { type: 'IOS_BACKGROUND_PUSH_NOTIFICATION_MODE'; status: boolean }
  | { type: 'SET_FIRST_LOGIN'; payload: boolean };

/**
 * The map can be edited until settings say otherwise. CLEAR_STATE gives back this same object, so
 * it must not be changed in place.
 */
const START_SETTINGS: Settings = { map: { mode: MapMode.EDIT }, oidProviders: [], map_defaults_json: {} };

/**
 * Copies each level down to the list of one type, so the lists of other types keep their identity.
 * A type without a list starts from an empty one.
 */
const withIntegrations = (current: Settings, type: string, change: (list: ExternalIntegration[]) => ExternalIntegration[]): Settings => ({
  ...current,
  external_integrations: { ...current.external_integrations, [type]: change(current.external_integrations?.[type] ?? []) },
});

export const settings = slice<Settings, SettingsAction>(START_SETTINGS, {
  // Lays over the top level only: fields that are not given stay, but a given map replaces the
  // whole old one, mode included.
  SET_SETTINGS: (current, action) => ({ ...current, ...action.settings }) as Settings,
  // A known id is replaced where it stands, so the order holds: with ids 1 and 2, a new 2 stays
  // second, while a 3 goes to the end. Ids are compared strictly, so 5 and "5" are two
  // integrations.
  UPDATE_EXTERNAL_INTEGRATIONS: (current, { externalIntegration: given }) =>
    withIntegrations(current, given.type, (list) =>
      list.some(({ id }) => id === given.id) ? list.map((old) => (old.id === given.id ? given : old)) : [...list, given],
    ),
  // Removing the last one leaves an empty list under its type, and so does removing from a type
  // that had none. Callers that care look first, as updateSettingsExtIntegration does.
  REMOVE_EXTERNAL_INTEGRATION: (current, action) =>
    withIntegrations(current, action.externalIntegrationType, (list) => list.filter(({ id }) => id !== action.externalIntegrationId)),
  SET_IP_SETTINGS: (current, { ipType, ip }) => ({ ...current, [ipType]: ip }),
  // Copies the map's other fields along, which SET_SETTINGS would drop.
  SET_MAP_MODE: (current, { payload }) => ({ ...current, map: { ...current.map, mode: payload.mode } }),
  CLEAR_STATE: () => START_SETTINGS,
});

export const servers = slice<ServerMap, ServersAction>(
  {},
  {
    // No list means no servers; the old ones are not kept.
    SET_SERVERS: (_, action) => action.servers ?? {},
    // The id becomes the key, and of the rest only name and address are stored. An id already in
    // use is overwritten.
    ADD_SERVER: (map, { serverData: { id, name, address } }) => ({ ...map, [id]: { name, address } }),
    REMOVE_SERVER: (map, { serverId }) => without(map, serverId),
    // Fields that are not given keep their value. An unknown id gets a new entry with just the
    // given fields.
    EDIT_SERVER: (map, { serverId, serverData }) => ({ ...map, [serverId]: { ...map[serverId], ...serverData } }),
  },
);

/**
 * Makes a handler that replaces the whole value, so the reason of an earlier failure is gone at
 * the next status.
 */
const status = (text: string) => () => ({ status: text });

export const authentication = slice<Authentication, SessionAction>(
  { status: 'offline' },
  {
    LOGGED_OUT: status('logged out'),
    CONNECTING: status('connecting'),
    CONNECTING_AUTH_COMPLETE: status('success'),
    LOGIN_COMPLETE: status('complete'),
    // The only status with a reason, passed on as it came.
    LOGIN_FAILURE: (_, { error }) => ({ status: 'failure', reason: error }),
    DISCONNECTED: status('disconnected'),
    'DICONNECTED_UNAUTHORIZED ': status('disconnected unauthorized'),
    OPEN_ELSEWHERE: status('open elsewhere'),
    RECONNECTING: status('reconnecting'),
    RECONNECT_COMPLETE: status('reconnect complete'),
  },
);

/**
 * "success" is left out on purpose of the check: it follows CONNECTING_AUTH_COMPLETE, when
 * LOGIN_COMPLETE is still to come.
 */
const CONNECTED_STATES = new Set(['complete', 'reconnect complete']);

/** Whether a session stands, so that the server can be asked. */
export const hasConnection = ({ authentication: { status } }: { authentication: Authentication }) => CONNECTED_STATES.has(status);

/**
 * The key into servers by which currentServer finds the entry; null when none is chosen.
 */
export const server = slice<string | null, FactAction>(null, { SET_SERVER: (_, action) => action.server });
export const loginCredentials = slice<LoginCredentials, FactAction>({}, { SET_LOGIN_CREDENTIALS: (_, action) => action.loginCredentials });
/**
 * Turns the list into a lookup from value to colour. A missing or empty colour becomes white, and
 * of two entries with the same value the later one wins.
 */
export const statusColors = slice<Record<string, string>, FactAction>(
  {},
  { SET_STATUS_COLORS: (_, action) => Object.fromEntries(action.statusColors.map(({ value, color }) => [value, color || '#FFFFFF'])) },
);
export const osVersion = slice<string, FactAction>('', { SET_OS_VER: (_, { osver }) => osver });
export const platform = slice<string, FactAction>('', { SET_PLATFORM: (_, action) => action.platform });
export const appVersion = slice<string, FactAction>('', { SET_APP_VERSION: (_, action) => action.appVersion });
export const preventAffiliationFlashMessages = slice<boolean, FactAction>(false, {
  PREVENT_AFFILIATION_FLASH_MESSAGES: (_, { prevent }) => prevent,
  // Whoever signs out while a roster is being saved does not come to the end of it.
  CLEAR_STATE: () => false,
});
export const initialLogin = slice<boolean, FactAction>(true, { SET_INITIAL_LOGIN: (_, action) => action.initialLogin });
/**
 * Adds to what is known instead of replacing it: { a: true } followed by { b: false } leaves both,
 * and a repeated key takes the newer value.
 */
export const passwordMemoryAllowed = slice<Record<string, any>, FactAction>(
  {},
  { PASSWORD_MEMORY_ALLOWED: (allowed, { value }) => ({ ...allowed, ...value }) },
);
export const iOSBackgroundPushNotifcationMode = slice<boolean, FactAction>(false, {
  IOS_BACKGROUND_PUSH_NOTIFICATION_MODE: (_, action) => action.status,
});
export const isFirstLogin = slice<boolean, FactAction>(false, { SET_FIRST_LOGIN: (_, { payload }) => payload });
