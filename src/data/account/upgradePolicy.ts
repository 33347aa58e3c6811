/*
 * Decides whether this app may go on talking to the server, and keeps the verdict beside the
 * policy it came from. `updatePolicy` has `judge` compare the policy with the running version and
 * the bundle id, and the reducer stores the finished result. The clock is read only at that
 * moment, so a day that passes later changes nothing until a policy is judged again. `dismiss`
 * replaces the state alone, and the next `updatePolicy` overrides it.
 */
import coerce from 'semver/functions/coerce';
import gt from 'semver/functions/gt';
import lt from 'semver/functions/lt';
import valid from 'semver/functions/valid';
import { AppConfig } from '../../core/config';
import { readDate } from '../../core/dates';
import { bundleId } from '../../platform/device';
import { slice } from '../../store/slice';

export const UpgradePolicyState = {
  VALID: 0,
  BAD_CLIENT_ID: 1,
  DEPRECATED: 2,
  DEPRECATING: 3,
  OVERADVANCED: 4,
  SUPPRESSED: 5,
  UNKNOWN: 6,
} as const;
type PolicyState = (typeof UpgradePolicyState)[keyof typeof UpgradePolicyState];

/** What the server asks of this app; each may be missing. */
type Policy = {
  downloadURL: string | null;
  minVersion: string | null;
  maxVersion: string | null;
  futureVersion: string | null;
  /** From when on `futureVersion` is needed. */
  effectiveDate: string | null;
  supportedAppIds: string[] | null;
};
type UpgradePolicy = { state: PolicyState; policy: Policy };

type PolicyAction = { type: 'UPGRADE_POLICY/SET_POLICY'; payload: UpgradePolicy } | { type: 'UPGRADE_POLICY/SUPPRESS' };

export const NO_POLICY: Policy = {
  downloadURL: null,
  minVersion: null,
  maxVersion: null,
  futureVersion: null,
  effectiveDate: null,
  supportedAppIds: null,
};
const START: UpgradePolicy = { state: UpgradePolicyState.UNKNOWN, policy: NO_POLICY };

export const upgradePolicy = slice<UpgradePolicy, PolicyAction>(START, {
  'UPGRADE_POLICY/SET_POLICY': (_, { payload }) => payload,
  'UPGRADE_POLICY/SUPPRESS': (current) => ({ ...current, state: UpgradePolicyState.SUPPRESSED }),
  CLEAR_STATE: () => START,
});

/** Servers also write "1.0". What is no version asks for nothing. */
const versionOf = (text: string | null) => valid(text) ?? (/^\s*v?\d+(\.\d+)*\s*$/.test(text ?? '') ? valid(coerce(text)) : null);

const judge = (given: Policy, version: string, appId: string): UpgradePolicy => {
  const { effectiveDate, supportedAppIds } = given;
  // "1.0" becomes "1.0.0", and "latest" becomes null. The comparisons below rely on this, because
  // semver's `lt` and `gt` throw on text that is no version.
  const [minVersion, maxVersion, futureVersion] = [given.minVersion, given.maxVersion, given.futureVersion].map(versionOf);
  const policy = { ...given, minVersion, maxVersion, futureVersion };
  const beforeFuture = !!futureVersion && lt(version, futureVersion);
  // Without a day the later version is only announced, never required.
  const futureEffective = beforeFuture && !!effectiveDate && Date.now() > readDate(effectiveDate).getTime();
  const state = () => {
    // The first match wins, so a wrong app is told so even if it is outdated as well. Null admits
    // every app, but an empty list is truthy and admits none.
    if (supportedAppIds && !supportedAppIds.includes(appId)) return UpgradePolicyState.BAD_CLIENT_ID;
    if (futureEffective || (minVersion && lt(version, minVersion))) return UpgradePolicyState.DEPRECATED;
    if (maxVersion && gt(version, maxVersion)) return UpgradePolicyState.OVERADVANCED;
    return beforeFuture ? UpgradePolicyState.DEPRECATING : UpgradePolicyState.VALID;
  };
  // With 4.2.0 running, a minimum of 4.0.0 and 4.3.0 due since yesterday, the state is DEPRECATED
  // and `minVersion` reads 4.3.0, the version to ask the user for.
  return { state: state(), policy: futureEffective ? { ...policy, minVersion: futureVersion } : policy };
};

const action = <A extends PolicyAction>(record: A) => record;

export const UpgradePolicyActions = {
  updatePolicy: (policy: Policy) =>
    action({ type: 'UPGRADE_POLICY/SET_POLICY', payload: judge(policy, AppConfig.client.version, bundleId) }),
  dismiss: () => action({ type: 'UPGRADE_POLICY/SUPPRESS' }),
};
