import { sameLogin } from '../../core/loginNumber';
import { dispatch, state, type State, type Thunk } from '../../store/access';
import { requestItems, type QueryEntry } from '../sets/itemQuery';
import { addChatMessages } from './actions';
import { messageVersion, readHistory, type MessageRecord } from './message';
import type { Conversation } from './slices';

const PAGE = 10;

/** Messages of a conversation are missing between those that were held and this one. */
type Gap = { jid: string; before: string; held: Conversation };

let gaps: Gap[] = [];
let heldChat: State['chat'] | undefined;
let current = sameLogin();

const newest = (entry: QueryEntry): MessageRecord[] => {
  const term = Object.keys(entry).find((key) => key.startsWith('chat'));
  return term ? readHistory(messageVersion(state()), entry[term]) : [];
};

/** The gap that a page leaves open: it is full and does not reach back to what was held. */
const gapBefore = (jid: string, page: MessageRecord[], held: Conversation): Gap[] => {
  if (page.length < PAGE || page.some(({ id }) => held[id])) return [];
  return [{ jid, before: String(Math.min(...page.map(({ id }) => Number(id)))), held }];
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

/** A connect brings only the newest messages. This notes the conversations in which more was written while the phone was away. */
export const noteGaps = (entries: QueryEntry[]) => {
  for (const entry of entries) {
    const held = heldChat?.[entry.jid] ?? {};
    if (Object.values(held).some(({ pending }) => !pending)) gaps.push(...gapBefore(entry.jid, newest(entry), held));
  }
  heldChat = undefined;
};

const readBack: Thunk<Promise<void>> = async (dispatch, getState) => {
  while (gaps.length > 0) {
    // Of several gaps in one conversation the latest comes first.
    const asked = new Map([...gaps].sort((a, b) => Number(a.before) - Number(b.before)).map((gap) => [gap.jid, gap]));
    const term = (gap: Gap) => `chat(number=${PAGE},seq=${gap.before})`;
    const query = Object.fromEntries([...asked].map(([jid, gap]) => [jid, { [term(gap)]: 1 as const }]));
    const reply = await requestItems(query);
    const version = messageVersion(getState());
    for (const [jid, gap] of asked) {
      const page = readHistory(version, reply.query?.[jid]?.[term(gap)]);
      gaps = gaps.flatMap((other) => (other === gap ? gapBefore(jid, page, gap.held) : [other]));
      if (page.length > 0) dispatch(addChatMessages(jid, page));
    }
  }
};

/** Reads back, in all conversations at once, until every gap is closed. A lost connection leaves the rest to the next one. */
export const fillGaps = () => dispatch(readBack);
