import type { PageMessage } from '../../../src/data/drawings/pageContract';
import type { FormMessage } from '../../../src/data/reports/formContract';
import { until } from '../until';
import type { Dialog } from './activity';
import type { RunningApp } from './run';
import type { Point } from './views/touch';
import { describe, isField, isText, labelOf, readOut, seen, textOf, type View } from './views/tree';

export type Name = string | RegExp;

const fits = (name: Name, text: string | undefined) => text !== undefined && (typeof name === 'string' ? text === name : name.test(text));
const isCalled = (name: Name) => (view: View) =>
  fits(name, labelOf(view)) || fits(name, view.props.placeholder) || (isText(view) && fits(name, textOf(view)));

const describeDialog = ({ title, text, buttons }: Dialog) => [title, text, ...buttons.map((button) => `<${button.text}>`)].join('\n');

/** What somebody sees on the phone, and does there with a finger. */
export const createPerson = (app: () => RunningApp) => {
  const dialog = () => app().activity.dialogs().at(-1);
  const views = () => (dialog() ? [] : seen(app().renderer.roots()));
  const screen = () => (dialog() ? describeDialog(dialog()!) : describe(app().renderer.roots(), app().renderer.fields.textOf));
  const find = (name: Name) => views().findLast(isCalled(name));

  /** Waits for it, and says what is there instead when it never comes or something has gone wrong. */
  const wait = async <T>(problem: string, ask: () => T) => {
    let reason = '';
    const look = () => {
      if (app().faults.length > 0) throw new Error();
      reason = '';
      try {
        return ask();
      } catch (error) {
        reason = (error as Error).message;
        return undefined;
      }
    };
    try {
      return (await until(look)) as NonNullable<T>;
    } catch {
      throw new Error([problem, reason, ...app().faults, screen()].filter(Boolean).join('\n'));
    }
  };

  const pathTo = (view: View): View[] => {
    const parent = app().renderer.parentOf(view);
    return parent ? [...pathTo(parent), view] : [view];
  };

  /** Where a finger meets it, once its list has been moved so that it can be seen. */
  const reach = (view: View): { view: View; point: Point } => {
    const { drawn, scrolling, touched } = app().renderer;
    const path = pathTo(view);
    for (const list of path.filter((around) => around !== view && scrolling.isList(around)).toReversed()) {
      const [inner, outer, at] = [drawn.inWindow(view), drawn.inWindow(list), scrolling.scrolled(list)];
      const isInside = inner.y >= outer.y && inner.y + Math.min(inner.height, 44) <= outer.y + outer.height;
      if (isInside) continue;
      // A list that has only just come to rest takes a touch for one that stops it.
      if (scrolling.drag(list, { x: at.x, y: at.y + inner.y - outer.y - (outer.height - inner.height) / 2 }))
        throw new Error('Its list is being moved');
    }
    const { x, y, width, height } = drawn.inWindow(view);
    // A text answers together with the button that it stands in.
    const whole = path.findLast(({ props }) => props.accessible) ?? view;
    const isIt = (target: View) => path.some(({ tag }) => tag === target.tag) || pathTo(target).some(({ tag }) => tag === whole.tag);
    // What covers its middle may leave an end free.
    const points = [0.5, 0.1, 0.9].map((part) => ({ x: x + width * part, y: y + height / 2 }));
    const met = points.map((point) => ({ view: touched(point), point }));
    const free = met.find((one) => one.view && isIt(one.view));
    if (free) return free as { view: View; point: Point };
    const [{ view: cover }] = met;
    throw new Error(cover ? `It lies under this:\n${describe([cover], app().renderer.fields.textOf) || cover.kind}` : 'It lies outside');
  };

  const canReach = (name: Name) => {
    const view = find(name);
    try {
      return Boolean(view && reach(view));
    } catch {
      return false;
    }
  };

  const touch = async ({ view, point }: { view: View; point: Point }, held: number) => {
    const { send, drawn } = app().renderer;
    const start = drawn.inWindow(view);
    const place = { pageX: point.x, pageY: point.y, locationX: point.x - start.x, locationY: point.y - start.y };
    const touches = () => ({ identifier: 0, target: view.tag, targetSurface: 1, force: 0, timestamp: performance.now(), ...place });
    const after = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
    // A tap ends in its own time. Counted from the answer of a busy app, it would become a long press.
    const [moved, lifted] = [after(0), after(0)];
    send(view, 'topTouchStart', { ...touches(), touches: [touches()], changedTouches: [touches()] });
    await moved;
    // No finger is quite still.
    send(view, 'topTouchMove', { ...touches(), touches: [touches()], changedTouches: [touches()] });
    await lifted;
    if (held) await after(held);
    send(view, 'topTouchEnd', { ...touches(), touches: [], changedTouches: [touches()] });
  };

  const person = {
    screen,
    /** What TalkBack reads, in its order. */
    read: () => readOut(app().renderer.roots()),
    /** Waits until TalkBack says it by itself. */
    hear: (name: Name) => wait(`Nobody says ${name}`, () => app().renderer.spoken.find((text) => fits(name, text))),
    has: (name: Name) => Boolean(find(name)),
    /** All texts like this, in their order. */
    texts: (pattern: RegExp) =>
      views()
        .filter(isText)
        .flatMap((view) => pattern.exec(textOf(view))?.[0] ?? []),
    /** Whether a finger would meet it now. */
    canReach,
    box: (name: Name) => app().renderer.drawn.inWindow(find(name)!),
    see: (name: Name) => wait(`There is no ${name}`, () => (dialog() ? fits(name, describeDialog(dialog()!)) : find(name))),
    miss: (name: Name) => wait(`There is still ${name}`, () => !find(name)),

    /** Presses one after the other, as soon as each can be reached. */
    async press(...names: Name[]) {
      for (const name of names) await person.hold(name, 0);
    },
    async hold(name: Name, ms: number) {
      const ask = () => {
        const view = find(name);
        // React Native takes a short press for one beside a button that still moves.
        if (view && !ms && app().renderer.isMoving(view)) throw new Error('It is moving');
        return dialog()?.buttons.find(({ text }) => fits(name, text)) ?? (view && reach(view));
      };
      const found = await wait(`${name} cannot be pressed`, ask);
      if ('view' in found) return touch(found, ms);
      app().activity.close(dialog()!);
      found.press();
    },
    /** Types into a field, found by its name or by the text above it. */
    async write(name: Name, text: string) {
      const ask = () => {
        const all = views();
        const field = all.findLast((view) => isField(view) && isCalled(name)(view));
        const above = all.findLast(isCalled(name));
        return field ?? (above && all.slice(all.indexOf(above)).find(isField));
      };
      const field = await wait(`There is no field ${name}`, ask);
      app().renderer.fields.focus(field);
      app().renderer.fields.write(field, text);
    },
    /** The page on the screen, such as the map. The test is the page: it hears what the app tells it, and says what it would. */
    async page() {
      const { webPages } = app().renderer;
      const view = await wait('There is no page', () => views().findLast(({ kind }) => kind === 'RNCWebView'));
      return {
        around: () => app().renderer.around(view),
        /** As it came. */
        html: String(view.props.newSource?.html),
        heard: () => webPages.heard(view),
        say: (message: PageMessage | FormMessage) => webPages.say(view, JSON.stringify(message)),
        /** The system has ended it, or it has crashed. */
        end: (didCrash: boolean) => webPages.end(view, didCrash),
      };
    },
    back: () => app().emit('hardwareBackPress'),
  };
  return person;
};
