/*
 * Carries the app's requests over the phone's http and answers with events that begin with the
 * request's id. A request is turned into a body and asked; then come the response, its data and
 * one completion. The map of running requests holds an abort for each open id, and a completion is
 * told only while the id is in it. Blobs go through the shared store in both directions.
 */
import { readFileSync } from 'node:fs';
import type { App } from '../app';
import type { Methods } from '../reactBridge';
import type { BlobData, Blobs } from './blobs';

interface Data {
  string?: string;
  base64?: string;
  uri?: string;
  blob?: BlobData;
  formData?: { headers: [string, string][]; string?: string; uri?: string }[];
}

const BOUNDARY = 'a-phone-s-boundary';

/**
 * Each part is its boundary line, its headers, an empty line, its content and a line break; the
 * last boundary has two more dashes at its end. A part without a string is read from the file at
 * its uri.
 */
const formOf = (parts: NonNullable<Data['formData']>) =>
  Buffer.concat([
    ...parts.flatMap(({ headers, string, uri }) => [
      Buffer.from(`--${BOUNDARY}\r\n${headers.map(([name, value]) => `${name}: ${value}\r\n`).join('')}\r\n`),
      string === undefined ? readFileSync(new URL(uri!)) : Buffer.from(string),
      Buffer.from('\r\n'),
    ]),
    Buffer.from(`--${BOUNDARY}--\r\n`),
  ]);

export const network = ({ http, emit }: App, blobs: Blobs): Record<string, Methods> => {
  const running = new Map<number, () => void>();

  // The first kind that is present wins. An empty string or base64 still counts and gives an empty
  // body, since both are compared with undefined.
  const bodyOf = (data: Data): Buffer | undefined => {
    if (data.blob) return blobs.read(data.blob);
    if (data.string !== undefined) return Buffer.from(data.string);
    if (data.base64 !== undefined) return Buffer.from(data.base64, 'base64');
    if (data.uri) return readFileSync(new URL(data.uri));
    return data.formData && formOf(data.formData);
  };

  const send = (
    method: string,
    url: string,
    id: number,
    headers: [string, string][],
    data: Data,
    responseType: string,
    isIncremental: boolean,
    timeout: number,
    withCookies: boolean,
  ) => {
    // Deleting gives false for an id that was completed or aborted before, which keeps a second
    // completion from the app. Success sends [id, null]; an error with the message 'timeout' sends
    // [id, 'timeout', true].
    const end = (...outcome: unknown[]) => running.delete(id) && emit('didCompleteNetworkResponse', [id, ...outcome]);
    const fail = ({ message }: Error) => end(message, message === 'timeout');
    const given = Object.fromEntries(headers);
    const hasType = headers.some(([name]) => name.toLowerCase() === 'content-type');
    if (!hasType && data?.formData) given['Content-Type'] = `multipart/form-data; boundary=${BOUNDARY}`;
    const body = /^(get|head)$/i.test(method) ? undefined : bodyOf(data);
    if (!hasType && (data?.string || data?.base64 || data?.uri)) {
      // Nothing has been asked yet, so an empty abort is filed: without an entry, end would stay
      // silent.
      running.set(id, () => {});
      return fail(new Error('Payload is set but no content-type header specified'));
    }
    const streams = isIncremental && responseType === 'text';
    const abort = http.ask(
      url,
      { method, headers: given, body, withCookies, timeout },
      async ({ status, headers: replied, url: last, body: content }) => {
        const joined = new Map<string, string>();
        // Repeated headers become one: the values a and b under the same name give 'a, b'.
        for (const [name, value] of replied) joined.set(name, joined.has(name) ? `${joined.get(name)}, ${value}` : value);
        emit('didReceiveNetworkResponse', [id, status, Object.fromEntries(joined), last]);
        try {
          const pieces: Buffer[] = [];
          for await (const piece of content) {
            if (streams) emit('didReceiveNetworkIncrementalData', [id, piece.toString(), 0, 0]);
            else pieces.push(piece);
          }
          const bytes = Buffer.concat(pieces);
          if (!streams)
            emit('didReceiveNetworkData', [
              id,
              responseType === 'blob' ? blobs.store(bytes) : bytes.toString(responseType === 'base64' ? 'base64' : 'utf8'),
            ]);
          end(null);
        } catch (error) {
          fail(error as Error);
        }
      },
      fail,
    );
    // Relies on http.ask not calling back before it returns, because end says nothing until the id
    // is filed.
    running.set(id, abort);
  };

  return {
    Networking: {
      sendRequest: send,
      abortRequest: (id: number) => {
        const abort = running.get(id);
        // Taken out before the abort, so that a failure caused by it is not told as a completion.
        running.delete(id);
        abort?.();
      },
      clearCookies: (done: (worked: boolean) => void) => {
        http.cookies.clear();
        done(true);
      },
      addListener: () => {},
      removeListeners: () => {},
    },
  };
};
