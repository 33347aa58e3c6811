import { rmSync } from 'node:fs';
import { Permissions } from '../../../src/platform/permissionTypes';
import type { TestServer } from '../server';
import { until } from '../until';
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

  // The system starts an app that has asked for positions, without its screen.
  device.moves.add(() => {
    if (isRunning || device.positionTasks.size === 0) return;
    start();
    device.moves.emit();
  });

  open();
  const person = createPerson(() => app);
  const phone = {
    device,
    ...person,
    app: () => app,
    /** Signs somebody in on the app's own first pages. */
    async signIn(server: TestServer, username: string) {
      await person.write('Set Server', server.address);
      await person.press('Confirm');
      await person.write('Username', username);
      await person.write('Password', 'password');
      await person.press('Login');
    },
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
    /** In the system's settings: an app that loses a permission is ended. */
    revoke(permission: string) {
      device.grants.set(permission, 'denied');
      phone.kill();
    },
    /** Uses the other app that this one has opened, and comes back with what was chosen there. */
    async choose(result?: unknown) {
      const visit = await until(() => app.activity.visit());
      visit.finish(result);
      return visit;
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
  for (const { app, device } of phones) {
    app().end();
    rmSync(device.home, { recursive: true, force: true });
  }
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

/** Waits for the main screen, and closes the warning of an unused group that covers it for some. */
export const mainScreen = async (phone: Phone) => {
  await phone.see(/^Close$|, Connected$/);
  if (phone.has('Close')) await phone.press('Close');
  await phone.see(/, Connected$/);
};

/** A phone on which somebody has signed in. */
export const openApp = async (server: TestServer, username: string, device = createTrustingDevice()) => {
  const phone = await takePhone(device);
  await phone.signIn(server, username);
  await mainScreen(phone);
  return phone;
};
