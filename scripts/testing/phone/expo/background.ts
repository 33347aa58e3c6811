/*
 * Plays the native side of background work on the device's own state: a running service is the
 * notification under 'service', and an alarm is two flags. The app's calls change that state, and
 * the end of the process takes both back.
 */
import type { App } from '../app';
import type { StandIn } from '../expoBridge';

/** The app's own module, see `modules/background`. */
export const background = ({ device, activity, tasks, ended }: App): Record<string, StandIn> => {
  const stop = () => void device.notifications.delete('service');
  const silence = () => void Object.assign(device, { isAlarming: false, isVibrating: false });
  // The device outlives the process, so what ends with it is cleared here. Position tasks stay.
  ended.add(() => {
    stop();
    silence();
  });
  return {
    Background: {
      start: (title: string, text: string) => {
        if (!activity.isSeen())
          throw new Error('startForegroundService() not allowed due to mAllowStartForeground false: service app.quelmira.client');
        device.notifications.set('service', { title, text, channel: 'background' });
        tasks.start('QMServiceJS', stop);
      },
      stop,
      record: () => {},
      stopPositions: () => device.positionTasks.clear(),
      startAlarm: (isVibrating: boolean) => void Object.assign(device, { isAlarming: true, isVibrating }),
      stopAlarm: silence,
    },
  };
};
