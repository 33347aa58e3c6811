/*
 * Checks that a new connection makes the hook subscribe again and that the presence in the second
 * answer reaches the store. The subscription request is mocked, so the answers are fixed here.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { SubscriptionApi, Subscriptions } from '../../data/positions/subscriptions';
import { Events } from '../../platform/events';
import { AppStore } from '../../root/store';
import { usePresence } from './usePresence';

afterEach(() => Subscriptions.terminate());

test('who has come while a lost session was being brought back is there', async () => {
  const device = 'bob@localhost/hh.bob';
  const post = jest.spyOn(SubscriptionApi, 'subscribe').mockResolvedValue({ status: 200, body: { current: {} } });
  await renderHook(() => usePresence('roster', 'g1@group.localhost'));
  post.mockResolvedValue({ status: 200, body: { current: { presence: { [device]: { presence: 'online' } } } } });
  // The mock has to give the new answer before this event sets off the second request.
  await act(async () => Events.emit('connected', true));
  await waitFor(() => expect(AppStore.getState().resources[device]?.presence).toBe('online'));
});
