import { LocalDatabase } from '../net/database';
import { getBattery, onCharger } from '../platform/battery';
import { CrashReporter } from '../platform/crash';
import { keepScreenOn } from '../platform/screenLock';
import type { Subscription } from '../platform/subscription';

export type AwakeOptions = { always: boolean; onCharge: boolean };

let charger: Subscription | undefined;
let turn = 0;

const apply = async ({ always, onCharge }: AwakeOptions) => {
  charger?.remove();
  charger = undefined;
  const follow = async () => {
    const mine = ++turn;
    const isOn = always || (onCharge && (await getBattery()).isCharging);
    if (mine === turn) await keepScreenOn(isOn);
  };
  if (onCharge && !always) charger = onCharger(() => void follow().catch(CrashReporter.report));
  await follow();
};

/** Keeps the screen on as the account wants it. */
export const ScreenAwakeManager = {
  get: async (): Promise<AwakeOptions> => ({ always: false, onCharge: false, ...(await LocalDatabase.getScreenAwake()) }),
  set: async (options: AwakeOptions) => {
    await LocalDatabase.setScreenAwake(options);
    await apply(options);
  },
  init: () => ScreenAwakeManager.get().then(apply).catch(CrashReporter.report),
};
