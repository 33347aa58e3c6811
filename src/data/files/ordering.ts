import orderBy from 'lodash/orderBy';
import type { ObjectEntry } from './objectIndex';
import { FOLDER } from './objectTypes';
import type { NodeId } from './types';

type Key = (entry: ObjectEntry) => unknown;

/** False comes before true. */
const SPECIAL: Key[] = [
  ({ name }) => name === 'Recycle Bin',
  ({ type }) => type !== FOLDER,
  ({ name }) => name !== 'Inbox',
  ({ is_incident_shared_files }) => !is_incident_shared_files,
];

const byName: Key = ({ name = '' }) => name.toLowerCase();
const byDate: Key = ({ created }) => created;

const ORDERS: Record<string, [Key, 'asc' | 'desc'] | undefined> = {
  alpha: [byName, 'asc'],
  'alpha-desc': [byName, 'desc'],
  date: [byDate, 'asc'],
  'date-desc': [byDate, 'desc'],
};

/** The content of a folder as the file lists show it. Without a folder only the special entries have their places. */
export const sortFiles = (entries: ObjectEntry[], folder: NodeId | undefined, sortType: string) => {
  const [chosen, direction] = (folder !== undefined && ORDERS[sortType]) || [() => 0, 'asc' as const];
  const shown = entries.filter(({ retracted, is_default_map }) => !retracted && !is_default_map);
  return orderBy(shown, [...SPECIAL, chosen], [...SPECIAL.map(() => 'asc' as const), direction]);
};
