import { useCallback, useState } from 'react';
import { ALL_FILTERS, FILTER_FIELDS } from './filters';
import type { RosterRow } from './rows';

/** What the bar above a list looks for, and in which fields. */
export const useFilter = () => {
  const [text, filterList] = useState('');
  const [keys, filterBy] = useState(ALL_FILTERS);
  const filterFn = useCallback(
    (rows: readonly RosterRow[], typed = '') => {
      const search = typed.toLowerCase();
      if (!search || keys.length === 0) return rows;
      return rows.filter((row) => keys.some((key) => row[FILTER_FIELDS[key]]?.toLowerCase().includes(search)));
    },
    [keys],
  );
  return { text, filterFn, filterList, filterBy };
};
