interface Battery {
  charging: boolean;
  level: number;
}

/** Browsers that don't tell are treated as they treat a computer without a battery: full, and plugged in. */
export const getBattery = async (): Promise<{ isCharging: boolean; percent: number }> => {
  const source = globalThis.navigator as { getBattery?: () => Promise<Battery> } | undefined;
  const { charging, level } = (await source?.getBattery?.().catch(() => undefined)) ?? { charging: true, level: 1 };
  return { isCharging: charging, percent: Math.round(level * 100) };
};
