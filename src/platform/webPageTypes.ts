import type { Ref } from 'react';

export interface WebPageHandle {
  /** Runs script in the page that is loaded. */
  run(script: string): void;
}

export interface WebPageProps {
  ref?: Ref<WebPageHandle>;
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
}
