/*
 * Gives out the device's position on request and keeps tasks that receive each move. The names of
 * the tasks lie in device.positionTasks and are not cleared when the app ends, whereas the
 * listener for moves belongs to this app and is removed then. Starting a task checks the
 * permissions first.
 */
import type { App } from '../app';
import type { StandIn } from '../expoBridge';

const FINE = 'android.permission.ACCESS_FINE_LOCATION';
const COARSE = 'android.permission.ACCESS_COARSE_LOCATION';
const BACKGROUND = 'android.permission.ACCESS_BACKGROUND_LOCATION';

/** Positions of the device, once or as a task that goes on without the app's screen, and without the app. */
export const location = ({ device, activity, emitExpo, ended }: App): Record<string, StandIn> => {
  // One granted name is enough, so FINE with COARSE means either of them. A permission without an
  // entry counts as refused.
  const needPermission = (...names: string[]) => {
    if (!names.some((name) => device.grants.get(name) === 'granted')) throw new Error('Not authorized to use location services');
  };
  const fix = () => ({ coords: { ...device.position, altitude: 12, altitudeAccuracy: 3, heading: 0, speed: 0 }, timestamp: Date.now() });
  // Counted across all tasks and raised before use, so the first event has the id '1'.
  let lastEvent = 0;
  const listening = device.moves.add(() => {
    for (const taskName of device.positionTasks)
      emitExpo('ExpoTaskManager', 'TaskManager.executeTask', {
        data: { locations: [fix()] },
        error: null,
        executionInfo: { taskName, eventId: String(++lastEvent) },
      });
  });
  ended.add(() => listening.remove());

  return {
    ExpoLocation: {
      getCurrentPositionAsync: () => {
        needPermission(FINE, COARSE);
        return fix();
      },
      getLastKnownPositionAsync: () => {
        needPermission(FINE, COARSE);
        return fix();
      },
      startLocationUpdatesAsync: (name: string, { foregroundService }: { foregroundService?: object }) => {
        needPermission(FINE, COARSE);
        // Without a foreground service the task needs the background permission; with one, the app
        // must be in sight instead. The name is added after these checks, so a refused start
        // leaves no task behind.
        if (!foregroundService) needPermission(BACKGROUND);
        if (foregroundService && !activity.isSeen())
          throw new Error(
            "Couldn't start the foreground service. Foreground service cannot be started when the application is in the background",
          );
        device.positionTasks.add(name);
      },
      stopLocationUpdatesAsync: (name: string) => {
        // Stopping a task that is not there throws, while unregisterTaskAsync accepts it silently.
        if (!device.positionTasks.delete(name)) throw new Error(`Task '${name}' not found for app ID 'app.quelmira.client'.`);
      },
    },
    ExpoTaskManager: {
      EVENT_NAME: 'TaskManager.executeTask',
      notifyTaskFinishedAsync: () => {},
      unregisterTaskAsync: (name: string) => void device.positionTasks.delete(name),
    },
  };
};
