import { Permissions } from '../../../src/platform/permissionTypes';
import type { TestServer } from '../server';
import { until } from '../until';
import type { Dialog } from './activity';
import { createDevice } from './device';
import { runApp, type RunningApp } from './run';
import { describe, isField, isText, labelOf, seen, textOf, type View } from './views/tree';

type Name = string | RegExp;

const fits = (name: Name, text: string | undefined) => text !== undefined && (typeof name === 'string' ? text === name : name.test(text));
const isCalled = (name: Name) => (view: View) =>
  fits(name, labelOf(view)) || fits(name, view.props.placeholder) || (isText(view) && fits(name, textOf(view)));

const phones = new Set<ReturnType<typeof createPhone>>();

/** A phone with the app on it, and what a person does with both. */
export const createPhone = (device = createDevice()) => {
  let app: RunningApp;
  let surface = 1;

  const start = () => {
    app = runApp(device, () => {
      start();
      open();
    });
  };
  /** Opens the app, whether it runs or not. */
  const open = () => {
    const { activity, call } = app;
    if (!activity.exists()) call('AppRegistry', 'runApplication', 'main', { initialProps: {}, rootTag: (surface += 10), fabric: true });
    activity.show();
  };

  const views = () => seen(app.renderer.views());
  const dialog = () => app.activity.dialogs().at(-1);
  const describeDialog = ({ title, text, buttons }: Dialog) => [title, text, ...buttons.map((button) => `<${button.text}>`)].join('\n');
  const screen = () => (dialog() ? describeDialog(dialog()!) : describe(app.renderer.views()));

  /** Waits for it, and says what is there instead when it never comes or something has gone wrong. */
  const wait = async <T>(problem: string, ask: () => T) => {
    const look = () => {
      if (app.faults.length > 0) throw new Error();
      return ask();
    };
    try {
      return await until(look);
    } catch {
      throw new Error([problem, ...app.faults, screen()].join('\n'));
    }
  };
  const find = (name: Name, isWanted = (_: View) => true) =>
    dialog() ? undefined : views().findLast((view) => isWanted(view) && isCalled(name)(view));

  const touch = async (view: View, held: number) => {
    const { send } = app.renderer;
    const point = { identifier: 0, target: view.tag, targetSurface: surface, pageX: 9, pageY: 9, locationX: 9, locationY: 9, force: 0 };
    const now = () => ({ ...point, timestamp: performance.now() });
    send(view, 'topTouchStart', { ...now(), touches: [now()], changedTouches: [now()] });
    await new Promise((resolve) => setTimeout(resolve, held));
    send(view, 'topTouchEnd', { ...now(), touches: [], changedTouches: [now()] });
  };

  start();
  open();
  const phone = {
    device,
    app: () => app,
    screen,
    has: (name: Name) => Boolean(find(name)),
    see: (name: Name) => wait(`No ${name}`, () => (dialog() ? fits(name, describeDialog(dialog()!)) : find(name))),
    miss: (name: Name) => wait(`Still ${name}`, () => !find(name)),

    /** Presses one after the other, as soon as each is there. */
    async press(...names: Name[]) {
      for (const name of names) await phone.hold(name, 0);
    },
    async hold(name: Name, ms: number) {
      const found = await wait(`Nothing to press: ${name}`, () => dialog()?.buttons.find(({ text }) => fits(name, text)) ?? find(name));
      if ('tag' in found) return touch(found, ms);
      app.activity.close(dialog()!);
      found.press();
    },
    /** Types into a field, found by its name or by the text above it. */
    async write(name: Name, text: string) {
      const field = await wait(`No field ${name}`, () => {
        const above = find(name);
        const all = views();
        return find(name, isField) ?? (above && all.slice(all.indexOf(above)).find(isField));
      });
      app.renderer.send(field, 'topFocus');
      app.renderer.send(field, 'topChange', { text, eventCount: 1 });
    },
    back: () => app.emit('hardwareBackPress'),

    open,
    /** The home key: the app is out of sight, and runs on. */
    leave: () => app.activity.hide(),
    /** The system ends the app, and starts it anew when somebody opens it. */
    kill() {
      app.end();
      start();
    },
  };
  phones.add(phone);
  return phone;
};
export type Phone = ReturnType<typeof createPhone>;

/** After each test: nothing may have gone wrong unseen. */
export const closePhones = () => {
  const faults = [...phones].flatMap((phone) => phone.app().faults);
  for (const phone of phones) phone.app().end();
  phones.clear();
  if (faults.length) throw new Error(faults.join('\n'));
};

/** The phone of somebody who has allowed the app everything. */
const createTrustingDevice = () => {
  const device = createDevice();
  for (const name of [...Object.values(Permissions), 'android.permission.POST_NOTIFICATIONS']) device.grants.set(name, 'granted');
  device.isUnrestricted = true;
  return device;
};

/** Signs somebody in through the app's own screens, and waits for the main one. */
export const openApp = async (server: TestServer, username: string, device = createTrustingDevice()) => {
  const phone = createPhone(device);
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
