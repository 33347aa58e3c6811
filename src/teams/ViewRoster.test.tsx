/*
 * Drives `ViewRoster` through two failed fetches and then lets a member become known. The requests
 * are promises that the test rejects by hand, so it can look at the screen before and after each
 * answer.
 */
import { act, fireEvent, screen } from '@testing-library/react-native';
import { renderScreen } from '../../scripts/testing/render';
import { requestItems } from '../data/sets/itemQuery';
import { setMe } from '../data/sets/workspace';
import { RequestError } from '../net/request';
import { AppStore } from '../root/store';
import { loginComplete } from '../session/actions';
import { ViewRoster } from './ViewRoster';

// Only `requestItems` is replaced; the other exports of the module stay real.
jest.mock('../data/sets/itemQuery', () => ({ ...jest.requireActual('../data/sets/itemQuery'), requestItems: jest.fn() }));

test('a roster that cannot be had shows whom the phone knows, and says so when that is nobody', async () => {
  const { dispatch } = AppStore;
  // Makes each name known both as a user and as a member of the set, since the list needs both.
  const know = (...names: string[]) => {
    const jids = names.map((name) => `${name}@h`);
    dispatch({ type: 'UPDATE_USERS', users: Object.fromEntries(jids.map((jid) => [jid, { jid, alias: jid, type: 'user' as const }])) });
    dispatch({ type: 'UPDATE_AFFILIATIONS', sets: { 'g1@group.h': jids.map((jid) => ({ jid, affiliation: 'member' })) } });
  };
  dispatch(setMe('me@h'));
  dispatch({ type: 'SET_ROUTE', route: '/command/roster/g1@group.h' });
  know('me');
  dispatch(loginComplete());
  const ask = jest.mocked(requestItems);
  // Every request puts its own `reject` here, so `fail` ends the latest one.
  let fail = (_: Error) => {};
  ask.mockImplementation(() => new Promise((_, reject) => (fail = reject)));
  renderScreen(<ViewRoster />);
  const retry = () => screen.queryByRole('button', { name: 'Retry' });
  expect(retry()).toBeNull();
  await act(async () => fail(new RequestError('', { status: 503 })));
  fireEvent.press(retry()!);
  // The button goes at once, before the second request has been sent.
  expect([retry(), ask.mock.calls.length]).toEqual([null, 1]);
  // An empty `act` lets waiting promises run, and with them the second request.
  await act(async () => undefined);
  expect(ask).toHaveBeenCalledTimes(2);
  await act(async () => fail(new RequestError('', { status: 503 })));
  expect(retry()).toBeTruthy();
  ask.mockResolvedValue({ success: true });
  // My own entry did not count as knowing anybody; Bob's does, so the list takes the place of the
  // button.
  await act(async () => know('bob'));
  expect(screen.getByText('bob@h')).toBeTruthy();
  expect(retry()).toBeNull();
});
