import { CrashReporter } from '../platform/crash';
import { DatabaseModule } from '../platform/database';
import { createSerial } from '../platform/serial';
import { LocalDatabase, type QueueRow } from './database';
import { RequestError } from './request';

export const OfflineRequestType = {
  MESSAGE: 'message',
  LOCATION: 'location',
  OWN_LOCATION: 'own_location',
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
export type OfflineRequest = { type: RequestType; [field: string]: any };

/** The piece size of resumable uploads. */
export const CHUNK_SIZE = 1_000_000;

/** A request that has no answer by then counts as failed, or it would hold up everything behind it. */
export const ANSWER_TIMEOUT = 60_000;

/** The status of a session that has ended. That is no answer to a write: the next session sends it again. */
export const SIGNED_OUT = 401;

/**
 * "done": the row goes and the next one follows. "again": it is tried once more, at once and then now and then.
 * "wait": it stays until there is a connection, and everything behind it waits too.
 */
export type Outcome = 'done' | 'again' | 'wait';

export type Handler<R = any> = {
  /** False while its rows cannot go out: others pass them. */
  isReady?: () => boolean;
  /** Looks at a request before its row is written: gives what the row is to hold, or nothing when another row holds it now. */
  admit?: (request: R) => Promise<R | undefined>;
  /** `isOurs` tells whether this account's database is still open: nothing may be written into another one. A failure means "wait". */
  process: (request: R, isOurs: () => boolean) => Promise<Outcome>;
};

const handlers = new Map<string, Handler>();

/** Each kind of write is brought by those who know how it is sent. Until then its rows are passed over. */
export const registerHandler = (type: RequestType, handler: Handler) => void handlers.set(type, handler);

const known = new Set<string>(Object.values(OfflineRequestType).filter((type) => type !== OfflineRequestType.OWN_LOCATION));
const START_DELAY = 100;
const RETRY_DELAY = 10_000;

const rows = () => LocalDatabase.getTable('uploadItems');
const allRows = async () => ((await rows().getDict()) as QueueRow[]).sort((a, b) => a.id - b.id);

/** Taking a row to send it and changing what waits never happen at once. */
export const locked = createSerial();

const ofThisAccount = () => {
  const name = DatabaseModule.name();
  return () => DatabaseModule.name() === name;
};

let timer: ReturnType<typeof setTimeout> | undefined;
/** The run under way; a log-out and an urgent request forget it. */
let run: { startAgain?: boolean } | undefined;
let isStopped = false;
let isConnected = () => false;
let lastRetried: string | undefined;

/** Rows whose request has no answer yet, by account. A log-out does not end the request. */
const onTheirWay = new Set<string>();
const keyOf = ({ id }: QueueRow) => `${DatabaseModule.name()} ${id}`;

/** The rows that can still be changed, because nothing of them has been sent. */
export const waitingRows = async () => (await allRows()).filter((row) => !onTheirWay.has(keyOf(row)));
export const changeRow = ({ id, type }: QueueRow, request: unknown) => rows().set(id, type, request);

/** However often it is called, one row is sent at a time. */
const start = (delay = START_DELAY) => {
  if (isStopped) return;
  if (run) {
    run.startAgain = true;
    return;
  }
  clearTimeout(timer);
  timer = setTimeout(() => void sendNext(), delay);
};

/** Starts the queue, once there is a connection. `connected` tells whether the session still stands. */
export const processOfflineQueue = (connected = () => false) => {
  isStopped = false;
  isConnected = connected;
  start();
};

/** A log-out ends the run; what waits, and what is still written then, waits for its own account. */
export const stopOfflineQueue = () => {
  isStopped = true;
  clearTimeout(timer);
  run = undefined;
};

const canGo = ({ type }: QueueRow) => {
  const handler = handlers.get(type);
  return handler ? (handler.isReady?.() ?? true) : !known.has(type);
};

const nextRow = async () => {
  const first = await rows().next();
  return !first || canGo(first) ? first : (await allRows()).find(canGo);
};

/** Sends the next row; gives nothing when there is none. */
const sendOne = async (): Promise<Outcome | undefined> => {
  const isOurs = ofThisAccount();
  let isNew = false;
  const row = await locked(async () => {
    const next = await nextRow();
    isNew = !!next && !onTheirWay.has(keyOf(next));
    if (next) onTheirWay.add(keyOf(next));
    return next;
  });
  if (!row) return undefined;
  // The answer to an earlier log-in is still to come.
  if (!isNew) return 'wait';

  const key = keyOf(row);
  try {
    const outcome = (await handlers.get(row.type)?.process(JSON.parse(row.value ?? '{}'), isOurs)) ?? 'done';
    // Even after a log-out: what the server has must not go out again.
    if (outcome === 'done' && isOurs()) await rows().delete(row.id);
    if (outcome !== 'again') return outcome;
    const wasRetried = lastRetried === key;
    lastRetried = key;
    return wasRetried ? 'wait' : 'again';
  } finally {
    onTheirWay.delete(key);
  }
};

const sendNext = async () => {
  const mine: typeof run = (run = {});
  const outcome = await sendOne().catch((error): Outcome => {
    if (!(error instanceof RequestError)) CrashReporter.report(error);
    return 'wait';
  });
  if (run !== mine) {
    // What came behind it has met it under way, and waits.
    if (outcome === 'done') start();
    return;
  }
  run = undefined;
  if (outcome === 'done' || outcome === 'again' || mine.startAgain) start();
  // The connection may come back without a new one being made: the socket can outlive a tunnel.
  else if (outcome && isConnected()) start(RETRY_DELAY);
};

/**
 * Keeps a write on the device until the server has it, across lost connections and restarts. An urgent one goes before all that
 * waits, and does not wait for what is on its way.
 */
export const queueRequest = async ({ type, ...request }: OfflineRequest, isUrgent = false) => {
  const isOurs = ofThisAccount();
  await locked(async () => {
    const admit = handlers.get(type)?.admit;
    const admitted = admit ? await admit(request) : request;
    const first = isUrgent ? await rows().next() : undefined;
    if (!admitted || !isOurs()) return;
    if (first) await changeRow({ id: first.id - 1, type }, admitted);
    else await rows().insert({ type, value: JSON.stringify(admitted) });
  });
  if (isUrgent) run = undefined;
  start();
};
