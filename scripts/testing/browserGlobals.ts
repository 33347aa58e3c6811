// What the app's browser half expects of a browser and Node 20 lacks.
import { WebSocket } from 'ws';
import './browserStorage';
import { XMLHttpRequest } from './xmlHttpRequest';

// Without cookies no request after the log-in would belong to a session.
const plainFetch = globalThis.fetch;
const jars = new Map<string, Map<string, string>>();

const keepCookies = (jar: Map<string, string>, lines: string[]) => {
  for (const line of lines) {
    const [, name, value] = /^([^=;]+)=([^;]*)/.exec(line) ?? [];
    const expires = Date.parse(/;\s*expires=([^;]+)/i.exec(line)?.[1] ?? '');
    if (!name) continue;
    if (/;\s*max-age=(0|-\d+)\b/i.test(line) || expires < Date.now()) jar.delete(name);
    else jar.set(name, value);
  }
};

const fetchWithCookies: typeof fetch = async (input, init) => {
  const request = new Request(input, init);
  if (request.credentials === 'omit') return plainFetch(request);
  const { origin } = new URL(request.url);
  const jar = jars.get(origin) ?? new Map<string, string>();
  jars.set(origin, jar);
  if (jar.size) request.headers.set('cookie', [...jar].map((cookie) => cookie.join('=')).join('; '));
  const response = await plainFetch(request);
  keepCookies(jar, response.headers.getSetCookie());
  return response;
};

Object.assign(globalThis, { WebSocket, XMLHttpRequest, fetch: fetchWithCookies });
