import { mkdirSync, readFileSync } from 'node:fs';
import type { Browser, Page } from 'playwright-core';
import { openPhone } from '../../scripts/testing/app';
import { startServer, type TestServer } from '../../scripts/testing/server';
import { findFaults } from './faults';
import { EVENTS, PEOPLE, type Person, type Screen } from './screens';
import { comeToRest, find, press, pressIfThere } from './walk';

type Size = { width: number; height: number };
type Sweep = { screens: Screen[]; languages: string[]; sizes: Size[]; lanes: number };

const AXE = readFileSync(require.resolve('axe-core/axe.min.js'), 'utf8');
const PICTURES = 'e2e/pictures/sweep';

const openPage = async (browser: Browser, language: string, { isDenied }: Person) => {
  const phone = await openPhone(browser, language.replace('_', '-'));
  if (isDenied) await phone.clearPermissions();
  return phone.newPage();
};

/** Begins with the app as somebody does. */
const begin = async (page: Page, server: TestServer, language: string, { user, finds }: Person) => {
  await page.goto(user ? `${server.url}/app?h=${server.address}&u=${user}&p=password` : server.url);
  if (finds) {
    await press(page, language, `Log in as ${user}`);
    await find(page, language, finds);
  }
  // A notice that a server was added stands for a moment over whatever comes next.
  await page.waitForFunction(
    (address) =>
      ![...document.querySelectorAll('[role=status]')].some((notice) => notice.clientHeight > 1 && notice.textContent!.includes(address)),
    server.address,
  );
  await page.evaluate(AXE);
};

const WAYS_OUT = ['Close', 'Cancel', 'Back', 'Cancel logout'];

/** Closes whatever is open, and works in Alpha Team. */
const goHome = async (page: Page, language: string) => {
  const isAtTab = () => !!document.querySelector('[role=tab]:not([inert] *)') && !document.querySelector('[role=dialog]');
  for (let tries = 0; ; tries++) {
    if (tries > 9) throw new Error('There is no way back');
    if (!(await pressIfThere(page, language, WAYS_OUT))) {
      if (await page.evaluate(isAtTab)) break;
      // What has been filled in is given up.
      if (!(await pressIfThere(page, language, ['Yes']))) await page.keyboard.press('Escape');
    }
    await comeToRest(page);
  }
  await press(page, language, 'Groups and Incidents');
  if (!(await page.getByRole('button', { name: /^Alpha Team, / }).count())) await press(page, language, 'Alpha Team');
};

/** What has just opened takes no touches for a moment, and may still be on its way. */
const LOOKS = 4;
const PAUSE_MS = 400;

const faultsOf = async (page: Page) => {
  for (let look = 1; ; look++) {
    const found = await page.evaluate(findFaults);
    if (!found.length || look === LOOKS) return found;
    await page.waitForTimeout(PAUSE_MS);
  }
};

const axeFaults = (page: Page) =>
  page.evaluate(async () => {
    // It reads neighbouring texts as one word, and so finds each text of a button missing in its name.
    const rules = { 'label-content-name-mismatch': { enabled: false } };
    const { violations } = await (globalThis as any).axe.run({ resultTypes: ['violations'], iframes: false, rules });
    return violations.flatMap(({ id, nodes }: any) =>
      nodes.map(({ html, any, all }: any) => `${id}: ${html.slice(0, 160)} ${[...any, ...all][0]?.message ?? ''}`),
    ) as string[];
  });

/** Walks to every screen in every language, and gives what is wrong there at any size. */
export const sweep = async (browser: Browser, { screens, languages, sizes, lanes }: Sweep) => {
  mkdirSync(PICTURES, { recursive: true });
  const faults: string[] = [];
  const report = (fault: string) => {
    // All screens take a while.
    process.stderr.write(`${fault}\n`);
    faults.push(fault);
  };
  const people = [...new Set(screens.map(({ person }) => person))];
  const queues = languages.flatMap((language) =>
    people.map((person) => ({ language, person, left: screens.filter((one) => one.person === person) })),
  );

  const look = async (page: Page, { name }: Screen, language: string) => {
    for (const { width, height } of sizes) {
      await page.setViewportSize({ width, height });
      await comeToRest(page);
      // What it finds does not depend on the language.
      const found = [...(await faultsOf(page)), ...(language === languages[0] ? await axeFaults(page) : [])];
      found.forEach((fault) => report(`${name} (${language}, ${width} × ${height}): ${fault}`));
      if (found.length) await page.screenshot({ path: `${PICTURES}/${name.replace(/\W+/g, ' ')} ${language} ${width}.png` });
    }
    await page.setViewportSize(sizes[0]);
  };

  const work = async () => {
    for (;;) {
      const queue = queues.sort((a, b) => b.left.length - a.left.length)[0];
      if (!queue.left.length) break;
      const { language, person } = queue;
      // A town of one's own: nobody else changes what is looked at, and nobody is new there twice.
      let server = await startServer();
      let page: Page | undefined;
      const close = async () => {
        await page?.context().close();
        page = undefined;
      };
      for (let screen = queue.left.shift(); screen; screen = queue.left.shift()) {
        try {
          if (!page) {
            page = await openPage(browser, language, PEOPLE[person]);
            await begin(page, server, language, PEOPLE[person]);
          }
          if (PEOPLE[person].hasHome) await goHome(page, language);
          for (const step of screen.path) await (EVENTS[step]?.(server) ?? press(page, language, step));
          await look(page, screen, language);
        } catch (error) {
          report(`${screen.name} (${language}): ${(error as Error).message.split('\n')[0]}`);
          await page?.screenshot({ path: `${PICTURES}/${screen.name.replace(/\W+/g, ' ')} ${language}.png` });
          await close();
        }
        // Where there is no way back, one begins anew; what has happened has happened to the whole town.
        const hasHappened = screen.path.some((step) => step in EVENTS);
        if (PEOPLE[person].hasHome && !hasHappened) continue;
        if (hasHappened) [server] = await Promise.all([startServer(), server.stop()]);
        await close();
      }
      await close();
      await server.stop();
    }
  };
  await Promise.all(Array.from({ length: lanes }, work));
  return faults;
};
