/*
 * Starts a heavy impact without waiting; a failure is only reported.
 */
import { impactAsync, ImpactFeedbackStyle } from 'expo-haptics';
import { CrashReporter } from './crash';

/** One short, strong pulse. */
export const pulse = () => {
  impactAsync(ImpactFeedbackStyle.Heavy).catch(CrashReporter.report);
};
