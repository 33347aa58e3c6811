import { sameLogin } from '../core/loginNumber';
import { CrashReporter } from '../platform/crash';
import { createListeners } from '../platform/subscription';
import { ApiEndpoints } from './endpoints';
import { buildEndpoint } from './servers';

export const REQUEST_TIMEOUT = 30_000;
/** For requests that last as long as they last: the longest time that a timer takes. */
export const NO_LIMIT = 2 ** 31 - 1;
export const NO_ANSWER = 'Network request failed';

type TranslationData = Record<string, unknown>;
/** What the server says of a refusal. */
type Words = { success?: boolean; reason?: string; uri?: string; key?: string; translation_data?: TranslationData };
type Details = Partial<Omit<RequestError, keyof Error | 'outcome'>> & { outcome?: 'refused' };

/** An ended session, a server that is slow and one that is busy: asked again, they may answer otherwise. */
const PASSING = new Set([401, 408, 429]);

/** The one failure of a request; the reason "network" marks an answer that came from somewhere before the server's own work. */
export class RequestError extends Error {
  /** The server would say no however often it is asked; or nobody knows yet what it would say. */
  readonly outcome: 'refused' | 'unanswered';
  status?: number;
  reason?: string;
  uri?: string;
  key?: string;
  translationData?: TranslationData;
  /** All that came with a refusal. */
  body?: object;

  constructor(message: string, { outcome, ...details }: Details = {}) {
    super(message);
    this.name = 'RequestError';
    Object.assign(this, details);
    const { status = 0, reason } = details;
    const isRefused = status === 200 ? !!reason : status >= 400 && status < 500 && !PASSING.has(status);
    this.outcome = outcome ?? (isRefused ? 'refused' : 'unanswered');
  }
}

export const isRefusal = (error: unknown): error is RequestError => error instanceof RequestError && error.outcome === 'refused';

/** For what nobody waits for: that the server refuses, or nobody has answered until the log-out, is no fault of the app. */
export const reportFault = (error: unknown) => void (error instanceof RequestError || CrashReporter.report(error));

type ResultKind = 'json' | 'text';
type Fields = Record<string, string | number | boolean | null | undefined>;

const FORM = { Accept: 'application/json', 'Content-Type': 'application/x-www-form-urlencoded' };

