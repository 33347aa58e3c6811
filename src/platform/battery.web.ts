import { subscription, type Subscription } from './subscription';

interface Battery extends EventTarget {
  charging: boolean;
  level: number;
}

const find = async () => {
  const source = globalThis.navigator as { getBattery?: () => Promise<Battery> } | undefined;
  return source?.getBattery?.().catch(() => undefined);
};

/** Browsers that don't tell are treated as they treat a computer without a battery: full, and plugged in. */
export const getBattery = async (): Promise<{ isCharging: boolean; percent: number }> => {
  const { charging, level } = (await find()) ?? { charging: true, level: 1 };
  return { isCharging: charging, percent: Math.round(level * 100) };
};

/** The charger has been plugged in or out. */
export const onCharger = (listener: () => void): Subscription => {
  const source = find();
  void source.then((battery) => battery?.addEventListener('chargingchange', listener));
  return subscription(() => void source.then((battery) => battery?.removeEventListener('chargingchange', listener)));
};
