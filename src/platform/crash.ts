import { build } from './build';

interface CrashEvent {
  error: unknown;
  releaseStage: string;
  breadcrumbs: { name: string; metadata: unknown; at: string }[];
  /** False when the filter dropped it, or when reporting has not been started. */
  sent: boolean;
}

const kept = 50;
let accept: (event: CrashEvent) => boolean = () => false;
let breadcrumbs: CrashEvent['breadcrumbs'] = [];
let events: CrashEvent[] = [];

/** Errors that were caught but should not stay unknown. They go to the device's log; the last ones stay at hand. */
export const CrashReporter = {
  start(options: { onError?: (event: CrashEvent) => boolean } = {}) {
    accept = options.onError ?? (() => true);
  },
  breadcrumb(name: string, metadata?: unknown) {
    breadcrumbs = [...breadcrumbs, { name, metadata, at: new Date().toISOString() }].slice(-kept);
  },
  report(error: unknown) {
    const event: CrashEvent = { error, releaseStage: build.releaseStage, breadcrumbs, sent: false };
    event.sent = accept(event);
    events = [...events, event].slice(-kept);
    if (event.sent) console.error(error);
    // Tests bring about many, and know them.
    else if (process.env.NODE_ENV !== 'test') console.warn(error);
  },
  recent: (): readonly CrashEvent[] => events,
  /** From here on the app outlives what nobody catches, as a page does. React Native would end it, and with it every alarm. */
  catchRest() {
    const { ErrorUtils } = globalThis as { ErrorUtils?: { setGlobalHandler: (handle: (error: unknown) => void) => void } };
    if (process.env.NODE_ENV !== 'development') ErrorUtils?.setGlobalHandler(CrashReporter.report);
  },
};
