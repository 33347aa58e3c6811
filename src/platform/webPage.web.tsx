import { useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react';
import type { WebPageProps } from './webPageTypes';

export type { WebPageHandle, WebPageProps } from './webPageTypes';

type PageWindow = Window & typeof globalThis & { ReactNativeWebView: { postMessage(text: string): void } };

const Frame = ({ ref, html, startScript, onLoad, onMessage, background }: WebPageProps) => {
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
  return <iframe ref={frame} title="" style={{ flex: 1, border: 0, background }} />;
};

/** Shows a page of its own inside the app. */
export const WebPage = (props: WebPageProps) => <Frame key={props.html} {...props} />;
