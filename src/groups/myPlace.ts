import { isAsync } from '../data/sets/asyncEndpoints';
import type { AffiliationEntry } from '../data/sets/requests';
import { updateAffiliatesAndWait } from '../data/sets/serverTasks';
import type { SetRecord } from '../data/sets/types';
import { slowWork } from '../data/view/slowWork';
import { RequestError } from '../net/request';
import { state } from '../store/access';

/** Changes the roster of a set because I come or go. Fails when the server leaves me where I am. */
export const changeMyPlace = async (set: SetRecord, places: Omit<AffiliationEntry, 'jid'>[], transfersManager: boolean) => {
  const { me } = state();
  const kind = set.type === 'incident' ? 'incident' : 'group';
  const entries = places.map((place) => ({ jid: set.jid, ...place }));
  const answersLater = isAsync(kind === 'incident' ? 'IncidentAffils' : 'GroupAffils');
  const reply = await slowWork.follow(() => updateAffiliatesAndWait(kind, entries, transfersManager, answersLater));
  const { success, not_permitted_users: refused, reason } = reply;
  if (refused ? refused.includes(me) : !success) throw new RequestError('The server did not agree', { status: 200, reason });
};
