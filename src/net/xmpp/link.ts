import { AppState } from '../../platform/appState';

/** After so long without a word the server is asked for one. */
const QUIET = { open: 15_000, background: 60_000 };
/** Without an answer by then the link is dead. */
const PATIENCE = 5000;
const LONGEST_PATIENCE = 30_000;
/** A timer that rings so late has slept, and with it whatever was to bring the answer. */
const SLEPT = 1000;
/** Characters that even a weak line carries in a millisecond. */
const WEAKEST_LINE = 1;

/** How long the last ten answers took. A new link begins on the same line, so it knows those of the former one. */
let answerTimes: number[] = [];

const isOpen = () => AppState.current() === 'active';

/** Watches whether a link still lives: its end is often told only minutes later, and meanwhile nobody can be warned. */
export const watchLink = ({ ping, died }: { ping: () => void; died: () => void }) => {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let asked: number | undefined;
  let unanswered = 0;
  let deadline = Infinity;

  const wait = (ms: number, next: () => void) => {
    clearTimeout(timer);
    timer = setTimeout(next, ms);
  };
  const patience = () => {
    if (!isOpen()) return QUIET.background;
    // Where a photo is under way, answers take longer. Each cut loads the whole organisation anew, so a living link is left alone.
    return Math.min(LONGEST_PATIENCE, Math.max(PATIENCE, 3 * Math.max(0, ...answerTimes), unanswered / WEAKEST_LINE));
  };
  const ask = () => {
    ping();
    const began = performance.now();
    // Networks that come and go have it asked again and again: a dead link must not live on by that.
    const limit = deadline > began ? Math.min(patience(), deadline - began) : patience();
    deadline = isOpen() ? began + limit : Infinity;
    wait(limit, () => (performance.now() - began > limit + SLEPT ? ask() : died()));
  };

  return {
    /** Asks at once, after something may have happened to the link. */
    ask,
    /** Something has come: the link lives. */
    heard: () => {
      deadline = Infinity;
      wait(isOpen() ? QUIET.open : QUIET.background, ask);
    },
    sent: (length: number, isQuestion: boolean) => {
      unanswered += length;
      if (isQuestion) asked ??= performance.now();
    },
    answered: () => {
      if (asked !== undefined) answerTimes = [...answerTimes, performance.now() - asked].slice(-10);
      asked = undefined;
      unanswered = 0;
    },
    end: () => clearTimeout(timer),
  };
};
