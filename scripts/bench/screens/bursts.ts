/*
 * Has the server push 500 frames in one go to a signed-in page, once as changed groups and once as
 * messages, and measures the longest block until they are through. A last frame with a new status
 * text marks the end of each burst: once the text is on the screen, the measuring stops. Both
 * kinds run on the same page, one after the other.
 */
import { againstYardstick, longestBlock, type ScreenMeasurement } from '../chromium';

const COUNT = 500;
const GROUPS = 300;
const ME = 'alice@localhost';
/**
 * With 500 numbers in a row for 300 groups, 200 groups are hit twice and 100 once.
 */
const groupOf = (number: number) => `r${(number % GROUPS) + 1}@group.localhost`;

const push = (node: string, item: string) =>
  `<message xmlns="jabber:client"><event><items node="${node}"><item id="${item}</item></items></event></message>`;
const profile = (type: string, jid: string, change: object) =>
  push(`${type}:${jid}:profile`, `p"><json class="qm:${type}-profile">${JSON.stringify({ jid, ...change })}</json>`);

/**
 * A group that is hit twice in a burst gets two different colours, as its numbers lie 300 apart:
 * 10,000,001 gives 11 and 10,000,301 gives 311.
 */
const BURSTS: Record<string, (number: number) => string> = {
  'changed groups': (number) => profile('group', groupOf(number), { color: String(number % 999_999) }),
  messages: (number) => {
    const jid = groupOf(number);
    return push(
      `group:${jid}:chat`,
      `${number}"><message id="${number}" type="group" to="${jid}" from="${jid}/p7@localhost/hh.1"><body>Hydrant ${number} works.</body>` +
        `<delay stamp="${new Date().toISOString()}"/></message>`,
    );
  },
};

/** Much happens at once, while somebody looks at the list of all groups. */
export const measure: ScreenMeasurement = async ({ signIn, server }) => {
  const page = await signIn();
  // Never starts again, so each status text is new. With a repeated one the wait would find the
  // text of an earlier burst and end too soon.
  let last = 10_000_000;
  const figures = [];
  for (const [name, write] of Object.entries(BURSTS)) {
    const burst = () => {
      const frames = Array.from({ length: COUNT }, () => write(++last));
      // The strip on top shows my status: it comes behind all of them.
      const end = `Status ${last}`;
      frames.push(profile('user', ME, { status: { value: end, color: '#fff' } }));
      return longestBlock(page, async () => {
        await server.control('push', { user: 'alice', frames });
        await page.getByText(end).waitFor();
      });
    };
    figures.push(await againstYardstick(page, `The longest block while ${COUNT} ${name} come`, 1.5, burst));
  }
  return figures;
};
