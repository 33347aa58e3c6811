import type { Ref } from 'react';

export interface WebPageHandle {
  /** Runs script in the page that is loaded. */
  run(script: string): void;
}

export interface WebPageProps {
  ref?: Ref<WebPageHandle>;
  /** What screen readers call it. */
  title: string;
  /** The whole page. Another text is loaded afresh. */
  html: string;
  /** The server that the page belongs to: its requests there carry the session. In a browser it belongs to the app's own address. */
  address?: string;
  /** Runs once the page has loaded. */
  startScript?: string;
  onLoad?: () => void;
  /** Texts that the page sends with `ReactNativeWebView.postMessage(text)`. */
  onMessage?: (text: string) => void;
  background?: string;
  /** It may load what its server names at addresses without encryption, such as the layers of a map. Browsers never allow that. */
  mixesContent?: boolean;
}

export interface ForeignPageProps extends Omit<WebPageProps, 'address'> {
  /** The address of a link that was pressed: nothing is loaded in place of the page. */
  onLink: (address: string) => void;
  /** Nothing is left of the page: the system ends those out of sight when it is short of memory, and some fail by themselves. */
  onEnd: (hasCrashed: boolean) => void;
}

/** A page without an origin has no storage of its own, but its scripts may count on one. It lasts as long as the page. */
const STORAGE = `
for (const name of ['localStorage', 'sessionStorage']) {
  const kept = new Map();
  const value = {
    getItem: (key) => kept.get(String(key)) ?? null,
    setItem: (key, text) => void kept.set(String(key), String(text)),
    removeItem: (key) => void kept.delete(String(key)),
    clear: () => kept.clear(),
    key: (index) => [...kept.keys()][index] ?? null,
    get length() { return kept.size; },
  };
  Object.defineProperty(window, name, { value });
}`;

/** Puts a script before all others of a page. */
export const startingWith = (script: string, html: string) =>
  html.replace(/<head\b[^>]*>/i, (head) => `${head}<script>{${STORAGE}\n${script}}</script>`);
