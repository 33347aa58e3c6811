import { AppRegistry } from 'react-native';

/** React Native's own timers serve; the background service keeps them running. */
export const NativeTimerInterceptor = { install: (options: { minDelayMs: number }) => {} };

export const HeadlessTasks = {
  register: (name: string, task: (input: unknown) => Promise<void>) => AppRegistry.registerHeadlessTask(name, () => task),
};
