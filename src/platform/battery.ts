import { BatteryState, getPowerStateAsync } from 'expo-battery';

export const getBattery = async (): Promise<{ isCharging: boolean; percent: number }> => {
  const { batteryLevel, batteryState } = await getPowerStateAsync();
  const isCharging = batteryState === BatteryState.CHARGING || batteryState === BatteryState.FULL;
  return { isCharging, percent: Math.round(batteryLevel * 100) };
};
