import { CrashReporter } from '../platform/crash';
import { DatabaseModule } from '../platform/database';
import { createListeners } from '../platform/subscription';
import { sameLogin } from '../core/loginNumber';
import { createRunner } from '../core/runner';
import { mapValues, pauseAfter } from '../core/utils';
import { LocalDatabase, locked, type QueueRow } from './database';
import { isRefusal, RequestError } from './request';

export const OfflineRequestType = {
  MESSAGE: 'message',
  UPLOAD: 'upload',
  SITREP: 'sitrep',
  SITREP_UPDATE: 'sitrep-update',
  SITREP_SUBSTATE: 'sitrep-substate',
  FEATURE: 'feature',
  FEATURE_DELETE: 'feature-delete',
  PROFILE_UPDATE: 'profile-update',
  PUBLISH: 'publish',
} as const;

type RequestType = (typeof OfflineRequestType)[keyof typeof OfflineRequestType];
type OfflineRequest = { type: RequestType; [field: string]: any };

/** `wasTried`: the server may have it already. `refusal`: why the server does not want it, "" when it did not say. */
type Marks = { wasTried?: true; refusal?: string };
export type Queued<R = any> = { id: number; type: string; request: R & Marks };

/** The piece size of resumable uploads. */
export const CHUNK_SIZE = 1_000_000;

/** A request that has no answer by then counts as failed, or it would hold up everything behind it. */
export const ANSWER_TIMEOUT = 60_000;

type Requests = Record<string, (...given: any[]) => Promise<any>>;

export type Handler<R = any, Q extends Requests = any> = {
  /** False while its rows cannot go out: others pass them. */
  isReady?: () => boolean;
  /** The conversation or the object: what is written about the same goes out in its order, whatever happens. */
  about?: (request: R) => string | Promise<string>;
  /** Looks at a request before its row is written: gives what the row is to hold, or nothing when another row holds it now. */
  admit?: (request: R) => Promise<R | undefined>;
  /** This device could not note it down: `send` does without the queue. Without this, whoever has made the request hears of the failure. */
  unkept?: (request: R, send: () => Promise<unknown>, failure: unknown) => Promise<void>;
  /**
   * All that `process` asks the server for. It gets them back as `ask`: once its log-in is over, they fail before anything is sent,
   * which would go out in the name of whoever has signed in since.
   */
  requests?: Q;
  /**
   * Completes when the server has it, with the request that takes its place if there is more to do. A refusal (see `isRefusal`)
   * is the end of it, after any other failure it is tried again. `isOurs` tells whether this account's database is still open:
   * nothing may be written into another one.
   */
  process: (request: R & Marks, ask: Q, isOurs: () => boolean) => Promise<OfflineRequest | void>;
  /** Tells the person. The row goes, unless this gives true: then it stays until `reviseRequest`. */
  refused?: (request: R, reason: string) => boolean | void;
  /** The server has it, and its row is gone. */
  done?: (request: R) => void;
};

const handlers = new Map<string, Handler>();

/** Each kind of write is brought by those who know how it is sent. Until then its rows are passed over. */
export const registerHandler = (type: RequestType, handler: Handler) => void handlers.set(type, handler);

let sendRest = async () => false;

/** What goes out when nothing else can: `send` tells whether there is more of it. */
export const registerRest = (send: typeof sendRest) => {
  sendRest = send;
};

const known = new Set<string>(Object.values(OfflineRequestType));
const SOON = 100;
/** After so many tries without an answer, a request holds up only what is about the same. */
const PATIENCE = 3;

const rows = () => LocalDatabase.getTable('uploadItems');

/** Tells later whether the same account is still the one whose database is open. */
export const ofThisAccount = () => {
  const name = DatabaseModule.name();
  return () => DatabaseModule.name() === name;
};

/** Everything that the server does not have yet, in the order in which it was written. */
export const queuedRequests = async (): Promise<Queued[]> =>
  ((await rows().getDict()) as QueueRow[])
    .sort((a, b) => a.id - b.id)
    .map(({ id, type, value }) => ({ id, type, request: JSON.parse(value ?? '{}') }));

const isWaiting = ({ request }: Queued) => request.refusal === undefined;

const refusals = createListeners<void>();
/** The server has refused something, or somebody has decided what becomes of it. */
export const onRefusals = refusals.add;

/** Requests without an answer yet, by account. A log-out does not end them. */
const onTheirWay = new Set<string>();
const tries = new Map<string, number>();
const keyOf = ({ id }: Queued) => `${DatabaseModule.name()} ${id}`;
const triesOf = (queued: Queued) => tries.get(keyOf(queued)) ?? 0;

/** What can still be changed, because nothing of it has been sent. */
export const waitingRequests = async () => (await queuedRequests()).filter((queued) => isWaiting(queued) && !onTheirWay.has(keyOf(queued)));
export const changeRequest = ({ id, type }: { id: number; type: string }, request: unknown) => rows().set(id, type, request);

/** Whether the session still stands that started the queue. */
let isConnected = () => false;

const canGo = ({ type }: Queued) => {
  const handler = handlers.get(type);
  return handler ? (handler.isReady?.() ?? true) : !known.has(type);
};

