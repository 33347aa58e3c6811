import type { PageGlobals, PageMessage } from '../../src/data/drawings/pageContract';

type Host = { ReactNativeWebView?: { postMessage(text: string): void } };

/** What the app has set before the page starts. */
export const given = window as unknown as Partial<PageGlobals>;

/** Tells the app. */
export const post = (message: PageMessage) => (window as Host).ReactNativeWebView?.postMessage(JSON.stringify(message));
