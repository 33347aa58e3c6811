/*
 * Tests both kinds of page with the native view replaced by a plain element, whose props the tests
 * call as the view would. The first follows an ended page through the error boundary, the second
 * puts links through the library's own decision code.
 */
import { act, render, screen } from '@testing-library/react-native';
import { Linking, Text } from 'react-native';
import { createOnShouldStartLoadWithRequest, defaultOriginWhitelist } from 'react-native-webview/lib/WebViewShared';
import { Boundary } from '../ui/Boundary';

// React logs errors even when a boundary catches them.
jest.spyOn(console, 'error').mockImplementation(() => {});
jest.doMock('react-native-webview', () => ({ WebView: 'WebView' }));
const { ForeignPage, WebPage } = jest.requireActual<typeof import('./webPage')>('./webPage');

test('a page that the system has ended comes back by itself; one that has crashed waits to be asked for', () => {
  const opened = jest.fn();
  const Owner = () => {
    opened();
    return <WebPage title="" html="" />;
  };
  render(
    <Boundary instead={() => <Text>again?</Text>}>
      <Owner />
    </Boundary>,
  );
  // WebPage has no onEnd here, so the event becomes an error thrown at its next render.
  const end = (didCrash: boolean) =>
    act(() => screen.UNSAFE_getByType('WebView' as never).props.onRenderProcessGone({ nativeEvent: { didCrash } }));
  const before = opened.mock.calls.length;
  end(false);
  expect(opened.mock.calls.length).toBeGreaterThan(before);
  expect(screen.queryByText('again?')).toBeNull();
  end(true);
  expect(screen.getByText('again?')).toBeTruthy();
});

test("what a form's script opens comes to the app's own rules, and never to the system by another way", () => {
  const [onLink, load, openURL] = [jest.fn(), jest.fn(), jest.spyOn(Linking, 'openURL')];
  const canOpenURL = jest.spyOn(Linking, 'canOpenURL');
  render(<ForeignPage title="" html="" onLink={onLink} onEnd={() => {}} />);
  // Without a list of its own the page would get the library's default, so the test falls back to
  // the same.
  const { originWhitelist = defaultOriginWhitelist, onShouldStartLoadWithRequest } = screen.UNSAFE_getByType('WebView' as never).props;
  const ask = createOnShouldStartLoadWithRequest(load, originWhitelist, onShouldStartLoadWithRequest);
  const links = ['quelm://app/?h=evil.test', 'tel:112', 'https://a.test/'];
  for (const url of links) ask({ nativeEvent: { url, lockIdentifier: 1 } } as never);
  expect(onLink.mock.calls).toEqual(links.map((url) => [url]));
  // The false tells the view not to load the link; 1 is the lockIdentifier handed back.
  expect(load.mock.calls).toEqual(links.map((url) => [false, url, 1]));
  expect([canOpenURL, openURL].map(({ mock }) => mock.calls)).toEqual([[], []]);
});
