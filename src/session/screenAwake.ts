/*
 * Keeps the screen on by the account's two options and stores them once they have taken effect.
 * Setting, starting and ending run through one function, which replaces the charger listener and
 * then decides on the screen. A counter shared by these decisions lets the latest one win.
 */
import { setScreenAwake, type AwakeOptions } from '../data/account/screenAwake';
import { getBattery, onCharger } from '../platform/battery';
import { CrashReporter } from '../platform/crash';
import { keepScreenOn } from '../platform/screenLock';
import type { Subscription } from '../platform/subscription';
import { dispatch, state } from '../store/access';

let charger: Subscription | undefined;
let turn = 0;

const apply = async ({ always, onCharge }: AwakeOptions) => {
  charger?.remove();
  charger = undefined;
  const follow = async () => {
    // Reading the battery takes time. If a newer call counts from 4 to 5 meanwhile, the older one
    // still holds 4 and leaves the screen alone.
    const mine = ++turn;
    const isOn = always || (onCharge && (await getBattery()).isCharging);
    if (mine === turn) await keepScreenOn(isOn);
  };
  if (onCharge && !always) charger = onCharger(() => void follow().catch(CrashReporter.report));
  await follow();
};

/** Keeps the screen on as the account wants it. */
export const ScreenAwakeManager = {
  get: async (): Promise<AwakeOptions> => state().screenAwake,
  set: async (options: AwakeOptions) => {
    await apply(options);
    dispatch(setScreenAwake(options));
  },
  init: () => apply(state().screenAwake).catch(CrashReporter.report),
  /** For the log-out. What the account has chosen holds again at its next log-in. */
  end: () => apply({ always: false, onCharge: false }).catch(CrashReporter.report),
};
