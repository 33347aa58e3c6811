import { mapValues } from '../core/utils';
import type { KeyValueTable, Location, Queue, QueueRow } from './database';

type GetTable = (name: string) => unknown;

const keyValue = (getTable: GetTable, name: string) => getTable(name) as KeyValueTable;

/** From each version of an account's database to the next. A step that was cut off runs again, so it must not mind that. */
const STEPS: ((getTable: GetTable) => Promise<void>)[] = [
  // 1 → 2: there was one way of tracking more.
  async (getTable) => {
    const settings = keyValue(getTable, 'settings');
    if ((await settings.get('trackingMode')) === 'TRACKING_BATTERY_SAVE') await settings.set('trackingMode', 'TRACKING_AUTO');
  },
  // 2 → 3: positions waited among everything else, and messages in the form in which the server gets them.
  async (getTable) => {
    const [queue, locations] = [getTable('uploadItems') as Queue, getTable('locations') as Location];
    for (const { id, type, value = '{}' } of (await queue.getDict()) as QueueRow[]) {
      const request = JSON.parse(value);
      if (type === 'location') {
        await locations.insert({ value: JSON.stringify(request.payload) });
        await queue.delete(id);
      } else if (type === 'message' && !request.message.type) {
        await queue.set(id, type, { message: { ...request.message, type: request.message.broadcast ? 'broadcast' : 'text' } });
      }
    }
  },
  // 3 → 4: which calls for help have alarmed lay in a table of its own. One could be known there without its alert, and was lost.
  async (getTable) => {
    const settings = keyValue(getTable, 'settings');
    const { begun, ...calls } = await keyValue(getTable, 'alarms').getDict<string>();
    const standing = (await settings.get<object>('emergencies')) ?? { alert: null, events: {} };
    const known = mapValues(calls, (at) => Date.parse(at));
    await settings.set('emergencies', { ...standing, known, begun: begun === undefined ? null : Date.parse(begun) });
  },
];

/** Brings the open database to the present version. One without a version is the first; a later app's stays as it is. */
export const bringUpToDate = async (getTable: GetTable) => {
  const settings = keyValue(getTable, 'settings');
  const version = (await settings.get<number>('version')) ?? 1;
  for (let next = version; next <= STEPS.length; next++) {
    await STEPS[next - 1](getTable);
    await settings.set('version', next + 1);
  }
};
