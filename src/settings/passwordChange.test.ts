/*
 * Signs in against a test server and has it lose answers to password changes, to check that the
 * new password is adopted once it is known to hold, and not before.
 */
import { signInApp } from '../../scripts/testing/appSession';
import { startServer, type TestServer } from '../../scripts/testing/server';
import { createPasswordChange } from './passwordChange';

let server: TestServer;
beforeAll(async () => void (server = await startServer()));
afterAll(() => server?.stop());

test('a new password whose answer is lost counts on this device, too', async () => {
  const { connect } = await signInApp(server, 'alice');
  await connect();
  const adopt = jest.fn(async () => {});
  const change = createPasswordChange(adopt);
  const wish = { jid: 'alice@localhost', current: 'password', next: 'hydrant 12' };
  const loseAnswers = (times: number) => server.control('spoil', { path: '/api/user/setpassword', isLost: true, times });

  expect(await change({ ...wish, current: 'wrong' })).toMatchObject({ success: false, error: 'The current password is not right' });
  // Nor is there an answer to the question which one holds.
  await loseAnswers(2);
  // One call sends two requests here, the change and the check with the new password; with both
  // answers lost the outcome stays open.
  expect(await change(wish)).toBeUndefined();
  expect(adopt).not.toHaveBeenCalled();
  // The old password no longer holds, so the change is refused, but the check from the new one to
  // itself succeeds.
  expect(await change(wish)).toMatchObject({ success: true });
  expect(adopt.mock.calls).toEqual([['hydrant 12']]);
});
