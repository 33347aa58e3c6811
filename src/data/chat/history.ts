import type { State, Thunk } from '../../store/access';
import { hasBroadcasts } from '../news/conversations';
import { holds } from '../rights/mayDo';
import { requestItems } from '../sets/itemQuery';
import { activeGroupBroadcast, activeGroupFilters, oldestSetDate } from '../sets/workspaceSelectors';
import { addChatMessages } from './actions';
import { messageVersion, readHistory } from './message';
import type { Conversation } from './slices';

/** How many messages of each conversation come at once; fewer when many are asked for. */
const PAGE = { size: 10, sizeOfMany: 5, many: 3 };

/** The oldest message that the server knows. Its numbers only grow; the ids of waiting copies are none. */
const oldestOf = (conversation: Conversation = {}) => {
  let oldest: number | undefined;
  for (const id of Object.keys(conversation)) if (/^\d+$/.test(id) && !(Number(id) >= oldest!)) oldest = Number(id);
  return oldest === undefined ? undefined : conversation[oldest];
};

/** The conversations that the active workspace shows, with broadcasts of all departments that I may see. */
const shownSets = (state: State) => {
  const depts = hasBroadcasts(state) ? Object.keys(state.depts).filter((jid) => holds(state, jid, 'dept', 'agency.view_department')) : [];
  return [...new Set([...activeGroupFilters(state), ...activeGroupBroadcast(state), ...depts])];
};

/** Brings a page of older messages of everything that is shown. Fails when nobody has answered. */
export const fetchOlderMessages = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const state = getState();
  const earliest = oldestSetDate(state) ?? '';
  const wanted = shownSets(state)
    .map((jid) => ({ jid, oldest: oldestOf(state.chat[jid]) }))
    .filter(({ oldest }) => !oldest || oldest.delay >= earliest);
  if (wanted.length === 0) return;

  const size = wanted.length > PAGE.many ? PAGE.sizeOfMany : PAGE.size;
  const asked = wanted.map(({ jid, oldest }) => ({
    jid,
    oldest,
    key: jid === state.me ? 'me' : jid,
    term: oldest ? `chat(number=${size},seq=${oldest.id})` : `chat(number=${size})`,
  }));
  const reply = await requestItems(Object.fromEntries(asked.map(({ key, term }) => [key, { [term]: 1 as const }])));
  for (const { jid, oldest, key, term } of asked) {
    // Somebody has cleared the conversation meanwhile: the page would stand alone, and what lies behind it would never come.
    if (oldest && !getState().chat[jid]?.[oldest.id]) continue;
    const page = readHistory(messageVersion(getState()), reply.query?.[key]?.[term]);
    // Also that there are none is worth to be known.
    if (page.length > 0 || !getState().chat[jid]) dispatch(addChatMessages(jid, page));
  }
};