/** The requests that may go out now, of those that have been tried too often or of the others. */
const freeRequests = async (areStuck: boolean) => {
  const held = new Set<string>();
  const free: Queued[] = [];
  for (const queued of (await queuedRequests()).filter(isWaiting)) {
    const { id, type, request } = queued;
    const about = (await handlers.get(type)?.about?.(request)) ?? String(id);
    const isFree = !held.has(about) && !onTheirWay.has(keyOf(queued)) && canGo(queued);
    if (isFree && areStuck === triesOf(queued) >= PATIENCE) free.push(queued);
    held.add(about);
  }
  return areStuck ? free.sort((a, b) => triesOf(a) - triesOf(b)) : free;
};

/** Takes the next request to send it, and notes that it may have arrived from now on. */
const take = (areStuck: boolean, isOurs: () => boolean) =>
  locked(async () => {
    const [next] = await freeRequests(areStuck);
    if (!next || !isOurs()) return undefined;
    const key = keyOf(next);
    onTheirWay.add(key);
    if (!next.request.wasTried) await changeRequest(next, { ...next.request, wasTried: true }).catch(CrashReporter.report);
    return { ...next, key };
  });

/** Puts into the row what is left to do, unless it has been taken back meanwhile. */
const settle = ({ id }: Queued, isOurs: () => boolean, left?: OfflineRequest) =>
  locked(async () => {
    if (!isOurs() || !(await rows().get(id)) || !isOurs()) return;
    if (!left) return rows().delete(id);
    const { type, ...request } = left;
    return changeRequest({ id, type }, request);
  });

const refuse = async (queued: Queued, isOurs: () => boolean, refusal = '') => {
  const { type, request } = queued;
  const isKept = handlers.get(type)?.refused?.(request, refusal);
  await settle(queued, isOurs, isKept ? { ...request, type: type as RequestType, refusal } : undefined);
  refusals.emit();
};

/** The requests of a handler, as long as its log-in lasts. What is on its way by then is not cut off: its answer is still noted. */
const during = (isSameLogin: () => boolean, requests: Requests = {}) =>
  mapValues(requests, (request) => async (...given: unknown[]) => {
    if (!isSameLogin()) throw new RequestError('The log-in is over');
    return request(...given);
  });

/** Sends one request. Gives how long to wait before the next, and nothing when there is none. */
const sendNext = async (areStuck: boolean) => {
  const isOurs = ofThisAccount();
  const isSameLogin = sameLogin();
  const next = await take(areStuck, isOurs);
  if (!next) return !areStuck && (await sendRest()) ? SOON : undefined;
  const { key, type, request } = next;
  try {
    const handler = handlers.get(type);
    const left = (await handler?.process(request, during(isSameLogin, handler.requests), isOurs)) ?? undefined;
    // Even after a log-out: what the server has must not go out again.
    await settle(next, isOurs, left);
    if (!left && isSameLogin()) handler?.done?.(request);
  } catch (error) {
    // After a log-out nobody would hear of the refusal, so it is left to the next log-in.
    if (isRefusal(error) && isSameLogin()) await refuse(next, isOurs, error.reason);
    else {
      if (!(error instanceof RequestError)) CrashReporter.report(error);
      return missed(key, areStuck);
    }
  } finally {
    onTheirWay.delete(key);
  }
  tries.delete(key);
  if (areStuck) fresh.start();
  return SOON;
};

/** Without a connection it is no fault of the request, and the next connection starts the queue. */
const missed = (key: string, areStuck: boolean) => {
  if (!isConnected()) return undefined;
  const count = (tries.get(key) ?? 0) + 1;
  tries.set(key, count);
  if (areStuck || count < PATIENCE) return pauseAfter(count);
  stuck.start(pauseAfter(count));
  return SOON;
};

const fresh = createRunner(() => sendNext(false));
/** Beside the other, so that a request that never gets an answer costs nobody else the wait for it. */
const stuck = createRunner(() => sendNext(true));

/** Starts the queue with each new connection: what was sent over the former one may wait for its answer in vain. */
export const processOfflineQueue = (connected = () => false) => {
  isConnected = connected;
  fresh.restart();
  stuck.restart();
};

/** A log-out ends the run; what waits, and what is still written then, waits for its own account. */
export const stopOfflineQueue = () => {
  fresh.stop();
  stuck.stop();
};

/** There is something to send. */
export const startQueue = () => fresh.start();

/** Keeps a write on the device until the server has it, across lost connections and restarts. */
export const queueRequest = async ({ type, ...request }: OfflineRequest) => {
  const [isOurs, isSameLogin, handler] = [ofThisAccount(), sameLogin(), handlers.get(type)];
  const write = async () => {
    const admitted = handler?.admit ? await handler.admit(request) : request;
    if (admitted && isOurs()) await rows().insert({ type, value: JSON.stringify(admitted) });
    // It has gone into another row, which may have been refused.
    if (!admitted) refusals.emit();
  };
  await locked(write).catch((failure) => {
    if (!handler?.unkept || !isSameLogin()) throw failure;
    const ask = during(isSameLogin, handler.requests);
    return handler.unkept(request, () => handler.process(request, ask, isOurs), failure);
  });
  startQueue();
};

/** Sends a refused request again as `change` makes it, or takes any request back when nothing is left of it. */
export const reviseRequest = async (isMeant: (queued: Queued) => boolean, change: (request: any) => object | undefined) => {
  const isOurs = ofThisAccount();
  await locked(async () => {
    const found = (await queuedRequests()).find(isMeant);
    if (!found || !isOurs()) return;
    const { refusal, wasTried, ...request } = found.request;
    const changed = change(request);
    if (!changed) await rows().delete(found.id);
    else if (refusal !== undefined) await changeRequest(found, changed);
  });
  refusals.emit();
  startQueue();
};
