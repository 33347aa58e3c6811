import { sameLogin } from '../../core/loginNumber';
import { LocalDatabase } from '../../net/database';
import { registerRest, startQueue } from '../../net/queue';
import { XmppClient } from '../../net/xmpp/client';
import { createSerial } from '../../platform/serial';
import type { LocationRecord } from './records';

/** What is published of a device; without positions the server forgets where it is. */
export type LocationPayload = {
  full_jid: string;
  timestamp?: string;
  active_mode?: string;
  locations?: LocationRecord[];
  /** It has waited for a connection: the device may be elsewhere by now. */
  historical?: true;
};

/** So many go out in one frame: more would fill a weak line for longer than its answers may take. */
const PORTION = 100;

const table = () => LocalDatabase.getTable('locations');

/** What is withdrawn must not come behind what is on its way. */
const inTurn = createSerial();

/** Keeps a position, or its withdrawal, until there is a connection and everything else has gone out. */
export const keepLocation = async (payload: LocationPayload) => {
  const kept = payload.locations ? { ...payload, historical: true } : payload;
  await table().insert({ value: JSON.stringify(kept) });
  if (XmppClient.isConnected()) startQueue();
};

/** Whoever withdraws the own position must not appear again where they have been before. */
export const forgetLocations = () => inTurn(() => table().deleteUpTo(Number.MAX_SAFE_INTEGER));

const isMeasured = ({ locations, active_mode }: LocationPayload) => !!locations && !active_mode;

/** Those that were measured one after another become one request. */
const firstTogether = (payloads: LocationPayload[]) => {
  const [first] = payloads;
  const end = payloads.findIndex((payload) => !isMeasured(payload) || payload.full_jid !== first.full_jid);
  return end < 0 ? payloads : payloads.slice(0, Math.max(1, end));
};

const sendPortion = async () => {
  const current = sameLogin();
  if (!XmppClient.isConnected()) return false;
  const rows = await table().first(PORTION);
  if (rows.length === 0 || !current()) return false;
  const together = firstTogether(rows.map(({ value }) => JSON.parse(value)));
  const [first] = together;
  const locations = together.flatMap((payload) => payload.locations ?? []);
  // Who has been seen again since needs no withdrawal: its echo would look like a wish from another screen.
  const isOver = !first.locations && rows.length > 1;
  if (!isOver && !XmppClient.sendLocation(first.locations ? { ...first, locations } : first)) return false;
  // A link that has died takes everything, and nothing arrives.
  if (!isOver && !((await XmppClient.isDelivered()) && current())) return false;
  await table().deleteUpTo(rows[together.length - 1].id);
  return true;
};

registerRest(() => inTurn(sendPortion));
