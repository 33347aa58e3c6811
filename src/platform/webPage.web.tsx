import { useEffect, useEffectEvent, useImperativeHandle, useMemo, useRef } from 'react';
import { startingWith, type ForeignPageProps, type WebPageProps } from './webPageTypes';

export type { ForeignPageProps, WebPageHandle, WebPageProps } from './webPageTypes';

type PageWindow = Window & typeof globalThis & { ReactNativeWebView: { postMessage(text: string): void } };

const Frame = ({ ref, title, html, startScript, onLoad, onMessage, background }: WebPageProps) => {
  const frame = useRef<HTMLIFrameElement>(null);
  const pageOf = () => frame.current?.contentWindow as PageWindow | null | undefined;

  const receive = useEffectEvent((text: string) => onMessage?.(text));
  const start = useEffectEvent((page: PageWindow) => {
    if (startScript) page.eval(startScript);
    onLoad?.();
  });

  useEffect(() => {
    const page = pageOf()!;
    // Written into an empty page, the text finds the way back to the app there before its first script runs.
    page.document.open();
    page.ReactNativeWebView = { postMessage: (text) => receive(String(text)) };
    page.addEventListener('load', () => start(page));
    page.document.write(html);
    page.document.close();
  }, [html]);

  useImperativeHandle(ref, () => ({ run: (script) => void pageOf()?.eval(script) }));
  return <iframe ref={frame} title={title} style={{ flex: 1, border: 0, background }} />;
};

/** Shows a page of its own inside the app. */
export const WebPage = (props: WebPageProps) => <Frame key={props.html} {...props} />;

type Told = { text: string } | { link: string } | { isLoaded: true };

/** The page's end of the line to the app. What it links to would replace it, so the app is told instead. */
const LINE = `
  const { port1: app, port2 } = new MessageChannel();
  app.onmessage = ({ data }) => (0, eval)(data);
  window.ReactNativeWebView = { postMessage: (text) => app.postMessage({ text: String(text) }) };
  parent.postMessage('line', '*', [port2]);
  addEventListener('load', () => app.postMessage({ isLoaded: true }));
  addEventListener('click', (event) => {
    const address = event.target.closest?.('a[href]')?.getAttribute('href') ?? '';
    const isAnchor = address.startsWith('#');
    if (event.defaultPrevented) return;
    if (!isAnchor && (!/^[a-z][a-z\\d+.-]*:/i.test(address) || /^javascript:/i.test(address))) return;
    event.preventDefault();
    if (isAnchor) document.getElementById(address.slice(1))?.scrollIntoView();
    else app.postMessage({ link: address });
  });
`;

const ForeignFrame = ({ ref, html, title, startScript, onLoad, onMessage, onLink, background }: ForeignPageProps) => {
  const frame = useRef<HTMLIFrameElement>(null);
  const line = useRef<MessagePort>(undefined);
  const run = (script: string) => line.current?.postMessage(script);

  const hear = useEffectEvent((told: Told) => {
    if ('text' in told) return onMessage?.(told.text);
    if ('link' in told) return onLink(told.link);
    if (startScript) run(startScript);
    return onLoad?.();
  });

  useEffect(() => {
    const connect = ({ source, ports }: MessageEvent) => {
      // Only the page that was asked for gets a line, and no other that may come after it in its frame.
      if (source !== frame.current?.contentWindow || line.current || !ports[0]) return;
      line.current = ports[0];
      ports[0].onmessage = ({ data }) => hear(data);
    };
    window.addEventListener('message', connect);
    return () => {
      window.removeEventListener('message', connect);
      line.current?.close();
    };
  }, []);

  useImperativeHandle(ref, () => ({ run }));
  const page = useMemo(() => startingWith(LINE, html), [html]);
  return <iframe ref={frame} title={title} srcDoc={page} sandbox="allow-scripts allow-forms" style={{ flex: 1, border: 0, background }} />;
};

/** Shows a page that is not ours: without an origin it reaches nothing of the app, and it cannot lead the app away. */
export const ForeignPage = (props: ForeignPageProps) => <ForeignFrame key={props.html} {...props} />;
