import { state, type Thunk } from '../../store/access';
import { updateAffiliates } from './actions';
import { requestItems, type ItemQuery, type ItemQueryReply, type QueryEntry } from './itemQuery';
import { memberOf, setAffiliationsFetched } from './members';
import { updateUsers } from './sync';
import type { IncomingAffiliate, IncomingAffiliates } from './types';

/** Whoever was stored and is not named any more was removed while this client was away. */
const withRemoved = (stored: IncomingAffiliate[], named: IncomingAffiliate[], me: string) => {
  const left = new Set(named.map(memberOf)).add(me);
  const removed = stored.filter((entry) => !left.has(memberOf(entry)));
  return [...named, ...removed.map((entry) => ({ jid: memberOf(entry), affiliation: 'none' }))];
};

/**
 * Asks for sets with the term "affiliates": whole member lists. They are merged into the stored ones, so those who have gone
 * are added as "none". I am not: my own membership comes with the log-in and with pushes.
 */
export const requestMembers = async (query: ItemQuery, timeout?: number): Promise<ItemQueryReply> => {
  const { affiliations, me } = state();
  const reply = await requestItems(query, timeout);
  const complete = (entry: QueryEntry): QueryEntry =>
    Array.isArray(entry.affiliates) ? { ...entry, affiliates: withRemoved(affiliations[entry.jid] ?? [], entry.affiliates, me) } : entry;
  const entries = Object.entries(reply.query ?? {}).map(([key, entry]) => [key, complete(entry)]);
  return { ...reply, query: Object.fromEntries(entries) };
};

/** Stores the member lists of such an answer, with the members. */
export const storeMembers =
  ({ users = {}, query = {} }: ItemQueryReply): Thunk =>
  (dispatch) => {
    const lists: IncomingAffiliates = {};
    for (const { jid, affiliates } of Object.values(query)) if (Array.isArray(affiliates)) lists[jid] = affiliates;
    dispatch(updateUsers(users));
    dispatch(setAffiliationsFetched(Object.keys(lists), true));
    dispatch(updateAffiliates(lists));
  };

/** The member list of a set; once per connection, unless forced. A failure leaves it to the next call. */
export const fetchAffiliations =
  (jid: string, force = false): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { me, fetchedAffiliations } = getState();
    if (jid === me || (fetchedAffiliations[jid] && !force)) return;
    const reply = await requestMembers({ [jid]: { affiliates: 1 } }).catch(() => undefined);
    if (reply) dispatch(storeMembers(reply));
  };
