/*
 * Runs the request functions against a real local HTTP server that takes its answer from the
 * address asked for, so a table row holds the status, the body and what must come of them. The
 * first table sends each row through fetchWrapper and then fetchApi, as the two treat the same
 * answer differently. The rest covers writes and a request that outlasts its limit.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { fetchAccepted, fetchApi, fetchWrapper } from './request';

/** Answers "/STATUS?BODY" with just that; a body that ends in "…" never ends. */
const server = createServer(({ url }, response) => {
  // The address is decoded before it is split: "/404?%3Chtml%3E" gives status "404" and body
  // "<html>". Without a body the last group is an empty string.
  const [, status, body] = /^\/(\d+)\??(.*)/.exec(decodeURIComponent(url!))!;
  response.writeHead(Number(status));
  if (body.endsWith('…')) response.write(body);
  else response.end(body);
});
let origin = '';
beforeAll(async () => {
  // Port 0 lets the system pick a free one, so the origin is known only once the server listens.
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening));
  origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});
afterAll(() => {
  // The answers that never end would otherwise hold their connections open and keep close from
  // finishing.
  server.closeAllConnections();
  server.close();
});

const REFUSAL = '{"success":false,"reason":"No","key":"a:b","translation_data":{"x":1}}';
const refusal = JSON.parse(REFUSAL);

// The third column is what fetchWrapper gives or throws, the fourth what fetchApi gives; an Error
// there means that fetchApi must fail as well. The same refusal is read by fetchApi with 400 but
// comes out as undefined with 404.
test.each<[number, string, object, unknown]>([
  [200, '{"a":1}', { status: 200, body: { a: 1 } }, { a: 1 }],
  [200, 'no JSON', { outcome: 'unanswered' }, undefined],
  [400, REFUSAL, { outcome: 'refused', status: 400, reason: 'No', key: 'a:b', translationData: { x: 1 } }, refusal],
  [404, REFUSAL, { outcome: 'refused', status: 404, reason: 'No' }, undefined],
  [404, '<html>', { outcome: 'refused', status: 404 }, undefined],
  [400, 'null', { outcome: 'refused', status: 400 }, null],
  [401, REFUSAL, { outcome: 'unanswered', status: 401 }, undefined],
  [429, REFUSAL, { outcome: 'unanswered', status: 429 }, undefined],
  [503, REFUSAL, { outcome: 'unanswered', status: 503, reason: 'network' }, undefined],
  [200, '{"a":…', { outcome: 'unanswered', message: 'Network request failed' }, new Error()],
])('%i with %s', async (status, body, wrapped, answer) => {
  const url = `${origin}/${status}?${encodeURIComponent(body)}`;
  // Only the body that never ends has to be waited for.
  const limit = answer instanceof Error ? 300 : undefined;
  expect(await fetchWrapper(url, {}, 'json', limit).catch((error) => error)).toMatchObject(wrapped);
  const asked = fetchApi(url, {}, 'json', limit);
  if (answer instanceof Error) await expect(asked).rejects.toMatchObject({ message: url, reason: 'network' });
  else expect(await asked).toEqual(answer);
});

test.each([
  [200, '{"success":true,"x":1}', { success: true, x: 1 }],
  [200, '', {}],
  [200, REFUSAL, { outcome: 'refused', reason: 'No' }],
  [200, '<html>', { outcome: 'unanswered' }],
  [403, REFUSAL, { outcome: 'refused', reason: 'No', body: refusal }],
  [502, '<html>', { outcome: 'unanswered' }],
])('a write that is answered with %i and %s', async (status, body, outcome) => {
  const answer = fetchAccepted(`${origin}/${status}?${encodeURIComponent(body)}`, {});
  expect(await answer.catch((error) => error)).toMatchObject(outcome);
});

test('a request that takes too long is ended, so that it does not hold up the next one', async () => {
  // Listens before the request is sent, and waits for the server's side of the socket to close: a
  // client that merely stopped waiting would not pass.
  const ended = new Promise((done) => server.once('request', ({ socket }) => socket.once('close', done)));
  await expect(fetchWrapper(`${origin}/200?…`, {}, 'json', 300)).rejects.toMatchObject({ message: 'Network request failed' });
  await ended;
});
