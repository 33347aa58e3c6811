import { decodeText } from '../../core/base64';
import { fetchWrapper } from '../../net/request';
import { buildProxyOrigin } from '../../net/servers';
import { createListeners } from '../../platform/subscription';
import { UtilsModule } from '../../platform/utils';
import { addressFromJid, flattenRefinements, parseAddress, type DeepLinkAddress, type Query } from './address';

export type EntityLink = { host: string; address: DeepLinkAddress };
export type ServerLink = { id?: string; host: string; username?: string; password?: string };
export type DeepLinkEvent =
  | { type: 'entity'; payload: EntityLink }
  | { type: 'server_add'; payload: ServerLink }
  | { type: 'unknown' }
  | { type: 'empty' }
  | { type: 'error'; error?: unknown };

const UNKNOWN: DeepLinkEvent = { type: 'unknown' };
const WORDS = ['app', 'json', 'query'];

const split = (url: string) => {
  const parts = /^([a-z][a-z\d+.-]*:)\/\/([^/?#]*)([^?#]*)(?:\?([^#]*))?/i.exec(url.trim());
  if (!parts) return undefined;
  const [, scheme, host, path, query = ''] = parts;
  return { scheme: scheme.toLowerCase(), host: host.toLowerCase(), path, query };
};

const readQuery = (text: string): Query => {
  const params = new URLSearchParams(text);
  const read = (key: string) => {
    const values = params.getAll(key);
    return values.length > 1 ? values : values[0];
  };
  return Object.fromEntries([...new Set(params.keys())].map((key) => [key, read(key)]));
};

const isText = (value: unknown): value is string => typeof value === 'string';
const textOrNone = (value: unknown) => (isText(value) ? value : undefined);

/**
 * What stands before an "@" is read by people as the server, while the phone connects to what follows it. A name without end, which no
 * server has, would fill the log-in page for good.
 */
const isHost = (host: unknown): host is string => isText(host) && /^[^@/?#\\\s]{1,260}$/.test(host);

const entity = (host: unknown, address: DeepLinkAddress | undefined): DeepLinkEvent =>
  isHost(host) && address ? { type: 'entity', payload: { host, address } } : UNKNOWN;

/** A link that names no server can add none. */
const serverAdd = ({ id, host, username, password }: Record<string, unknown>): DeepLinkEvent =>
  isHost(host)
    ? { type: 'server_add', payload: { id: textOrNone(id), host, username: textOrNone(username), password: textOrNone(password) } }
    : UNKNOWN;

/** Turns the app's own links into events, and keeps one link for the time after the log-in. */
export class LinksService {
  private readonly events = createListeners<DeepLinkEvent>();
  private pending?: EntityLink;

  readonly observable = {
    subscribe: (listener: (event: DeepLinkEvent) => void) => ({ unsubscribe: this.events.add(listener).remove }),
  };

  validate(url: string) {
    const parts = split(url);
    if (!parts) return false;
    const { scheme, host, path } = parts;
    if (scheme === 'quelm:') return WORDS.includes(host) && path !== '';
    const word = path.split('/').find(Boolean) ?? '';
    return scheme === 'https:' && host === UtilsModule.getConstants().DEEPLINK_HOST && WORDS.includes(word);
  }

  /** Tells whether the link may do what it says. */
  async parse(url: string, mayAddServer = true) {
    const event = await this.read(url).catch((error): DeepLinkEvent => ({ type: 'error', error }));
    const isAllowed = mayAddServer || event.type !== 'server_add';
    if (isAllowed) this.events.emit(event);
    return isAllowed;
  }

  setPending(link?: EntityLink) {
    this.pending = link;
  }

  consumePending() {
    const link = this.pending;
    this.pending = undefined;
    return link;
  }

  private async read(url: string): Promise<DeepLinkEvent> {
    if (!url) return { type: 'empty' };
    const { scheme, host, path, query: text } = split(url)!;
    const segments = path.split('/').filter(Boolean);
    const [word, ...args] = scheme === 'quelm:' ? [host, ...segments] : segments;
    const last = args.at(-1);
    if (word === 'app') return this.readApp(args, readQuery(text));
    if (!last) return UNKNOWN;
    if (word === 'json') return this.normalizeEntity(this.decodeJson(last));
    return this.normalizeEntity(await this.fetch(last));
  }

  private readApp([server, ...address]: string[], query: Query): DeepLinkEvent {
    if (server) return entity(decodeURIComponent(server), parseAddress(address, query));
    const { host, kind, jid } = query;
    if (isText(host) && isText(kind)) return entity(host, addressFromJid(kind, textOrNone(jid), flattenRefinements(query)));
    return serverAdd({ host: query.h, username: query.u, password: query.p });
  }

  private decodeJson(text: string): unknown {
    try {
      return JSON.parse(decodeText(decodeURIComponent(text)));
    } catch {
      return null;
    }
  }

  normalizeEntity(value: any): DeepLinkEvent {
    if (value === null || value === undefined) return UNKNOWN;
    const payload = value.payload ?? {};
    if (value.type === 'server_add') return serverAdd(payload);
    if (value.type !== 'entity') return { type: 'error' };
    const { host, kind, jid } = payload;
    if (jid !== undefined && jid !== null && !isText(jid)) return UNKNOWN;
    return entity(host, addressFromJid(kind, jid || undefined, flattenRefinements(payload)));
  }

  async fetch(id: string) {
    const { body } = await fetchWrapper(`${buildProxyOrigin(UtilsModule.getConstants().DEEPLINK_HOST)}/query/${id}`, {});
    return body;
  }
}

export const deepLinks = new LinksService();
