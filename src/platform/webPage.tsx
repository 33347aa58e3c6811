import { useImperativeHandle, useRef } from 'react';
import { WebView } from 'react-native-webview';
import type { WebPageProps } from './webPageTypes';

export type { WebPageHandle, WebPageProps } from './webPageTypes';

/** Shows a page of its own inside the app. */
export const WebPage = ({ ref, html, address, startScript, onLoad, onMessage, background }: WebPageProps) => {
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
    />
  );
};
