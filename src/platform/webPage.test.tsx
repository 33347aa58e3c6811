import { act, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { Boundary } from '../ui/Boundary';

jest.spyOn(console, 'error').mockImplementation(() => {});
jest.doMock('react-native-webview', () => ({ WebView: 'WebView' }));
const { WebPage } = jest.requireActual<typeof import('./webPage')>('./webPage');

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
  const end = (didCrash: boolean) =>
    act(() => screen.UNSAFE_getByType('WebView' as never).props.onRenderProcessGone({ nativeEvent: { didCrash } }));
  const before = opened.mock.calls.length;
  end(false);
  expect(opened.mock.calls.length).toBeGreaterThan(before);
  expect(screen.queryByText('again?')).toBeNull();
  end(true);
  expect(screen.getByText('again?')).toBeTruthy();
});
