/** What the server's time is ahead of this device's date, which may be set, and of a clock that nobody sets, but that stops during sleep. */
let ahead = { date: 0, steady: Date.now() - performance.now() };

const times = () => ({ date: Date.now() + ahead.date, steady: performance.now() + ahead.steady });

/** Where the two differ, an earlier time would let a new call for help pass for an old one. */
export const getServerTime = () => {
  const { date, steady } = times();
  return Math.max(date, steady);
};

const setServerTime = (now: number) => {
  ahead = { date: now - Date.now(), steady: now - performance.now() };
};

const TOLERANCE = 1000;

/** The date has been set, or the device has slept: the server has to be asked. Until it answers, both go on from the later time. */
export const hasLostTime = () => {
  const { date, steady } = times();
  if (Math.abs(date - steady) < TOLERANCE) return false;
  setServerTime(Math.max(date, steady));
  return true;
};

const SECOND = 1000;
let lag = SECOND;
/** So far the server may be ahead of `getServerTime`: it tells its time in whole seconds, and its answer takes a while on a bad line. */
export const serverLag = () => lag;

/** `asked` is when the server was asked, by `performance.now()`. */
export const setSystemOffset = (asked: number, server: number) => {
  const way = performance.now() - asked;
  const now = server - way / 2;
  lag = SECOND + (Number.isNaN(way) ? 0 : 1.5 * way);
  setServerTime(Number.isNaN(now) ? Date.now() : now);
};

/** A time as chat messages have it: "2025-01-01T12:00:00Z". */
export const toXmppDate = (at: number) => new Date(at).toISOString().replace(/\.\d+/, '');
export const getXmppDate = () => toXmppDate(getServerTime());