const encode = (text: string) => encodeURIComponent(text).replace(/[!'()*]/g, (c) => `%${c.charCodeAt(0).toString(16).toUpperCase()}`);

/** Fields without a value are left out. */
const formBody = (fields: Fields) =>
  Object.entries(fields)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([name, value]) => `${encode(name)}=${encode(String(value))}`)
    .join('&');

export const withQuery = (url: string, fields: Fields) => `${url}?${formBody(fields)}`;

/** The options of nearly every request inside a session. */
export const get = (options?: RequestInit): RequestInit => ({ method: 'GET', credentials: 'include', headers: FORM, ...options });
export const post = (fields?: Fields, options?: RequestInit): RequestInit => ({
  method: 'POST',
  credentials: 'include',
  headers: FORM,
  body: fields && formBody(fields),
  ...options,
});

const read = (body: string, kind: ResultKind): any => (kind === 'json' ? JSON.parse(body) : body);

/**
 * Completes with the answer whatever its status. The body is part of the wait: a link that dies half-way counts as no answer.
 * A request that takes too long is ended, or the browser would keep the next one to the same address waiting for it.
 */
const answerTo = async <T>(url: string, options: RequestInit, timeout: number, readBody: (reply: Response) => Promise<T>) => {
  const request = new AbortController();
  const end = () => request.abort();
  // At once, whatever the platform makes of a request that is ended.
  const ended = new Promise<never>((_, reject) => request.signal.addEventListener('abort', () => reject(new Error(NO_ANSWER))));
  const answer = async () => {
    const reply = await fetch(url, { ...options, signal: request.signal });
    return { status: reply.status, body: await readBody(reply) };
  };
  options.signal?.addEventListener('abort', end);
  const timer = setTimeout(end, timeout);
  if (options.signal?.aborted) end();
  try {
    return await Promise.race([ended, answer()]);
  } catch {
    throw new RequestError(NO_ANSWER);
  } finally {
    clearTimeout(timer);
    options.signal?.removeEventListener('abort', end);
  }
};

export const fetchWithTimeout = (url: string, options: RequestInit, timeout = REQUEST_TIMEOUT) =>
  answerTo(url, options, timeout, (reply) => reply.text());

/** Small files as they are; larger ones belong to the downloads. */
export const fetchBytes = async (url: string): Promise<Uint8Array> => {
  const { status, body } = await answerTo(url, get({ headers: { Accept: '*/*' } }), REQUEST_TIMEOUT, (reply) => reply.arrayBuffer());
  if (status !== 200) throw new RequestError(url, { status });
  return new Uint8Array(body);
};

const signedOut = createListeners<void>();
/** The server has ended the session, though the socket may live on: nothing can be read or written until the next log-in. */
export const onSignedOut = signedOut.add;

let logins = 0;
/** The server has let the user in anew. */
export const noteLogin = () => {
  logins += 1;
};

/** Under which log-in a question was first answered with 401. */
const denied = new Map<string, number>();
/** For the log-out: there may be passwords among them. */
export const forgetDenied = () => denied.clear();

/** The server means this question alone: another log-in has not helped, and others are answered. */
const isDenied = async (question: string, login: number) => {
  const first = denied.get(question) ?? login;
  denied.set(question, first);
  return first !== login && (await fetchWithTimeout(buildEndpoint(ApiEndpoints.SETTINGS), get())).status === 200;
};

const readWords = (body: string): Words => {
  try {
    return JSON.parse(body) ?? {};
  } catch {
    return {};
  }
};

const failureOf = (url: string, status: number, body: string, outcome?: 'refused') => {
  if (status >= 500) return new RequestError(url, { status, reason: 'network' });
  const words = readWords(body);
  const { reason, uri, key, translation_data: translationData } = words;
  return new RequestError(url, { status, reason, uri, key, translationData, body: words, outcome });
};

/** The body of an answer with status 200, as `understand` reads it. */
const ask = async <T>(url: string, options: RequestInit, timeout: number | undefined, understand: (body: string) => T) => {
  const question = `${url} ${options.body}`;
  const [login, isSameUser] = [logins, sameLogin()];
  try {
    const { status, body } = await fetchWithTimeout(url, options, timeout);
    if (status === 401 && options.credentials === 'include') {
      if (isSameUser() && (await isDenied(question, login))) throw failureOf(url, status, body, 'refused');
      signedOut.emit();
    } else denied.delete(question);
    if (status !== 200) throw failureOf(url, status, body);
    return understand(body);
  } catch (error) {
    CrashReporter.breadcrumb('Fetch Wrapper Failure', { error: (error as Error).message, reason: (error as RequestError).reason });
    throw error;
  }
};

/** The page of a hotel's network, say, is no answer, whatever its status. */
const understood = (body: string, kind: ResultKind) => {
  try {
    return read(body, kind);
  } catch (error) {
    throw new RequestError((error as Error).message, { status: 200 });
  }
};

/** Completes for status 200 alone, and fails for everything else. */
export const fetchWrapper = async <T = any>(
  url: string,
  options: RequestInit,
  kind: ResultKind = 'json',
  timeout?: number,
): Promise<{ status: 200; body: T }> => ({
  status: 200,
  body: await ask(url, options, timeout, (body) => understood(body, kind)),
});

/** For writes: gives what the server says when it has accepted one. Fails also where it says no with status 200. */
export const fetchAccepted = <T = object>(url: string, options: RequestInit, timeout?: number): Promise<T & Words> =>
  ask(url, options, timeout, (body) => {
    const words = understood(body || '{}', 'json') ?? {};
    if (words.success === false) throw failureOf(url, 200, body);
    return words;
  });

/** For those who read a refusal like any other answer: it fails only when there is neither. */
export const orRefusal = <T>(answer: Promise<T & Words>): Promise<T & Words> =>
  answer.catch((error) => {
    if (isRefusal(error)) return { ...error.body, success: false } as T & Words;
    throw error;
  });

/**
 * For writes that the server refuses the second time. When the line breaks, browsers send again by themselves, phones too what has no body,
 * and people press again: what holds says whether the first has worked.
 */
export const unlessDone = <T>(write: Promise<T>, isDone: () => Promise<boolean>): Promise<T | void> =>
  write.catch(async (error) => {
    if (!(await isDone().catch(() => false))) throw error;
  });

/** What a failure says of itself. A refused request has its address for a message. */
export const messageOf = ({ status, reason, message }: Partial<RequestError>) => {
  if (reason === 'network') return NO_ANSWER;
  return status ? reason : message;
};

const ANSWERED = new Set([200, 400, 403, 409]);

/** The body of an answer or a refusal, told apart by its field "success"; nothing for any other status, also where nobody has answered. */
export const fetchApi = async <T = any>(
  url: string,
  options: RequestInit,
  kind: ResultKind = 'json',
  timeout?: number,
): Promise<T | undefined> => {
  const { status, body } = await fetchWithTimeout(url, options, timeout).catch(() => {
    throw new RequestError(url, { reason: 'network' });
  });
  if (!ANSWERED.has(status)) return undefined;
  try {
    return read(body, kind);
  } catch {
    return undefined;
  }
};
