import { LocalDatabase } from './database';

const settings = LocalDatabase.getTable('settings');
const queue = LocalDatabase.getTable('uploadItems');

let accounts = 0;
beforeEach(() => LocalDatabase.initialize(`account${++accounts}`));

test.each([[false], [0], ['text'], [{ objects: '2025-01-01T08:00:00.000Z' }]])('%j comes back as it was stored', async (value) => {
  await settings.set('unread', value);
  expect(await settings.get('unread')).toEqual(value);
});

test('nothing stored is nothing, not a failure', async () => {
  expect(await settings.get('auth')).toBeUndefined();
  expect(await LocalDatabase.getTable('filters').getDict()).toEqual({});
  expect(await LocalDatabase.getOfflineLocations()).toEqual([]);
  expect(await queue.next()).toBeUndefined();
});

test('the queue gives its rows in the order in which they came, and a known id replaces its row', async () => {
  await queue.insert([{ type: 'chat', value: '1' }, { type: 'location' }]);
  const first = await queue.next();
  expect(first).toMatchObject({ type: 'chat', value: '1' });
  await queue.set(first!.id, 'chat', { again: true });
  expect(await queue.next()).toEqual({ id: first!.id, type: 'chat', value: '{"again":true}' });
  await queue.delete(first!.id);
  expect(await queue.next()).toMatchObject({ type: 'location' });
});

test('a table object that was handed out earlier reads the account that is open now', async () => {
  await settings.set('trackingMode', 'TRACKING_AUTO');
  await LocalDatabase.initialize('somebody else');
  expect(await settings.get('trackingMode')).toBeUndefined();
});
