import { isUserJid, senderOf } from '../../core/jid';
import { isRefusal } from '../../net/request';
import { state } from '../../store/access';
import type { requestItems } from '../sets/itemQuery';
import { attachmentJid, messageVersion, readHistory, requestOf, type MessageRecord } from './message';

const PAGE = 50;

/** Finds a message in a history as the server tells it. It keeps the text, the time and the file. */
const isCopyOf = (written: MessageRecord) => {
  const { to, body, delay } = requestOf(written);
  return (copy: any) =>
    copy?.to === to &&
    copy.body === body &&
    copy.delay === delay &&
    senderOf(String(copy.from)) === written.from &&
    attachmentJid(copy) === attachmentJid(requestOf(written));
};

const readPage = async (ask: typeof requestItems, conversation: string, before: number): Promise<any[]> => {
  const term = `chat(number=${PAGE}${before < Infinity ? `,seq=${before}` : ''})`;
  const { query } = await ask({ [conversation]: { [term]: 1 } });
  return query?.[conversation]?.[term] ?? [];
};

/**
 * The server's copies of a message whose answer was lost: read back to the time at which it was written, and nothing if there are not
 * more than the `earlier` ones that were written alike in the same second.
 */
const search = async (ask: typeof requestItems, written: MessageRecord, earlier: number) => {
  const copies: any[] = [];
  let before = Infinity;
  for (;;) {
    const page = await readPage(ask, isUserJid(written.to) ? 'me' : written.to, before);
    copies.push(...page.filter(isCopyOf(written)));
    if (copies.length > earlier) return readHistory(messageVersion(state()), copies);
    const oldest = Math.min(...page.map(({ id }) => Number(id)));
    if (page.length < PAGE || !(oldest < before) || page.every(({ delay }) => delay < written.delay)) return undefined;
    before = oldest;
  }
};

export const findArrived = (ask: typeof requestItems, written: MessageRecord, earlier = 0) =>
  search(ask, written, earlier).catch((error) => {
    if (!isRefusal(error)) throw error;
    // Who may not read a conversation can still write into it.
    return undefined;
  });
