import type { Integrations } from './account/integrations';
import type { Settings } from './account/slices';
import type { ContainerEntry, LoginItemsReply } from './sets/itemQuery';
import type { InviteMap } from './sets/types';

/** What the steps of a connect know, and hand on to each other. */
export type Connection = {
  /** The first since the log-in. Every later one brings back a session that was lost. */
  isFirst: boolean;
  /** False once nobody waits for this connect any more. */
  isWanted: () => boolean;
  /** Waits for a work, and ends the connect there when it is not wanted any more. */
  wait: <T>(work: Promise<T>) => Promise<T>;
  /** These are there as soon as the server has been asked. */
  settings: Settings;
  reply: LoginItemsReply;
  /** The server's outside services, with what my department has set up for them. */
  integrations?: Integrations;
  /** Those that were known before the server was asked: what is pushed meanwhile is newer than its answer. */
  invitesBefore: InviteMap;
  vigilanceBefore: string | null;
  /** My sets, each with how far its content has come. */
  containers: ContainerEntry[];
  /** The incidents of which only groups are mine, with what was written to them. */
  incidentsAbove: ContainerEntry[];
};

/** One thing that is done at a connect. The next one waits for a promise that it gives. */
export type Step = (connection: Connection) => unknown;

type SessionWork = {
  /** When the store is filled and the session stands. */
  connected?: Step;
  /** Ends what the feature has begun; the log-out waits a moment for it. */
  loggedOut?: () => Promise<unknown>;
};

const brought: SessionWork[] = [];

/** For features: they are told in the order in which `features.ts` names them. */
export const registerSessionWork = (work: SessionWork) => void brought.push(work);

export const connectFeatures: Step = (connection) => brought.forEach(({ connected }) => connected?.(connection));
export const endFeatures = async () => {
  await Promise.all(brought.map(({ loggedOut }) => loggedOut?.()));
};
