import { useCallback, useState } from 'react';
import { isFound } from '../../core/utils';
import { ALL_FILTERS, FILTER_FIELDS } from './filters';
import type { RosterRow } from './rows';

/** What the bar above a list looks for, and in which fields. */
export const useFilter = () => {
  const [text, filterList] = useState('');
  const [keys, filterBy] = useState(ALL_FILTERS);
  const filterFn = useCallback(
    (rows: readonly RosterRow[], search = '') =>
      search && keys.length > 0 ? rows.filter((row) => isFound(search, ...keys.map((key) => row[FILTER_FIELDS[key]]))) : rows,
    [keys],
  );
  return { text, filterFn, filterList, filterBy };
};
