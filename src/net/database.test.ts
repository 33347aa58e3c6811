/*
 * Tests the local database through its table objects: key-value tables for settings and filters,
 * and a queue of rows to upload. The objects are fetched once and shared, while a new account is
 * opened before each test, so that one test does not see what another stored. The last test opens
 * the same account again to follow how old contents are converted.
 */
import { LocalDatabase, type KeyValueTable } from './database';

const settings = LocalDatabase.getTable('settings');
const filters = LocalDatabase.getTable('filters');
const queue = LocalDatabase.getTable('uploadItems');

let accounts = 0;
beforeEach(() => LocalDatabase.initialize(`account${++accounts}`));

// A check for truthiness would lose false and 0, and the date has to stay a text.
test.each([[false], [0], ['text'], [{ objects: '2025-01-01T08:00:00.000Z' }]])('%j comes back as it was stored', async (value) => {
  await filters.set('g1', value);
  expect(await filters.get('g1')).toEqual(value);
});

test('nothing stored is nothing, not a failure', async () => {
  expect(await settings.get('auth')).toBeUndefined();
  expect(await filters.getDict()).toEqual({});
  expect(await queue.next()).toBeUndefined();
});

test('whoever looks for a value after it was written finds it, though it is the first of its table', async () => {
  // The write is not awaited here, so that the reads below begin while it is still under way.
  const looks = [filters.set('g1', 'new').then(() => 'new')];
  for (let more = 0; more < 100; more++) {
    looks.push(filters.get<string>('g1').then(String));
    // Lets the event loop turn once between reads, so that they meet the write at different
    // stages.
    await new Promise((next) => setImmediate(next));
  }
  // A read that came too early would add 'undefined' to the set, since String turns a missing
  // value into that text.
  expect(new Set(await Promise.all(looks))).toEqual(new Set(['new']));
});

test('the queue gives its rows in the order in which they came, and a known id replaces its row', async () => {
  await queue.insert([{ type: 'chat', value: '1' }, { type: 'location' }]);
  const first = await queue.next();
  expect(first).toMatchObject({ type: 'chat', value: '1' });
  await queue.set(first!.id, 'chat', { again: true });
  // The same row comes again because next only looks; it takes delete to move on.
  expect(await queue.next()).toEqual({ id: first!.id, type: 'chat', value: '{"again":true}' });
  await queue.delete(first!.id);
  expect(await queue.next()).toMatchObject({ type: 'location' });
});

test('a table object that was handed out earlier reads the account that is open now', async () => {
  await settings.set('trackingMode', 'TRACKING_AUTO');
  await LocalDatabase.initialize('somebody else');
  expect(await settings.get('trackingMode')).toBeUndefined();
});

test('the database of an earlier version is brought up to date once, and keeps what it holds', async () => {
  const account = `account${accounts}`;
  // The cast admits keys and values outside the typed settings, such as version.
  const raw = settings as unknown as KeyValueTable;
  // Without its version the database passes for an old one when it is next opened.
  await raw.delete('version');
  await raw.set('trackingMode', 'TRACKING_BATTERY_SAVE');
  await raw.set('fileNameCount', 7);
  const alert = { alert: 'g1@group.h', events: { 'g1@group.h': { target: 'bob@h/1', since: 5 } } };
  await raw.set('emergencies', alert);
  await LocalDatabase.getTable('alarms').insert([
    { id: 'begun', value: '"1970-01-01T00:00:01.000Z"' },
    { id: 'bob@h 1970-01-01T00:00:05Z', value: '"1970-01-01T00:00:05Z"' },
  ]);
  await queue.insert([
    { type: 'location', value: '{"payload":{"full_jid":"ann@h/1"}}' },
    { type: 'message', value: '{"message":{"to":"g1@group.h","body":"All out","broadcast":true}}' },
  ]);
  await LocalDatabase.initialize(account);
  expect(await settings.get('trackingMode')).toBe('TRACKING_AUTO');
  expect(await settings.get('fileNameCount')).toBe(7);
  // The alarm rows end up in this entry as milliseconds: five seconds after the start of 1970
  // become 5000, and the row 'begun' becomes 1000.
  expect(await raw.get('emergencies')).toEqual({ ...alert, known: { 'bob@h 1970-01-01T00:00:05Z': 5000 }, begun: 1000 });
  // The location has left the upload queue, stripped down to its payload, so the message is now
  // the next row there.
  expect(await LocalDatabase.getTable('locations').first(9)).toMatchObject([{ value: '{"full_jid":"ann@h/1"}' }]);
  expect(JSON.parse((await queue.next())!.value!).message).toMatchObject({ body: 'All out', type: 'broadcast' });
  // The value that was converted before must now survive another opening, which shows that the
  // conversion does not run twice.
  await raw.set('trackingMode', 'TRACKING_BATTERY_SAVE');
  await LocalDatabase.initialize(account);
  expect(await raw.get('trackingMode')).toBe('TRACKING_BATTERY_SAVE');
});
