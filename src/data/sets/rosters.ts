import pick from 'lodash/pick';
import xor from 'lodash/xor';
import { RequestError } from '../../net/request';
import { state, type Thunk } from '../../store/access';
import { updateAffiliates } from './actions';
import { crossDeptUserSearch, type Search } from './departments';
import { requestItems, type ItemQuery, type ItemQueryReply, type QueryEntry } from './itemQuery';
import { memberOf, setAffiliationsFetched } from './members';
import { updateDepts } from './records';
import { updateUsers } from './sync';
import type { AffiliateEntry, IncomingAffiliate, IncomingAffiliates } from './types';

/** Whoever was stored and is not named any more was removed while this client was away. */
const withRemoved = (stored: IncomingAffiliate[], named: IncomingAffiliate[], me: string) => {
  const left = new Set(named.map(memberOf)).add(me);
  const removed = stored.filter((entry) => !left.has(memberOf(entry)));
  return [...named, ...removed.map((entry) => ({ jid: memberOf(entry), affiliation: 'none' }))];
};

/** Whoever has come, gone or changed since the question is as the store has them: it knows more than the answer. */
const withNews = (named: IncomingAffiliate[], before: AffiliateEntry[], now: AffiliateEntry[]) => {
  if (before === now) return named;
  const news = new Map(xor(before, now).map(({ jid }): [string, IncomingAffiliate] => [jid, { jid, affiliation: 'none' }]));
  for (const entry of now) if (news.has(entry.jid)) news.set(entry.jid, entry);
  // A push does not tell who was invited.
  for (const { invited, ...entry } of named) {
    const known = news.get(memberOf(entry));
    if (known) news.set(memberOf(entry), { ...known, invited: known.invited ?? invited });
  }
  return [...named.filter((entry) => !news.has(memberOf(entry))), ...news.values()];
};

/**
 * Asks for sets with the term "affiliates": whole member lists. They are merged into the stored ones, so those who have gone
 * are added as "none". I am not: my own membership comes with the log-in and with pushes.
 */
export const requestMembers = async (query: ItemQuery, timeout?: number): Promise<ItemQueryReply> => {
  const { affiliations, me } = state();
  const reply = await requestItems(query, timeout);
  const { affiliations: current } = state();
  const complete = (entry: QueryEntry): QueryEntry => {
    if (!Array.isArray(entry.affiliates)) return entry;
    const { [entry.jid]: before = [] } = affiliations;
    const { [entry.jid]: now = before } = current;
    return { ...entry, affiliates: withNews(withRemoved(before, entry.affiliates, me), before, now) };
  };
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

/** The people of a department, or those of them whom one may write to. They are stored with their places in it. */
export const fetchPeople =
  (dept: string, chatOnly = false): Thunk<Promise<string[]>> =>
  async (dispatch) => {
    const term = chatOnly ? 'affiliates(direct-chat-allowed)' : 'affiliates';
    const { query = {}, users = {}, depts = {} } = await requestMembers({ [dept]: { [term]: 1, groups: 1 } });
    const list: IncomingAffiliate[] | undefined = query[dept]?.[term];
    if (!list) throw new RequestError(`No members of ${dept}`);
    const members = list.filter(({ affiliation }) => affiliation !== 'none').map(memberOf);
    dispatch(updateUsers(pick(users, members)));
    dispatch(updateAffiliates({ [dept]: list }));
    dispatch(updateDepts(depts));
    return members;
  };

/** The people of several departments who fit a text, stored as well. */
export const findPeople =
  (search: Search): Thunk<Promise<string[]>> =>
  async (dispatch) => {
    const found = await crossDeptUserSearch(search);
    dispatch(updateUsers(found));
    return Object.keys(found);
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
