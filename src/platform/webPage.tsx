import { useImperativeHandle, useRef } from 'react';
import { WebView } from 'react-native-webview';
import { startingWith, type ForeignPageProps, type WebPageProps } from './webPageTypes';

export type { ForeignPageProps, WebPageHandle, WebPageProps } from './webPageTypes';

type ViewProps = WebPageProps & Pick<React.ComponentProps<typeof WebView>, 'setSupportMultipleWindows' | 'onShouldStartLoadWithRequest'>;

/** Shows a page of its own inside the app. */
export const WebPage = ({ ref, html, address, startScript, onLoad, onMessage, background, ...rules }: ViewProps) => {
  const view = useRef<WebView>(null);
  useImperativeHandle(ref, () => ({
    // The view warns when a script ends in a value that it cannot hand over.
    run: (script) => view.current?.injectJavaScript(`${script};\ntrue;`),
  }));
  return (
    <WebView
      ref={view}
      source={{ html, baseUrl: address }}
      injectedJavaScript={`${startScript ?? ''};\ntrue;`}
      onLoad={onLoad}
      onMessage={({ nativeEvent }) => onMessage?.(nativeEvent.data)}
      domStorageEnabled
      sharedCookiesEnabled
      thirdPartyCookiesEnabled
      webviewDebuggingEnabled={false}
      style={{ flex: 1, backgroundColor: background }}
      {...rules}
    />
  );
};

/** Shows a page that is not ours. It has no origin, and what it links to opens elsewhere. */
export const ForeignPage = ({ html, title, onLink, ...page }: ForeignPageProps) => (
  <WebPage
    {...page}
    html={startingWith('', html)}
    // Links that ask for a window of their own are put to the rule, too.
    setSupportMultipleWindows={false}
    onShouldStartLoadWithRequest={({ url }) => {
      if (!/^https?:/i.test(url)) return true;
      onLink(url);
      return false;
    }}
  />
);
