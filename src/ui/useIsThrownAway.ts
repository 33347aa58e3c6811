import { useState } from 'react';
import { isInBin } from '../data/files/isInBin';
import { useSelect } from '../store/hooks';

/** Whether somebody has put an object into the bin while it is open. One that is opened there, or found to lie there, is looked at in peace. */
export const useIsThrownAway = (jid = '') => {
  const isBinned = useSelect((state) => isInBin(state, jid));
  const place = useSelect(({ objects }) => String(objects.get(jid)?.nodes?.map(({ tree_path }) => tree_path)));
  const [opened, setOpened] = useState({ jid, place });
  // Until it lies in the bin, it may move.
  if (opened.jid !== jid || (!isBinned && opened.place !== place)) setOpened({ jid, place });
  return isBinned && opened.jid === jid && opened.place !== place;
};
