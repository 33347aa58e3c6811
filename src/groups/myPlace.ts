import { isAsync } from '../data/sets/asyncEndpoints';
import { requestSet, type AffiliationEntry } from '../data/sets/requests';
import { updateAffiliatesAndWait } from '../data/sets/serverTasks';
import type { SetRecord } from '../data/sets/types';
import { slowWork } from '../data/view/slowWork';
import { RequestError, unlessDone } from '../net/request';
import { state } from '../store/access';

/** Changes the roster of a set because I come or go. Fails when the server leaves me where I am. */
export const changeMyPlace = ({ jid, type }: SetRecord, places: Omit<AffiliationEntry, 'jid'>[], transfersManager: boolean) => {
  const { me } = state();
  const kind = type === 'incident' ? 'incident' : 'group';
  const answersLater = isAsync(kind === 'incident' ? 'IncidentAffils' : 'GroupAffils');
  const change = async () => {
    const entries = places.map((place) => ({ jid, ...place }));
    const reply = await updateAffiliatesAndWait(kind, entries, transfersManager, answersLater);
    const { success, not_permitted_users: refused, reason } = reply;
    if (refused ? refused.includes(me) : !success) throw new RequestError('The server did not agree', { status: 200, reason });
  };
  const wanted = places.find(({ members }) => members.includes(me))?.affiliation;
  const isThere = async () => ((await requestSet(jid))?.myAffiliation ?? 'none') === wanted;
  return slowWork.follow(() => unlessDone(change(), isThere));
};
