/*
 * Keeps 1,000 positions and one message in the local database, then lets the offline queue run and
 * times when the message and the last position go out. The queue is stopped before the message is
 * put in, and the handler and the client's methods are set before it starts. Those methods are
 * overwritten on the shared `XmppClient` and stay so afterwards; they answer at once, so no
 * network time is counted.
 */
import { keepLocation } from '../../src/data/positions/backlog';
import { LocalDatabase } from '../../src/net/database';
import { processOfflineQueue, queueRequest, registerHandler, stopOfflineQueue } from '../../src/net/queue';
import { XmppClient } from '../../src/net/xmpp/client';
import type { Measurement } from './measure';

const COUNT = 1000;
const POSITION = { mode: 'auto', source: 'gps', lon: 4.9, lat: 52.37, bearing: 0, speed: 1, accuracy: 5, altitude: 0 };

/** What somebody writes after an hour in a dead spot, in which the phone has gone on measuring where it is. */
export const queue: Measurement = async () => {
  await LocalDatabase.initialize('bench');
  for (let i = 0; i < COUNT; i++) {
    // Seconds above 59 run over into minutes: 75 gives 12:01:15, and the last one, 999, gives
    // 12:16:39.
    const timestamp = new Date(Date.UTC(2027, 0, 1, 12, 0, i)).toISOString();
    await keepLocation({ full_jid: 'alice@localhost/hh.1', locations: [{ ...POSITION, timestamp }] });
  }
  const sent: number[] = [];
  const arrived = new Promise<void>((resolve) =>
    registerHandler('message', {
      process: async () => {
        sent.push(performance.now());
        resolve();
      },
    }),
  );
  stopOfflineQueue();
  await queueRequest({ type: 'message', message: { to: 'g1@group.localhost', body: 'We are out' } });

  const positions = new Promise<number>((resolve) => {
    let left = COUNT;
    const sendLocation = ({ locations }: { locations?: unknown[] }) => {
      // Counts positions and not calls, as one call may carry several: after two calls with 400
      // each, 200 are left.
      left -= locations?.length ?? 0;
      if (left === 0) resolve(performance.now());
      return true;
    };
    Object.assign(XmppClient, { isConnected: () => true, isDelivered: async () => true, sendLocation });
  });
  const start = performance.now();
  processOfflineQueue(() => true);
  await arrived;
  const end = await positions;
  stopOfflineQueue();
  return [
    { name: 'A message behind 1,000 positions goes out after', ms: sent[0] - start, limit: 1000 },
    { name: 'The positions have followed after', ms: end - start, limit: 5000 },
  ];
};
