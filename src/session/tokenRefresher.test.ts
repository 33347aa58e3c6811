/*
 * Checks when access tokens are renewed: once against a running test server, then with a mocked
 * request and fake timers, so that days pass at once. The cases cover the moment of renewal,
 * signing out, a wrong clock and a lost network.
 */
import { startServer } from '../../scripts/testing/server';
import { setServer, setServers } from '../data/account/actions';
import { AppStore } from '../root/store';
import { AuthApi } from './sessionApi';
import { TokenRefresher, TokenState } from './tokenRefresher';
import { UploadTokenHolder } from './uploadEndpoints';

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;

/**
 * Only the middle part carries data. `exp` counts seconds, hence the division of the milliseconds
 * by 1000.
 */
const endingIn = (ms: number) => `head.${btoa(JSON.stringify({ exp: (Date.now() + ms) / 1000 }))}.signature`;

test('the server gives a new token for one that is about to end', async () => {
  const server = await startServer();
  AppStore.dispatch(setServers({ 1: { name: 'Test', address: server.address } }));
  AppStore.dispatch(setServer('1'));
  const { logIn } = await server.signIn('alice');
  // One minute of life less a guard of one minute leaves nothing, so the constructor asks at once.
  // The listener still comes in time, because the event is sent only after the awaited reply.
  const refresher = new TokenRefresher(endingIn(MINUTE), logIn.refresh_token, MINUTE);
  const { token } = await new Promise<{ token: string }>((resolve) => refresher.addListener('renewed', resolve));
  refresher.terminate();
  expect(token.split('.')).toHaveLength(3);
  await server.stop();
});

describe('as time passes', () => {
  const ask = jest.spyOn(AuthApi, 'refreshToken');

  beforeEach(() => {
    jest.useFakeTimers();
    ask.mockReset().mockImplementation(async () => endingIn(365 * DAY));
  });
  afterEach(() => jest.useRealTimers());

  // A year is about 31.5 billion ms, more than the 2,147,483,647 that setTimeout can hold. A
  // single timer of that length would fire almost immediately, so the second row guards against an
  // early renewal.
  test.each([
    ['ten minutes', 10 * MINUTE, 9 * MINUTE],
    ['a year', 365 * DAY, 365 * DAY - MINUTE],
  ])('a token that lasts %s is renewed once, a minute before its end', async (_, lifetime, moment) => {
    const refresher = new TokenRefresher(endingIn(lifetime), 'r', MINUTE);
    await jest.advanceTimersByTimeAsync(moment - 1000);
    expect(ask).not.toHaveBeenCalled();
    await jest.advanceTimersByTimeAsync(1000);
    expect(ask).toHaveBeenCalledTimes(1);
    expect(refresher.state).toBe(TokenState.Valid);
    await jest.advanceTimersByTimeAsync(300 * DAY);
    expect(ask).toHaveBeenCalledTimes(1);
  });

  test('whoever has signed out is not renewed any more, even when the server was being asked', async () => {
    // The first has a timer for a day less a minute; the second is already asking when it is
    // terminated. Hence one request, no event and no timer left.
    const [waiting, asking] = [new TokenRefresher(endingIn(DAY), 'r', MINUTE), new TokenRefresher(endingIn(0), 'r', MINUTE)];
    const renewed = jest.fn();
    asking.addListener('renewed', renewed);
    waiting.terminate();
    asking.terminate();
    await jest.advanceTimersByTimeAsync(DAY);
    expect(ask).toHaveBeenCalledTimes(1);
    expect(renewed).not.toHaveBeenCalled();
    expect(jest.getTimerCount()).toBe(0);
  });

  test('a phone whose clock is ahead does not ask without end', async () => {
    // Each new token seems to have ended a day ago, so the next attempt comes one guard later: one
    // at the start and ten in ten minutes make 11.
    ask.mockImplementation(async () => endingIn(-DAY));
    const refresher = new TokenRefresher(endingIn(-DAY), 'r', MINUTE);
    await jest.advanceTimersByTimeAsync(10 * MINUTE);
    expect(ask.mock.calls.length).toBeLessThanOrEqual(11);
    refresher.terminate();
  });

  test('uploads get a good token again after the network was away', async () => {
    ask.mockRejectedValueOnce(new Error('Network request failed'));
    const old = endingIn(MINUTE);
    const holder = new UploadTokenHolder(old, 'r');
    await jest.advanceTimersByTimeAsync(0);
    expect(holder.getAuthToken()).toBe(old);
    await jest.advanceTimersByTimeAsync(0);
    expect(holder.getAuthToken()).not.toBe(old);
    holder.terminate();
    // `TokenRefresher` throws for a token whose end cannot be read, but the holder must still hand
    // it out unchanged.
    expect(new UploadTokenHolder('no token of this kind', 'r').getAuthToken()).toBe('no token of this kind');
  });
});
