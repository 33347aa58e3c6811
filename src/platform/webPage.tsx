import { useImperativeHandle, useRef, useState } from 'react';
import { WebView } from 'react-native-webview';
import { startingWith, type ForeignPageProps, type WebPageProps } from './webPageTypes';

export type { ForeignPageProps, WebPageHandle, WebPageProps } from './webPageTypes';

type ViewProps = WebPageProps &
  Partial<Pick<ForeignPageProps, 'onEnd'>> &
  Pick<React.ComponentProps<typeof WebView>, 'originWhitelist' | 'setSupportMultipleWindows' | 'onShouldStartLoadWithRequest'>;

/** Shows a page of its own inside the app. */
export const WebPage = (props: ViewProps) => {
  const { ref, title, html, address, startScript, onLoad, onMessage, onEnd, background, mixesContent, ...rules } = props;
  const view = useRef<WebView>(null);
  const [end, setEnd] = useState<Error>();
  // An owner that does not see to it has to begin anew with it: nothing of what the page was told is left.
  if (end) throw end;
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
      // The system ends pages that are out of sight when it is short of memory. One that has failed by itself would do so again.
      onRenderProcessGone={({ nativeEvent: { didCrash } }) =>
        onEnd ? onEnd(didCrash) : setEnd(Object.assign(new Error('The page has ended'), { isPassing: !didCrash }))
      }
      domStorageEnabled
      sharedCookiesEnabled
      thirdPartyCookiesEnabled
      webviewDebuggingEnabled={false}
      mixedContentMode={mixesContent ? 'always' : 'never'}
      style={{ flex: 1, backgroundColor: background }}
      {...rules}
    />
  );
};

const EVERYTHING = ['*'];

/** Shows a page that is not ours. It has no origin, and what it links to opens elsewhere. */
export const ForeignPage = ({ html, onLink, ...page }: ForeignPageProps) => (
  <WebPage
    {...page}
    html={startingWith('', html)}
    // Links that ask for a window of their own are put to the rule, too.
    setSupportMultipleWindows={false}
    // What is not listed here the view hands to the system by itself, which would bring our own links back as if somebody had opened them.
    originWhitelist={EVERYTHING}
    onShouldStartLoadWithRequest={({ url }) => {
      if (/^about:/i.test(url)) return true;
      onLink(url);
      return false;
    }}
  />
);
