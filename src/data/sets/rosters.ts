import pick from 'lodash/pick';
import { isDeptJid } from '../../core/jid';
import { createLoader, createQuestions } from '../../net/question';
import { RequestError, reportFault } from '../../net/request';
import { dispatch, state, type Thunk } from '../../store/access';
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

/** Told of by set and member. */
const rosters = createQuestions();

export const noteMembers = (set: string, entries: IncomingAffiliate[]) =>
  rosters.tell(...entries.map((entry) => `${set} ${memberOf(entry)}`));

/** The answer, unless I have become something else in a group or an incident since the question. */
export const unlessMySetsChange = async <A>(question: Promise<A>): Promise<A | undefined> => {
  const { answer, newer } = await rosters.ask(question);
  const isMine = (entry: string) => entry.endsWith(` ${state().me}`) && !isDeptJid(entry);
  return [...newer].some(isMine) ? undefined : answer;
};

/** Those of whom something newer is known are as the store has them. A push does not tell who was invited. */
const withNews = (named: IncomingAffiliate[], now: AffiliateEntry[], isNewer: (member: string) => boolean) => {
  const news = now.filter(({ jid }) => isNewer(jid));
  const entries = new Map<string, IncomingAffiliate>([...named, ...news].map((entry) => [memberOf(entry), entry]));
  for (const { invited, ...entry } of named) {
    const jid = memberOf(entry);
    if (isNewer(jid)) entries.set(jid, { affiliation: 'none', ...news.find((known) => known.jid === jid), jid, invited });
  }
  return [...entries.values()];
};

/**
 * Asks for sets with the term "affiliates": whole member lists. They are merged into the stored ones, so those who have gone
 * are added as "none". I am not: my own membership comes with the log-in and with pushes.
 */
export const requestMembers = async (query: ItemQuery, timeout?: number): Promise<ItemQueryReply> => {
  const { affiliations, me } = state();
  const whole = Object.keys(query).filter((jid) => typeof query[jid] === 'object' && 'affiliates' in query[jid]);
  const { answer: reply, newer } = await rosters.ask(requestItems(query, timeout), () => whole);
  const complete = (entry: QueryEntry): QueryEntry => {
    if (!Array.isArray(entry.affiliates)) return entry;
    const before = affiliations[entry.jid] ?? [];
    const now = state().affiliations[entry.jid] ?? [];
    // A later question may have been answered sooner.
    const isNewer = (member: string) => newer.has(entry.jid) || newer.has(`${entry.jid} ${member}`);
    return { ...entry, affiliates: withNews(withRemoved(before, entry.affiliates, me), now, isNewer) };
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

const loadMembers =
  (jids: string[]): Thunk<Promise<void>> =>
  async (dispatch) => {
    try {
      dispatch(storeMembers(await requestMembers(Object.fromEntries(jids.map((jid) => [jid, { affiliates: 1 }])))));
    } catch (error) {
      dispatch(setAffiliationsFetched(jids, false));
      throw error;
    }
  };

const load = createLoader((jids) => dispatch(loadMembers(jids)));

/** The member list of a set; once per connection, unless forced. */
export const fetchAffiliations =
  (jid: string, force = false): Thunk<Promise<void>> =>
  async (_, getState) => {
    const { me, fetchedAffiliations } = getState();
    if (jid === me || (fetchedAffiliations[jid] && !force)) return;
    await load([jid]).catch(reportFault);
  };
