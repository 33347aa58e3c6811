import memoize from 'lodash/memoize';
import http, { type IncomingMessage } from 'node:http';
import https from 'node:https';
import { join } from 'node:path';
import { Readable } from 'node:stream';
import { createGunzip } from 'node:zlib';
import type { Device } from './device';
import { filesBelow, read } from './sources';

export interface Answer {
  url: string;
  status: number;
  statusText: string;
  /** As the client gives them: the names as they came, and none that was true of the packed body only. */
  headers: [string, string][];
  body: Readable;
}
export interface Question {
  method: string;
  headers: Record<string, string>;
  body?: Buffer;
  withCookies: boolean;
  followsRedirects?: boolean;
  /** For the whole exchange; 0 waits for ever. */
  timeout?: number;
}

const REDIRECTS = [300, 301, 302, 303, 307, 308];
const LONGEST_CHAIN = 20;

const ROOT = join(__dirname, '../../..');

/** Whether the app has a client of its own made, whose bodies go out once. */
const sendsOnce = memoize(() => {
  const [, name] = /setOkHttpClientFactory\([\w.]*\b(\w+)\)/.exec(read(join(ROOT, 'app.config.ts'))) ?? [];
  const sources = filesBelow(join(ROOT, 'modules'), /\.kt$/).map(read);
  return sources.some((source) => source.includes(`object ${name} : OkHttpClientFactory`) && source.includes('isOneShot()'));
});
/** These have a body, be it an empty one. */
const WITH_BODY = /^(post|put|patch)$/i;

/** What the system's client makes of cookies. They outlive the app. */
const createCookies = ({ cookies }: Device) => {
  const jarOf = (url: string) => {
    const { hostname } = new URL(url);
    if (!cookies.has(hostname)) cookies.set(hostname, new Map());
    return cookies.get(hostname)!;
  };
  return {
    clear: () => cookies.clear(),
    read: (url: string) => [...jarOf(url)].map(([name, value]) => `${name}=${value}`).join('; '),
    store(url: string, lines: string[] = []) {
      for (const line of lines) {
        const [, name, value] = /^([^=]+)=([^;]*)/.exec(line) ?? [];
        if (/max-age=0|expires=thu, 01 jan 1970/i.test(line)) jarOf(url).delete(name);
        else if (name) jarOf(url).set(name, value);
      }
    },
  };
};

const headersOf = ({ rawHeaders }: IncomingMessage) =>
  rawHeaders.flatMap((name, index): [string, string][] => (index % 2 ? [] : [[name, rawHeaders[index + 1]]]));

/** The first bytes have come with the headers, and then the line is gone. */
async function* brokenOff(body: Readable) {
  for await (const piece of body) {
    yield piece.subarray(0, 1000);
    throw new Error('unexpected end of stream');
  }
}

/** The phone's way to the network, which ends with its connection. */
export const createHttp = (device: Device) => {
  const cookies = createCookies(device);
  const lines = new Set<{ destroy: (error: Error) => void }>();
  const listening = device.network.add(() => {
    if (!device.isOnline) for (const line of lines) line.destroy(new Error('Software caused connection abort'));
  });

  /** Gives the function that breaks it off; the answer, or its failure, comes to the listeners once. */
  const ask = (url: string, question: Question, answered: (answer: Answer) => void, failed: (error: Error) => void) => {
    let current: http.ClientRequest | undefined;
    const { withCookies, followsRedirects = true, timeout } = question;
    const watch = timeout ? setTimeout(() => current?.destroy(new Error('timeout')), timeout) : undefined;

    const send = (target: string, method: string, body: Buffer | undefined, left: number) => {
      const packs = !Object.keys(question.headers).some((name) => name.toLowerCase() === 'accept-encoding');
      const headers: Record<string, string> = { ...question.headers, ...(packs && { 'Accept-Encoding': 'gzip' }) };
      const known = withCookies && cookies.read(target);
      if (known) headers.Cookie = known;
      const request = (target.startsWith('https:') ? https : http).request(target, { method, headers });
      current = request;
      lines.add(request);
      request.on('close', () => lines.delete(request));
      let isAnswered = false;
      request.on('error', (error: NodeJS.ErrnoException) => {
        // What was ended on this side has no code. When a connection breaks that was kept open, the system's client sends again by itself.
        const isBroken = !!error.code && request.reusedSocket && !isAnswered;
        if (isBroken && !((body || WITH_BODY.test(method)) && sendsOnce())) return send(target, method, body, left);
        clearTimeout(watch);
        failed(error);
      });
      request.on('response', (reply) => {
        isAnswered = true;
        if (withCookies) cookies.store(target, reply.headers['set-cookie']);
        const { statusCode: status = 0, statusMessage: statusText = '' } = reply;
        const next = followsRedirects && REDIRECTS.includes(status) && reply.headers.location;
        if (next && left > 0) {
          reply.resume();
          const again = status >= 307;
          return send(new URL(next, target).href, again ? method : 'GET', again ? body : undefined, left - 1);
        }
        const isPacked = packs && reply.headers['content-encoding'] === 'gzip';
        const unpacked = isPacked ? createGunzip() : undefined;
        if (unpacked) {
          reply.on('error', (error) => unpacked.destroy(error));
          reply.pipe(unpacked);
        }
        reply.on('close', () => clearTimeout(watch));
        const ofPackedBody = ([name]: [string, string]) => isPacked && /^content-(encoding|length)$/i.test(name);
        const kept = headersOf(reply).filter((header) => !ofPackedBody(header));
        const content = unpacked ?? reply;
        answered({
          url: target,
          status,
          statusText,
          headers: kept,
          body: device.breaksOff(target) ? Readable.from(brokenOff(content)) : content,
        });
      });
      if (device.isOnline) request.end(body);
      else request.destroy(new Error(`Unable to resolve host "${new URL(target).hostname}": No address associated with hostname`));
    };
    send(url, question.method, question.body, LONGEST_CHAIN);
    return () => void current?.destroy(new Error('Canceled'));
  };

  return {
    cookies,
    lines,
    ask,
    end() {
      listening.remove();
      for (const line of lines) line.destroy(new Error('The app has ended'));
    },
  };
};
export type Http = ReturnType<typeof createHttp>;
