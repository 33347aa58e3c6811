import debounce from 'lodash/debounce';
import { useEffect, useState } from 'react';

type Send<Entry> = (entries: Entry[]) => void;

export const createQueue = <Entry>(wait: number, send: Send<Entry>) => {
  let entries: Entry[] = [];
  const flush = () => {
    const all = entries;
    entries = [];
    if (all.length) send(all);
  };
  const hurry = debounce(flush, wait, { leading: true, trailing: true });
  return {
    add: (...more: Entry[]) => {
      entries.push(...more);
      hurry();
    },
    cancel: hurry.cancel,
  };
};

/**
 * Gathers entries: the first goes on at once, what follows in haste goes together once it has been quiet for the given time. The
 * queue dies with its component, and what waits in it is dropped.
 */
export const useDebouncedQueue = <Entry>(wait: number, send: Send<Entry>) => {
  const [queue] = useState(() => createQueue(wait, send));
  useEffect(() => queue.cancel, [queue]);
  return queue.add;
};
