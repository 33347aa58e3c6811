/*
 * Renders the `LoggingIn` page with fake timers and a scripted connection, and judges the result
 * mostly by the route in the store. An attempt to connect is kept in module state and can outlive
 * its page, so each test has to see its own attempt to the end; one still under way would keep the
 * next from starting.
 */
import { act } from '@testing-library/react-native';
import { renderScreen } from '../../scripts/testing/render';
import { wait } from '../core/utils';
import { setServer, setServers } from '../data/account/actions';
import type { DeepLinkAddress } from '../data/links/address';
import { openDeepLink } from '../data/links/router';
import { AppServices } from '../data/services';
import { setRoute } from '../data/view/navigation';
import { useAuth } from '../session/AuthProvider';
import { SessionManager } from '../session/SessionManager';
import { FirstLogin } from '../session/actions';
import { LoginException } from '../session/loginErrors';
import { dispatch, state } from '../store/access';
import { LoggingIn } from './LoggingIn';

jest.mock('../session/AuthProvider', () => ({ useAuth: jest.fn() }));
jest.mock('../data/links/router', () => ({ openDeepLink: jest.fn(() => ({ type: 'OPENED' })) }));

const ADDRESS = { kind: 'groups' } as unknown as DeepLinkAddress;

const connect = jest.fn<Promise<boolean | undefined>, []>();
// The page dispatches what `SessionManager.connect()` returns. Here that is the mock itself, which
// the store runs as a thunk, so its calls count the attempts.
SessionManager.connect = () => connect;

/**
 * Returns a new credentials object for each call, as a renewal does, so the tests notice if the
 * page reacts to the object's identity.
 */
const signInWith = (password: string) =>
  jest.mocked(useAuth).mockReturnValue({
    authenticationState: { username: 'ann', password },
    username: 'ann',
  } as ReturnType<typeof useAuth>);

/**
 * Runs inside `act`, so that renders set off by timers or promises are done before the next
 * assertion.
 */
const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));

beforeEach(() => {
  jest.useFakeTimers();
  connect.mockReset();
  signInWith('1');
  dispatch(setServers({ a: { name: 'Harbour', address: 'harbour.test' } }));
  dispatch(setServer('a'));
  // The main screen opens only from this route, so every test has to start on it.
  dispatch(setRoute('/loggingIn'));
});
afterEach(() => jest.useRealTimers());

test('connects until it works, and only once, though the credentials are renewed meanwhile', async () => {
  // `false` and `undefined` both mean another try after 2500 ms. The attempts fall at 0, 2500 and
  // 5000 ms, so the page still stands at 4900 and gives way at 5000.
  connect.mockResolvedValueOnce(false).mockResolvedValueOnce(undefined).mockResolvedValue(true);
  const page = renderScreen(<LoggingIn />);
  await pass(2000);
  signInWith('2');
  page.rerender(<LoggingIn />);
  expect(connect).toHaveBeenCalledTimes(1);
  await pass(2900);
  expect(state().route).toBe('/loggingIn');
  await pass(100);
  expect(state().route).toBe('/command/groups');
  // Goes well past another pause to show that success has ended the loop.
  await pass(10_000);
  expect(connect).toHaveBeenCalledTimes(3);
});

test.each([
  ['a link to this server is opened', false, 'harbour.test', '/command/groups', 1],
  ['a link to another server is dropped', false, 'other.test', '/command/groups', 0],
  ['a first log-in leads to the contact profile', true, 'harbour.test', '/command/settings/?initialScreen=3&returnTo=/command/groups', 0],
])('%s', async (_name, isFirst, host, route, opened) => {
  AppServices.DeepLink.setPending({ host, address: ADDRESS });
  dispatch(FirstLogin.set(isFirst));
  connect.mockResolvedValue(true);
  jest.mocked(openDeepLink).mockClear();
  renderScreen(<LoggingIn />);
  await pass(0);
  expect(state().route).toBe(route);
  expect(openDeepLink).toHaveBeenCalledTimes(opened);
  // The pending link is used up in each case, even where it is not opened, so it cannot turn up
  // after a later log-in.
  expect(AppServices.DeepLink.consumePending()).toBeUndefined();
});

test('the log-in goes on when somebody responds to a call for help before its end, and leaves the map open', async () => {
  connect.mockResolvedValueOnce(false).mockResolvedValue(true);
  const page = renderScreen(<LoggingIn />);
  await pass(0);
  // The route has to change before the page goes: its clean-up looks at the route to decide
  // whether the attempt goes on.
  dispatch(setRoute('/command/maps'));
  page.unmount();
  await pass(10_000);
  expect(connect).toHaveBeenCalledTimes(2);
  expect(state().route).toBe('/command/maps');
});

test('a failure that will not go away leads back to the log-in, unless the user has gone on already', async () => {
  connect.mockImplementation(async () => {
    await wait(1000);
    throw new LoginException('Start service exception', '');
  });
  const page = renderScreen(<LoggingIn />);
  await pass(1000);
  expect(state().route).toBe('/login');

  // A new key forces a new mount and with it a second attempt. The route is `/login` when that
  // page goes, so the attempt is no longer wanted and its failure a second later must not touch
  // the route.
  page.rerender(<LoggingIn key="again" />);
  page.unmount();
  dispatch(setRoute('/command/groups'));
  await pass(1000);
  expect(state().route).toBe('/command/groups');
});
