import { useEffect, useMemo, useState } from 'react';

const TICK_MS = 200;

const twoDigits = (value: number) => String(Math.floor(value)).padStart(2, '0');

/** 01:02:05 */
export const formatDuration = (seconds: number) => [seconds / 3600, (seconds % 3600) / 60, seconds % 60].map(twoDigits).join(':');

/** The clock itself; it stands still until it is started. */
const createStopwatch = () => {
  let startedAt: number | undefined;
  let earlier = 0;
  const elapsed = () => earlier + (startedAt === undefined ? 0 : Date.now() - startedAt);
  const set = (running: boolean, before: number) => {
    earlier = before;
    startedAt = running ? Date.now() : undefined;
  };
  return { elapsed, set, isRunning: () => startedAt !== undefined };
};

/** A stopwatch. Pausing what does not run, or resuming what does, changes nothing. */
export const useTimer = () => {
  const [stopwatch] = useState(createStopwatch);
  const [milliseconds, setMilliseconds] = useState(0);
  const [running, setRunning] = useState(false);

  useEffect(() => {
    if (!running) return;
    const tick = setInterval(() => setMilliseconds(stopwatch.elapsed()), TICK_MS);
    return () => clearInterval(tick);
  }, [running, stopwatch]);

  const operations = useMemo(() => {
    const set = (next: boolean, before: number) => {
      stopwatch.set(next, before);
      setRunning(next);
    };
    return {
      start: () => set(true, 0),
      pause: () => void (stopwatch.isRunning() && set(false, stopwatch.elapsed())),
      resume: () => void (stopwatch.isRunning() || set(true, stopwatch.elapsed())),
      stop: () => {
        set(false, 0);
        setMilliseconds(0);
      },
    };
  }, [stopwatch]);

  const seconds = Math.floor(milliseconds / 1000);
  return { milliseconds, seconds, formatted: formatDuration(seconds), ...operations };
};
