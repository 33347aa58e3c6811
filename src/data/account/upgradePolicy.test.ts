/*
 * Checks how a server's policy is judged against the version and bundle id of this app. The table
 * sends one policy per row through `updatePolicy` and looks only at the resulting state. The
 * second test puts the result through the reducer, to follow the policy itself past a dismissal.
 */
import { AppConfig } from '../../core/config';
import { bundleId } from '../../platform/device';
import { NO_POLICY, UpgradePolicyActions, UpgradePolicyState as State, upgradePolicy } from './upgradePolicy';

const { version } = AppConfig.client;
const [major, minor, patch] = version.split('.').map(Number);
/**
 * The patch is counted up as a number: 4.2.9 gives 4.2.10, which semver ranks higher, though as
 * text it would sort lower.
 */
const next = [major, minor, patch + 1].join('.');
const past = '2020-01-01';
const future = '2999-01-01';

test.each([
  ['nothing', {}, State.VALID],
  ['this version', { minVersion: version, maxVersion: version }, State.VALID],
  ['a later version', { minVersion: next }, State.DEPRECATED],
  ['an earlier version', { maxVersion: '0.0.1' }, State.OVERADVANCED],
  ['a later version from some day on', { futureVersion: next, effectiveDate: future }, State.DEPRECATING],
  ['a later version without a day', { futureVersion: next }, State.DEPRECATING],
  ['a later version since some day', { futureVersion: next, effectiveDate: past }, State.DEPRECATED],
  ['this app', { supportedAppIds: ['other.app', bundleId] }, State.VALID],
  ['another app, and a later version', { supportedAppIds: ['other.app'], minVersion: next }, State.BAD_CLIENT_ID],
  ['a version in short', { minVersion: '999.0' }, State.DEPRECATED],
  ['what is no version', { minVersion: 'latest', maxVersion: '' }, State.VALID],
  ['no app at all', { supportedAppIds: [] }, State.BAD_CLIENT_ID],
])('a server that asks for %s', (_, policy, state) => {
  // What a row leaves out stays null, so the state comes from the named fields alone.
  expect(UpgradePolicyActions.updatePolicy({ ...NO_POLICY, ...policy }).payload.state).toBe(state);
});

test('the version that has become necessary is the one to show, and a dismissed warning keeps its policy', () => {
  // The running version already meets 0.0.1, so only the day that has passed can raise
  // `minVersion`.
  const policy = { ...NO_POLICY, minVersion: '0.0.1', futureVersion: next, effectiveDate: past };
  const told = upgradePolicy(undefined, UpgradePolicyActions.updatePolicy(policy));
  expect(told.policy.minVersion).toBe(next);
  expect(upgradePolicy(told, UpgradePolicyActions.dismiss())).toEqual({ ...told, state: State.SUPPRESSED });
});
