/*
 * Runs two thunks in a real store with the `deferred` middleware, and lets the server answer only
 * after the log-in has stayed or changed. In the first case all three texts arrive, in the second
 * none, yet both thunks come to their end.
 */
import { applyMiddleware, legacy_createStore as createStore } from 'redux';
import { nextLogin } from '../core/loginNumber';
import { createCompletion } from '../core/task';
import type { Dispatch, Thunk } from './access';
import { deferred } from './deferred';

const say = (text: string) => ({ type: 'SAY', text }) as never;

test.each([
  ['counts while its log-in lasts', () => {}, ['answer of 7', 'failed', 'pressed']],
  ['changes nothing after a log-out and a new log-in', () => [nextLogin(), nextLogin()], []],
])('a late answer %s; whoever waited goes on, and nothing fails', async (_, happen, expected) => {
  // Redux sends an action without text when the store is made; it leaves the list empty.
  const reducer = (said: string[] = [], action: object) => ('text' in action ? [...said, action.text as string] : said);
  const store = createStore(reducer, applyMiddleware(deferred));
  const dispatch = store.dispatch as Dispatch;
  const server = createCompletion<{ id: number }>();
  let press = () => {};

  const ask: Thunk<Promise<{ id: number }>> = async (_dispatch, getState) => {
    const answer = await server.promise;
    // Reading the state after the wait must not throw, even when the log-in is over.
    getState();
    return answer;
  };
  const tell: Thunk<Promise<void>> = async (own) => {
    // One thunk waits for another: the inner answer has to come through, or `tell` would hang.
    const { id } = await own(ask);
    own(say(`answer of ${id}`));
  };
  const fail: Thunk<Promise<void>> = async (own) => {
    // Kept for later, to dispatch after the thunk itself has ended.
    press = () => own(say('pressed'));
    await server.promise;
    await Promise.reject(new Error('No connection')).catch(() => own(say('failed')));
  };

  const waiting = Promise.all([dispatch(tell), dispatch(fail)]);
  happen();
  server.complete({ id: 7 });
  await waiting;
  press();
  // Sorted, because the order in which the two thunks go on is not what is tested.
  expect(store.getState().sort()).toEqual(expected);
});
