import { CrashReporter } from '../platform/crash';
import { createListeners } from '../platform/subscription';

export const REQUEST_TIMEOUT = 30_000;
/** For requests that last as long as they last: the longest time that a timer takes. */
export const NO_LIMIT = 2 ** 31 - 1;
export const NO_ANSWER = 'Network request failed';

type TranslationData = Record<string, unknown>;
type Refusal = { reason?: string; uri?: string; key?: string; translation_data?: TranslationData };
type Details = { status?: number; reason?: string; uri?: string; key?: string; translationData?: TranslationData };

/** The one failure of a request; the reason "network" marks one that is worth another try. */
export class RequestError extends Error {
  status?: number;
  reason?: string;
  uri?: string;
  key?: string;
  translationData?: TranslationData;

  constructor(message: string, details: Details = {}) {
    super(message);
    this.name = 'RequestError';
    Object.assign(this, details);
  }
}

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

type Words = Refusal & { success?: boolean };

const readWords = (body: string): Words => {
  try {
    return JSON.parse(body) ?? {};
  } catch {
    return {};
  }
};

const signedOut = createListeners<void>();
/** The server has ended the session, though the socket may live on: nothing can be written until the next log-in. */
export const onSignedOut = signedOut.add;

/** Gives what the server says to a write that it has accepted. Any other answer fails, with its status and the server's reason. */
export const accepted = <T = any>({ status, body }: { status: number; body: string }): T => {
  const words = readWords(body);
  if (status === 401) signedOut.emit();
  if (status === 200 && words.success !== false) return words as T;
  throw new RequestError(`The server answered with ${status}`, { status, reason: words.reason });
};

/** An ended session, a server that is slow and one that is busy: asked again, they may answer otherwise. */
const PASSING = new Set([401, 408, 429]);

/** Whether the server will answer just so however often it is asked. Anything else was no answer. */
export const isRefusal = (error: unknown): error is RequestError => {
  const { status = 0, reason } = error instanceof RequestError ? error : {};
  return status === 200 ? !!reason : status >= 400 && status < 500 && !PASSING.has(status);
};

/** Completes for status 200 alone, and fails for everything else. */
export const fetchWrapper = async <T = any>(
  url: string,
  options: RequestInit,
  kind: ResultKind = 'json',
  timeout?: number,
): Promise<{ status: 200; body: T }> => {
  try {
    const { status, body } = await fetchWithTimeout(url, options, timeout);
    if (status >= 500) throw new RequestError(url, { status, reason: 'network' });
    const content = read(body, kind);
    if (status === 200) return { status, body: content };
    const { reason, uri, key, translation_data: translationData }: Refusal = content ?? {};
    throw new RequestError(url, { status, reason, uri, key, translationData });
  } catch (error) {
    CrashReporter.breadcrumb('Fetch Wrapper Failure', { error: (error as Error).message, reason: (error as RequestError).reason });
    throw error;
  }
};

/** The same, where some refusals come as an answer with status 200. */
export const fetchAccepted = async <T>(url: string, options: RequestInit) => {
  const { status, body } = await fetchWrapper<(T & Words) | null>(url, options);
  if (body?.success === false) throw new RequestError(body.reason ?? '', { reason: body.reason });
  return { status, body: body ?? ({} as T) };
};

/** What a failure says of itself. A refused request has its address for a message. */
export const messageOf = ({ status, reason, message }: Partial<RequestError>) => {
  if (reason === 'network') return NO_ANSWER;
  return status ? reason : message;
};

const ANSWERED = new Set([200, 400, 403, 409]);

/** Completes with the status, and with the body of an answer or a refusal, told apart by its field "success". */
export const fetchAnswer = async <T = any>(
  url: string,
  options: RequestInit,
  kind: ResultKind = 'json',
  timeout?: number,
): Promise<{ status: number; body?: T }> => {
  const reply = await fetchWithTimeout(url, options, timeout).catch(() => {
    throw new RequestError(url, { reason: 'network' });
  });
  const { status } = reply;
  if (!ANSWERED.has(status)) return { status };
  try {
    return { status, body: read(reply.body, kind) };
  } catch {
    return { status };
  }
};

/** The body alone; nothing for any other status. */
export const fetchApi = async <T = any>(...request: Parameters<typeof fetchAnswer>): Promise<T | undefined> =>
  (await fetchAnswer<T>(...request)).body;

/** Too slow, too busy, or not reached by those who stand before the server. */
const UNREACHED = new Set([408, 429, 502, 503, 504]);

/** Whether a question has not reached the server: then nobody knows yet what it would say. */
export const isUnanswered = ({ status = 0, reason }: Partial<RequestError>) => reason === 'network' || UNREACHED.has(status);
