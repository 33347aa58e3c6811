import type { Page } from 'playwright-core';
import { translations } from './words';

/** Nothing has moved for so long. */
const STILL_MS = 150;
const LONGEST_MS = 3000;

/** Waits until everything has come and come to rest; where something moves for ever, as a film does, not for that. */
export const comeToRest = (page: Page) =>
  page.evaluate(
    ([still, longest]) =>
      new Promise<void>((resolve) => {
        const end = () => {
          watcher.disconnect();
          clearTimeout(timer);
          clearTimeout(last);
          resolve();
        };
        const watcher = new MutationObserver(() => {
          clearTimeout(timer);
          timer = setTimeout(end, still);
        });
        watcher.observe(document.body, { subtree: true, childList: true, attributes: true, characterData: true });
        let timer = setTimeout(end, still);
        const last = setTimeout(end, longest);
      }),
    [STILL_MS, LONGEST_MS] as const,
  );

/** Runs in the page: finds the first control that begins or ends with one of these names, and may press it. */
const findControl = ([names, presses]: readonly [string[], boolean]) => {
  const controls = [
    ...document.querySelectorAll<HTMLElement>(
      'button, [role=button], [role=tab], [role=radio], [role=checkbox], [role=switch], [role=link]',
    ),
  ];
  const nameOf = (element: Element) => (element.getAttribute('aria-label') ?? element.textContent ?? '').trim();
  const open = controls.filter(
    (element) => !element.closest('[inert]') && element.getClientRects().length && element.ariaDisabled !== 'true',
  );
  const isLike = (name: string, wanted: string) => name.startsWith(wanted) || name.endsWith(`, ${wanted}`);
  const found =
    open.find((element) => names.includes(nameOf(element))) ??
    open.find((element) => names.some((wanted) => isLike(nameOf(element), wanted)));
  if (presses) {
    found?.scrollIntoView({ block: 'center' });
    found?.click();
  }
  return !!found;
};

const waitForControl = async (page: Page, language: string, names: string[], presses: boolean) => {
  const wanted = names.flatMap((name) => translations(name, language));
  await page.waitForFunction(findControl, [wanted, presses] as const).catch((error) => {
    throw new Error(`There is no "${wanted.join('" or "')}": ${error.message.split('\n')[0]}`);
  });
  await comeToRest(page);
};

/** Waits for a control that has one of these English names, whatever the language is. */
export const find = (page: Page, language: string, names: string[]) => waitForControl(page, language, names, false);
export const press = (page: Page, language: string, name: string) => waitForControl(page, language, [name], true);
export const pressIfThere = (page: Page, language: string, names: string[]) =>
  page.evaluate(findControl, [names.flatMap((name) => translations(name, language)), true] as const);
