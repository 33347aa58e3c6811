import { isGroupJid, isIncidentJid } from '../../core/jid';
import { createSelector } from '../../store/createSelector';
import { myGroups } from '../sets/selectors';

/** What stands among the uploads. A refused message stands in its conversation, as long as that can be opened. */
export const refusedUploads = createSelector([(state) => state.refused, myGroups], (refused, mine) =>
  refused.filter(({ kind, to = '' }) => kind !== 'message' || ((isGroupJid(to) || isIncidentJid(to)) && !(to in mine))),
);
