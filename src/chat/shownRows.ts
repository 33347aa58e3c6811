import type { ShownMessage } from '../data/chat/selectors';

/** The messages that have rows, by their ids. Without a last one, whatever comes at the end gets its row too. */
export type ShownRange = { first?: string; last?: string };

/** A conversation may have thousands of messages: only those around the place that is read are drawn. */
const FIRST_ROWS = 25;
const BATCH = 15;
export const MOST_ROWS = 300;
/** Of too many, so many above the first one in view stay: before anybody has scrolled past these, others have come. */
const ROWS_ABOVE = 50;

type Messages = readonly ShownMessage[];

const indexOf = (messages: Messages, id: string | undefined) =>
  id === undefined ? -1 : messages.findLastIndex((message) => message.id === id);

/** From the first to behind the last. */
export const boundsOf = (messages: Messages, { first, last }: ShownRange) => {
  const end = last === undefined ? messages.length : indexOf(messages, last) + 1 || messages.length;
  const start = indexOf(messages, first);
  return { start: start >= 0 && start < end ? start : Math.max(0, end - FIRST_ROWS), end };
};

const rangeOf = (messages: Messages, start: number, end: number): ShownRange => ({
  first: messages[Math.max(0, start)]?.id,
  last: messages[end]?.id === undefined ? undefined : messages[end - 1].id,
});

/** Around a message to which somebody comes back. */
export const rangeAround = (messages: Messages, id: string): ShownRange | undefined => {
  const index = indexOf(messages, id);
  return index < 0 ? undefined : rangeOf(messages, index - BATCH, index + FIRST_ROWS);
};

/** In a chat that stays open each message that comes adds a row. What lies far from the first one in view goes. */
export const thin = (messages: Messages, inView: string): ShownRange => {
  const start = indexOf(messages, inView) - ROWS_ABOVE;
  return rangeOf(messages, start, start + MOST_ROWS);
};

/** Some rows more on one side; far away on the other some go. */
export const grow = (messages: Messages, range: ShownRange, side: 'up' | 'down'): ShownRange => {
  const { start, end } = boundsOf(messages, range);
  if (side === 'up') return rangeOf(messages, start - BATCH, Math.min(end, start - BATCH + MOST_ROWS));
  return rangeOf(messages, Math.max(start, end + BATCH - MOST_ROWS), end + BATCH);
};
