/*
 * Plays a link's questions and answers on a fake clock and compares the log of pings and deaths,
 * in whole seconds, with the expected one. The answer times are kept by the module and not by the
 * link, so later tests build on those of earlier ones and their order matters.
 */
import { AppState } from '../../platform/appState';
import { watchLink } from './link';

beforeAll(() => jest.useFakeTimers());

/** Seconds between a question and its answer; without one the link has died. */
const follow = (answers: (number | undefined)[]) => {
  const log: string[] = [];
  const began = performance.now();
  const note = (what: string) => log.push(`${what} at ${Math.round((performance.now() - began) / 1000)}`);
  const link = watchLink({
    ping: () => {
      note('ping');
      link.sent(60, true);
      const after = answers.shift();
      if (after !== undefined) setTimeout(() => (link.answered(), link.heard()), after * 1000);
    },
    died: () => (note('dead'), link.end()),
  });
  link.heard();
  return { link, after: (seconds: number) => (jest.advanceTimersByTime(seconds * 1000), log.splice(0).join(', ')) };
};

test('a link that says nothing for fifteen seconds is asked, and dead five seconds later', () => {
  // The answer comes at 16, so the next silence ends at 31. Three times one second is below the
  // minimum patience of five, which gives 36.
  expect(follow([1]).after(60)).toBe('ping at 15, ping at 31, dead at 36');
});

test('a dead link does not live longer because the network comes and goes', () => {
  const { link, after } = follow([]);
  after(15);
  after(3);
  link.ask();
  // The second question at 18 inherits the deadline of the first, 15 + 5 = 20, and gets two
  // seconds.
  expect(after(30)).toBe('ping at 18, dead at 20');
});

test('where answers take long the link has more time, also the next one on the same line', () => {
  const { after } = follow([4, 11]);
  // After 4 seconds the patience is 12, so an answer after 11 is in time. Three times 11 would be
  // 33, capped at 30.
  expect(after(99)).toBe('ping at 15, ping at 34, ping at 60, dead at 90');
  expect(follow([]).after(99)).toBe('ping at 15, dead at 45');
});

test('in the background once a minute is enough', () => {
  const state = jest.spyOn(AppState, 'current').mockReturnValue('background');
  const { link, after } = follow([1]);
  expect(after(180)).toBe('ping at 60, ping at 121');
  state.mockReturnValue('active');
  link.ask();
  // A question from the background sets no deadline, so the one at 180 gets the full 30 seconds.
  expect(after(30)).toBe('ping at 180, dead at 210');
});
