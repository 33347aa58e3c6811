import type { SetRecord } from '../app/sets/types';
import { state } from '../app/store/access';
import { RequestError } from '../net/rest/request';
import { isAsync } from './asyncEndpoints';
import type { AffiliationEntry } from './requests';
import { updateAffiliatesAndWait } from './serverTasks';

/** Changes the roster of a set because I come or go. Fails when the server leaves me where I am. */
export const changeMyPlace = async (set: SetRecord, places: Omit<AffiliationEntry, 'jid'>[], transfersManager: boolean) => {
  const { me } = state();
  const kind = set.type === 'incident' ? 'incident' : 'group';
  const entries = places.map((place) => ({ jid: set.jid, ...place }));
  const answersLater = isAsync(kind === 'incident' ? 'IncidentAffils' : 'GroupAffils');
  const reply = await updateAffiliatesAndWait(kind, entries, transfersManager, answersLater);
  const { success, not_permitted_users: refused, reason } = reply;
  if (refused ? refused.includes(me) : !success) throw new RequestError(reason ?? '', { reason });
};
