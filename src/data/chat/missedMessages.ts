import pick from 'lodash/pick';
import { sameLogin } from '../../core/loginNumber';
import { untilAnswered } from '../../net/question';
import { orRefusal } from '../../net/request';
import { CrashReporter } from '../../platform/crash';
import { dispatch, state, type State, type Thunk } from '../../store/access';
import { alarmForMissedCalls, isFromThisDevice, isRecent, recentTime, timesOf } from '../alerts/alarms';
import { incidentsAbove } from '../news/conversations';
import { cameSince } from '../news/messages';
import { requestItems, type ContainerEntry, type LoginItemsReply } from '../sets/itemQuery';
import { addHistories, type History } from './actions';
import { isUnseen, messageVersion, readHistory, type MessageRecord } from './message';
import type { Conversation } from './slices';

/** So many messages of each conversation come with a connect. Each look further back asks for twice as many. */
const NEWEST = 10;
const MOST = 100;

/** Messages of a conversation are missing between those that were held and this one. The next page has this `size`. */
type Gap = { jid: string; before: number; size: number; held: Conversation };

let gaps: Gap[] = [];
let heldChat: State['chat'] | undefined;
let current = sameLogin();

/** What can be read of a page, and how many messages it has brought. */
type Page = { messages: MessageRecord[]; count: number };
const readPage = (history: unknown): Page => ({
  messages: readHistory(messageVersion(state()), history),
  count: Array.isArray(history) ? history.length : 0,
});

const historyOf = (entry: ContainerEntry) => entry[Object.keys(entry).find((key) => key.startsWith('chat')) ?? ''];
const newest = (entry: ContainerEntry) => readPage(historyOf(entry));

/** The answer to a log-in tells what was written to an incident only to those who are in it themselves, not to its groups. */
export const askAboveGroups = async ({ groups, incidents, query: { me } }: LoginItemsReply): Promise<ContainerEntry[]> => {
  const mine = [...me['groups(mine)'], ...me['incidents(mine)']].map(({ jid }) => jid);
  const above = incidentsAbove(pick({ ...groups, ...incidents }, mine));
  if (above.length === 0) return [];
  const terms = { [`chat(number=${NEWEST})`]: 1 as const };
  const { query = {} } = await orRefusal(requestItems(Object.fromEntries(above.map((jid) => [jid, terms]))));
  return Object.values(query).map((entry) => {
    const last = Math.max(0, ...timesOf(newest(entry).messages.map(({ delay }) => delay)));
    return { ...entry, notificationTimestamps: { chat: new Date(last).toISOString() } };
  });
};

const isHeld = ({ pending }: { pending?: boolean }) => !pending;

/**
 * The gap that a full page leaves open. It ends at what was held. After a restart nothing is, and only calls for help matter that may
 * still alarm: `reachesFar` tells whether there can be any.
 */
const gapBefore = ({ jid, before, size, held }: Gap, { messages, count }: Page, reachesFar: boolean): Gap[] => {
  if (count < size || messages.some(({ id }) => held[id])) return [];
  if (!Object.values(held).some(isHeld) && !reachesFar) return [];
  const oldest = Math.min(...messages.map(({ id }) => Number(id)));
  return oldest < before ? [{ jid, before: oldest, size: Math.min(MOST, 2 * size), held }] : [];
};

/**
 * Called before the socket opens: what is pushed from then on comes from behind the gap. An attempt that fails before the answer
 * leaves such messages in the store, so until there is one the first call counts.
 */
export const rememberChat = () => {
  if (!current()) [gaps, heldChat] = [[], undefined];
  current = sameLogin();
  heldChat ??= state().chat;
};

/** The messages that there were before the connection was lost. */
export const chatBefore = () => heldChat;

/** What others have written since then. A call for help has an alarm of its own. */
export const missedIn = (entry: ContainerEntry, since: string) =>
  cameSince(heldChat?.[entry.jid], newest(entry).messages, since).filter(
    (message) =>
      message.type !== 'emergency' && !isUnseen(message) && !isFromThisDevice(message, state()) && !state().chat[entry.jid]?.[message.id],
  );

/** Whether everything in a conversation was there before the connection was lost. */
export const hasNothingNew = (entry: ContainerEntry) => {
  const history = historyOf(entry);
  if (Array.isArray(history) && history.length === 0) return true;
  const { messages } = readPage(history);
  return messages.length > 0 && messages.every((message) => isUnseen(message) || heldChat?.[entry.jid]?.[message.id]);
};

/** A connect brings only the newest messages. This notes the conversations in which more was written while the phone was away. */
export const noteGaps = (entries: ContainerEntry[]) => {
  for (const entry of entries) {
    // Late ones among the newest carry old times, so the time of the last arrival counts.
    const isActive = !(Date.parse(entry.notificationTimestamps?.chat ?? '') < recentTime());
    const gap = { jid: entry.jid, before: Infinity, size: NEWEST, held: heldChat?.[entry.jid] ?? {} };
    gaps.push(...gapBefore(gap, newest(entry), isActive));
  }
  heldChat = undefined;
};

const readFurther: Thunk<Promise<void>> = async (dispatch, getState) => {
  // Of several gaps in one conversation the latest comes first.
  const asked = new Map([...gaps].sort((a, b) => a.before - b.before).map((gap) => [gap.jid, gap]));
  const term = (gap: Gap) => `chat(number=${gap.size},seq=${gap.before})`;
  const query = Object.fromEntries([...asked].map(([jid, gap]) => [jid, { [term(gap)]: 1 as const }]));
  const reply = await requestItems(query);
  // Ends it here if its log-in is over.
  getState();
  const pages = [...asked].map(([jid, gap]) => ({ gap, page: readPage(reply.query?.[jid]?.[term(gap)]) }));
  const left = new Map(pages.map(({ gap, page }) => [gap, gapBefore(gap, page, page.messages.some(isRecent))]));
  gaps = gaps.flatMap((gap) => left.get(gap) ?? [gap]);
  const histories = pages.map(({ gap, page }): History => [gap.jid, page.messages]);
  dispatch(addHistories(histories, Object.fromEntries(pages.map(({ gap }) => [gap.jid, gap.held]))));
  dispatch(alarmForMissedCalls());
};

let reading: symbol | undefined;

const readAll = async () => {
  const mine = (reading = Symbol());
  const isWanted = () => current() && reading === mine;
  while (gaps.length > 0 && isWanted()) await untilAnswered(() => dispatch(readFurther), isWanted);
};

/** Reads back, in all conversations at once, until every gap is closed: a call for help may lie beyond what a connect has brought. */
export const readGaps = () => void readAll().catch(CrashReporter.report);
