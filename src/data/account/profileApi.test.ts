/*
 * Takes one user through ProfileApi against a running test server. The steps build on each other:
 * settings are read before and after saving, the changed password is used to sign in, and the
 * server stops last to show what a missing answer gives.
 */
import { signInApp } from '../../../scripts/testing/appSession';
import { startServer } from '../../../scripts/testing/server';
import { requestItems } from '../sets/itemQuery';
import { ProfileApi } from './profileApi';

test('people change their profile, settings and password, and no answer is no failure', async () => {
  const server = await startServer();
  const { me } = await signInApp(server, 'frank');

  // The spy still lets the requests through; it only records them, so that the body can be read
  // afterwards.
  const ask = jest.spyOn(globalThis, 'fetch');
  await ProfileApi.updateProfile(me, { firstName: 'Frank', lastName: 'Jansen', prefUnits: 'metric' });
  // The server takes these fields under other names than it gives them.
  const sent = new URLSearchParams(String(ask.mock.lastCall![1]!.body)).get('data')!;
  expect(JSON.parse(sent)).toEqual({ first_name: 'Frank', last_name: 'Jansen', pref_units: 'metric' });
  expect((await requestItems({ [me]: 1 })).users?.[me]).toMatchObject({ firstName: 'Frank', lastName: 'Jansen', prefUnits: 'metric' });

  expect(await ProfileApi.getSettings('mobile')).toBeUndefined();
  // The ampersand would split the form field if it were sent unescaped, and the other signs need
  // more than one byte.
  await ProfileApi.setSettings('mobile', { mapPresentation: { base: 'é & ✓' } });
  expect(await ProfileApi.getSettings('mobile')).toEqual({ mapPresentation: { base: 'é & ✓' } });

  // A refusal arrives as an answer with an error text, not as a rejection.
  expect(await ProfileApi.updatePassword(me, 'wrong', 'new password')).toMatchObject({ success: false, error: expect.any(String) });
  expect(await ProfileApi.updatePassword(me, 'password', 'new password')).toMatchObject({ success: true });
  await server.signIn('frank', 'new password');

  await server.stop();
  // With no server to answer, the call gives undefined, which callers must tell apart from a
  // refusal.
  expect(await ProfileApi.updatePassword(me, 'new password', 'another one')).toBeUndefined();
  expect(await ProfileApi.updateProfile(me, { firstName: 'Frans' })).toBeUndefined();
});
