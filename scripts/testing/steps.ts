import type { Locator, Page } from 'playwright-core';

/** What a person does and sees in the app, whatever the screen. */
export const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
/** A file is named together with what is to be told about it. */
export const file = (page: Page, name: string) => page.getByRole('button', { name: new RegExp(`^${name}(, New Content)?$`) });
export const press = (page: Page, ...names: (string | RegExp)[]) =>
  names.reduce((before, name) => before.then(() => button(page, name).tap()), Promise.resolve());
/** A long press that ends when it has brought what it is for. */
export const holdUntil = async (target: Locator, shown: Locator) => {
  await target.hover();
  await target.page().mouse.down();
  await shown.waitFor();
  await target.page().mouse.up();
};
export const told = (page: Page, text: string) => page.getByRole('status').getByText(text);
export const notice = (page: Page, text: string) => told(page, text).waitFor();
/** Holds back the next answer from there, until the function that this gives is called. */
export const holdBack = async (page: Page, url: string | RegExp) => {
  let letGo = () => {};
  const held = new Promise<void>((resolve) => (letGo = resolve));
  await page.route(url, (route) => held.then(() => route.continue()), { times: 1 });
  return letGo;
};
/** While there is nothing else to do, the app fetches what a person may open in a tunnel. */
export const hasFetched = (page: Page, ...parts: string[]) =>
  page.waitForFunction((wanted) => {
    const fetched = performance.getEntriesByType('resource').map(({ name }) => name);
    return wanted.every((part) => fetched.some((name) => name.includes(part)));
  }, parts);
/** The strip on top names the set that the person works in. */
export const worksIn = (page: Page, name: string) =>
  page
    .getByRole('button', { name: /, Connected$/ })
    .filter({ hasText: name })
    .waitFor();
