import { item, publish, retract } from './push';
import { refuse } from './routing';
import { element } from './xml';
import { bare, now, type Jid, type Position, type World } from './world';

const belongsTo = (world: World, user: Jid, set: Jid) => user === set || !!world.members.get(set)?.has(user);

/** The connected devices that asked for this kind of news about a set that the user is in. */
const subscribers = (world: World, category: string, user: Jid) =>
  [...world.sessions.values()].filter(
    ({ subscriptions, subscribedUntil }) =>
      subscribedUntil > Date.now() && subscriptions[category]?.some((set) => belongsTo(world, user, set)),
  );

/** Everything of a map by device that concerns the members of these sets. */
export const ofMembers = <T>(world: World, devices: Map<Jid, T>, sets: string[]) =>
  [...devices].filter(([device]) => sets.some((set) => belongsTo(world, bare(device), set)));

export const departmentOf = (world: World, device: Jid) => world.sets.get(bare(device))?.defaultDept;

export const setPresence = (world: World, device: Jid, presence: string) => {
  if (presence === 'offline') world.presences.delete(device);
  else world.presences.set(device, presence);
  const news = item(device, element('presence', { type: presence }), element('dept', { id: departmentOf(world, device) }));
  publish(subscribers(world, 'presence', bare(device)), 'ostrevan:presence', news);
  // Who goes offline leaves the maps. The device itself may know a newer place than the one kept here.
  const position = presence === 'online' && world.positions.get(device);
  if (!position) return;
  const others = subscribers(world, 'location', bare(device)).filter(({ user, resource }) => `${user}/${resource}` !== device);
  publish(others, 'ostrevan:loc', positionItem(device, position));
};

const setPosition = (world: World, device: Jid, position: Position | undefined) => {
  if (position) world.positions.set(device, position);
  else if (!world.positions.delete(device)) return;
  publish(
    subscribers(world, 'location', bare(device)),
    'ostrevan:loc',
    position ? positionItem(device, position) : retract(`loc:${device}`),
  );
};

/** A call for help counts as new for so long. */
const CALL_TIME = 15 * 60_000;

const markCaller = (world: World, user: Jid) => {
  for (const [device, position] of [...world.positions])
    if (bare(device) === user) setPosition(world, device, { ...position, is_emergency: world.calls.has(user) });
};

export const endCall = (world: World, user: Jid, message: string) => {
  if (world.calls.get(user) !== message) return;
  world.calls.delete(user);
  markCaller(world, user);
};

/** Marks somebody on the maps of others who has called for help with this message. */
export const beginCall = (world: World, user: Jid, message: string, time: number) => {
  // The clock of a phone may be ahead.
  const left = Math.min(time - Date.now(), 0) + CALL_TIME;
  if (left <= 0) return;
  world.calls.set(user, message);
  markCaller(world, user);
  setTimeout(() => endCall(world, user, message), left).unref();
};

const positionItem = (device: Jid, { altitude, is_emergency, ...position }: Position) => {
  const fields = { ...position, alt: altitude, is_emergency: is_emergency ? 'True' : 'False' };
  return item(`loc:${device}`, element('geoloc', {}, ...Object.entries(fields).map(([name, value]) => element(name, {}, String(value)))));
};

/** A record of a client as a position; none when it names no place. */
const readPosition = (record: Record<string, unknown>, is_emergency: boolean): Position | undefined => {
  if (record.lat == null || record.lon == null) return undefined;
  const number = (name: string) => Number(record[name]) || 0;
  const position = {
    timestamp: String(record.timestamp ?? now()),
    mode: String(record.mode ?? 'auto'),
    source: String(record.source ?? 'gps'),
    lat: Number(record.lat),
    lon: Number(record.lon),
    bearing: number('bearing'),
    speed: number('speed'),
    accuracy: number('accuracy'),
    altitude: number('altitude'),
    is_emergency,
  };
  if (!(Math.abs(position.lat) <= 90 && Math.abs(position.lon) <= 180)) refuse('There is no such place');
  if (Number.isNaN(Date.parse(position.timestamp))) refuse('This position has no time');
  return position;
};

/** Takes what a device reports of itself. Positions that waited for a connection move nobody back. */
export const report = (world: World, device: Jid, records: Record<string, unknown>[], historical = false) => {
  const positions = records.map((record) => readPosition(record, world.calls.has(bare(device))));
  if (positions.length === 0 && !historical) setPosition(world, device, undefined);
  for (const position of positions) {
    const last = world.positions.get(device);
    if (historical && (!position || (last && Date.parse(last.timestamp) >= Date.parse(position.timestamp)))) continue;
    setPosition(world, device, position);
  }
};
