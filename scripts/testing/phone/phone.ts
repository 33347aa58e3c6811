import { Permissions } from '../../../src/platform/permissionTypes';
import type { TestServer } from '../server';
import { createDevice, type Device } from './device';
import { createPerson } from './person';
import { runApp, type RunningApp } from './run';
import { loadLayoutEngine } from './views/layout';

const phones = new Set<Phone>();

/** A phone with the app on it, opened for the first time since the phone was switched on. */
export const takePhone = async (device: Device = createDevice()) => {
  const layoutEngine = await loadLayoutEngine();
  let app!: RunningApp;
  let isRunning = false;
  let surface = 1;

  const start = () => {
    isRunning = true;
    app = runApp(device, layoutEngine, () => {
      start();
      open();
    });
  };
  /** Brings the app onto the screen, whether it runs or not. */
  const open = () => {
    if (!isRunning) start();
    const { activity, call } = app;
    if (!activity.exists()) call('AppRegistry', 'runApplication', 'main', { initialProps: {}, rootTag: (surface += 10), fabric: true });
    activity.show();
  };
  /** The home key: the app is out of sight, and runs on. */
  const leave = () => app.activity.hide();

  open();
  const phone = {
    device,
    ...createPerson(() => app),
    app: () => app,
    open,
    leave,
    /** The app's screen goes, the process lives on. */
    swipeAway() {
      const { activity, engine, renderer } = app;
      const gone = surface;
      leave();
      setImmediate(() => {
        engine.enter(() => engine.global.RN$stopSurface(gone));
        renderer.removeSurface(gone);
      });
      activity.destroy();
    },
    /** The system ends the app. It starts anew when somebody opens it. */
    kill() {
      app.end();
      isRunning = false;
    },
  };
  phones.add(phone);
  return phone;
};
export type Phone = Awaited<ReturnType<typeof takePhone>>;

/** After each test: nothing may have gone wrong unseen. */
export const closePhones = () => {
  const faults = [...phones].flatMap((phone) => phone.app().faults);
  for (const phone of phones) phone.app().end();
  phones.clear();
  if (faults.length > 0) throw new Error(faults.join('\n'));
};

/** The phone of somebody who has allowed the app everything. */
export const createTrustingDevice = () => {
  const device = createDevice();
  for (const name of [...Object.values(Permissions), 'android.permission.POST_NOTIFICATIONS']) device.grants.set(name, 'granted');
  device.isUnrestricted = true;
  return device;
};

/** Signs somebody in through the app's own screens, and waits for the main one. */
export const openApp = async (server: TestServer, username: string, device = createTrustingDevice()) => {
  const phone = await takePhone(device);
  await phone.write('Set Server', server.address);
  await phone.press('Confirm');
  await phone.write('Username', username);
  await phone.write('Password', 'password');
  await phone.press('Login');
  // The warning of an unused group covers the main screen for some.
  await phone.see(/^Close$|, Connected$/);
  if (phone.has('Close')) await phone.press('Close');
  await phone.see(/, Connected$/);
  return phone;
};
