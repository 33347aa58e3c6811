import type { ExternalIntegration } from '../account/slices';
import type { PttEvent } from './slice';

/** The services, by the names under which the server lists their integrations. */
export const TYPE = { WALKIEFLEET: 'walkiefleet', ZELLO: 'zello' } as const;
const SUPPORTED = new Set<string>(Object.values(TYPE));

export type PttListeners = { SESSION_EVENT: (event: PttEvent) => unknown; CHANNEL_EVENT: (event: PttEvent) => unknown };

/** One outside service. It reports to its listeners from `open` to `close`. */
export interface PttVendor {
  getId: () => ExternalIntegration['id'];
  getType: () => string;
  setTaskCreator: (create: (kind: string, data: unknown) => unknown) => void;
  open: (account: { user: string; password: string }, listeners: PttListeners) => void;
  close: () => void;
  setChannel: (jid: string) => void;
  talk: () => void;
  release: () => void;
}

const identity = ({ id }: ExternalIntegration, type: string) => ({ getId: () => id, getType: () => type, setTaskCreator: () => {} });

/** Nobody may believe to be heard who is not: a service without a client here stays disconnected. */
const silent = (integration: ExternalIntegration, type: string): PttVendor => {
  const nothing = () => {};
  return { ...identity(integration, type), open: nothing, close: nothing, setChannel: nothing, talk: nothing, release: nothing };
};

const START_MS = 200;
const ANSWER_MS = 2000;
const COLLEAGUE = 'bob';

/** Plays a service for an integration that says of itself that it is simulated. */
const simulated = (integration: ExternalIntegration, type: string): PttVendor => {
  let open: { user: string; listeners: PttListeners } | undefined;
  let next: ReturnType<typeof setTimeout> | undefined;
  const tell = (event: PttEvent) => open?.listeners.CHANNEL_EVENT(event);
  const after = (ms: number, work: () => void) => {
    clearTimeout(next);
    next = setTimeout(work, ms);
  };
  let isHeard = false;
  const fallSilent = () => {
    clearTimeout(next);
    tell({ state: 'OPEN' });
  };
  /** Whoever has talked gets an answer. */
  const release = () => {
    fallSilent();
    if (!isHeard) return;
    isHeard = false;
    after(ANSWER_MS, () => {
      tell({ state: 'BUSY', broadcaster: COLLEAGUE });
      after(ANSWER_MS, fallSilent);
    });
  };
  return {
    ...identity(integration, type),
    open: ({ user }, listeners) => {
      open = { user, listeners };
      listeners.SESSION_EVENT({ state: 'CONNECTED' });
      listeners.CHANNEL_EVENT({ state: 'OPEN' });
    },
    close: () => {
      clearTimeout(next);
      open?.listeners.SESSION_EVENT({ state: 'DISCONNECTED' });
      open = undefined;
    },
    setChannel: fallSilent,
    talk: () => {
      tell({ state: 'STARTING' });
      after(START_MS, () => {
        isHeard = true;
        tell({ state: 'BROADCASTING', broadcaster: open?.user });
      });
    },
    release,
  };
};

export const PttAdapterFactory = {
  TYPE,
  /** The service of the first supported integration that the server lists. */
  create: (integrations?: Record<string, ExternalIntegration[]>): PttVendor | undefined => {
    const [type, [integration] = []] =
      Object.entries(integrations ?? {}).find(([key, list]) => SUPPORTED.has(key) && list.length > 0) ?? [];
    if (!type || !integration) return undefined;
    return integration.extra?.simulated === true ? simulated(integration, type) : silent(integration, type);
  },
};
