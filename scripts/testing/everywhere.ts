import type { Page } from 'playwright-core';
import { mainScreen, openPhone, signIn } from './app';
import { launchChromium } from './chromium';
import { closePhones, mainScreen as mainScreenOfPhone, openApp as openOnPhone } from './phone/phone';
import type { TestServer } from './server';
import { until } from './until';

type Name = string | RegExp;

/** What somebody does with the app, wherever it runs. */
export interface Person {
  press: (...names: Name[]) => Promise<void>;
  write: (field: Name, text: string) => Promise<void>;
  see: (text: Name) => Promise<unknown>;
  /** All texts like this, in their order on the screen. */
  texts: (pattern: RegExp) => Promise<string[]>;
  /** Moves the list around a text until it is in view. */
  scrollTo: (text: string) => Promise<unknown>;
  /** How far down the screen it lies. */
  top: (text: string) => Promise<number>;
  setOnline: (isOnline: boolean) => Promise<void>;
  /** The app ends without a warning. */
  kill: () => Promise<void>;
  /** Opens it again, with what it has kept. */
  open: () => Promise<void>;
}

const inBrowser = async () => {
  const browser = await launchChromium();
  const openPerson = async (server: TestServer, username: string): Promise<Person> => {
    const context = await openPhone(browser);
    let page: Page = await signIn(context, server, username);
    await mainScreen(page);
    const control = (name: Name) =>
      page
        .getByRole('button', { name, exact: true })
        .or(page.getByRole('tab', { name, exact: true }))
        .last();
    return {
      async press(...names) {
        for (const name of names) await control(name).tap();
      },
      write: (field, text) =>
        page
          .getByPlaceholder(field)
          .or(page.getByLabel(field, { exact: true }))
          .fill(text),
      see: (text) => page.getByText(text).first().waitFor(),
      texts: async (pattern) => (await page.getByText(pattern).allInnerTexts()).flatMap((text) => pattern.exec(text)?.[0] ?? []),
      scrollTo: (text) => page.getByText(text, { exact: true }).scrollIntoViewIfNeeded(),
      top: async (text) => (await page.getByText(text, { exact: true }).boundingBox())!.y,
      async setOnline(isOnline) {
        await context.setOffline(!isOnline);
        // A socket that is open outlives that.
        if (!isOnline) await server.control('drop');
      },
      kill: () => page.close(),
      async open() {
        page = await signIn(context, server, username);
        await mainScreen(page);
      },
    };
  };
  return { openPerson, end: () => browser.close() };
};

const onPhone = async () => ({
  async openPerson(server: TestServer, username: string): Promise<Person> {
    const phone = await openOnPhone(server, username);
    return {
      ...phone,
      texts: async (pattern) => phone.texts(pattern),
      scrollTo: (text) => until(() => phone.canReach(text)),
      top: async (text) => phone.box(text).y,
      setOnline: async (isOnline) => phone.device.setOnline(isOnline),
      kill: async () => phone.kill(),
      async open() {
        phone.open();
        await mainScreenOfPhone(phone);
      },
    };
  },
  end: async () => closePhones(),
});

/** For tests that tell the same scene in both. */
export const PLACES = [
  ['in a browser', inBrowser],
  ['on a phone', onPhone],
] as const;
