/*
 * Reads the phone's battery through expo-battery and passes on changes of its charging state.
 */
import { addBatteryStateListener, BatteryState, getPowerStateAsync } from 'expo-battery';
import { subscription, type Subscription } from './subscription';

export const getBattery = async (): Promise<{ isCharging: boolean; percent: number }> => {
  const { batteryLevel, batteryState } = await getPowerStateAsync();
  // A full battery counts as charging too, because it is reported as a state of its own.
  const isCharging = batteryState === BatteryState.CHARGING || batteryState === BatteryState.FULL;
  // The level is a fraction: 0.456 becomes 46.
  return { isCharging, percent: Math.round(batteryLevel * 100) };
};

/** The charger has been plugged in or out. */
export const onCharger = (listener: () => void): Subscription => {
  const handle = addBatteryStateListener(listener);
  return subscription(() => handle.remove());
};
