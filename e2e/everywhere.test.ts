/*
 * Runs the same four scenarios in each of the PLACES, reaching the app through the methods of
 * Person alone, so that no step depends on where it runs. Each test calls open to get openPerson
 * and end, and calls end in a finally block so that the place is closed after a failure too. The
 * server is started anew for every test, because messages and a changed password would otherwise
 * reach into the next. Through server.control the tests write as others or disturb an answer.
 */
import { PLACES, type Person } from '../scripts/testing/everywhere';
import { startServer, type TestServer } from '../scripts/testing/server';
import { until } from '../scripts/testing/until';

let server: TestServer;

beforeEach(async () => void (server = await startServer()));
afterEach(() => server.stop());

/** Once the group's files are there, nothing more is on its way when the connection goes. */
const openChat = async (person: Person) => {
  await person.press(/^Alpha Team/, /^Files/);
  await person.see('Shift plan.pdf');
  await person.press(/^Messages/);
};
/**
 * Works in an open chat, where the name of the field begins with "To:".
 */
const send = async (person: Person, text: string) => {
  await person.write(/^To:/, text);
  await person.press('Send');
};

test.each(PLACES)('%s messages written in a tunnel arrive once and in order, though the app was closed there', async (_, open) => {
  const { openPerson, end } = await open();
  try {
    const [alice, grace] = await Promise.all([openPerson(server, 'alice'), openPerson(server, 'grace')]);
    await Promise.all([openChat(alice), openChat(grace)]);
    await alice.setOnline(false);
    for (const number of [1, 2, 3]) await send(alice, `Tunnel ${number}`);
    // All three must show as pending before the app is killed, otherwise it could be closed before
    // it has taken them in.
    await until(async () => (await alice.texts(/^Pending$/)).length === 3);
    await alice.kill();

    // The connection is back before the app opens, so it starts online with the three messages
    // still to be sent.
    await alice.setOnline(true);
    await alice.open();
    await grace.see('Tunnel 3');
    await send(grace, 'Heard you');
    await openChat(alice);
    await alice.see('Heard you');
    // Comparing the whole list shows a lost message, a repeated one and a wrong order alike, on
    // both sides.
    for (const person of [alice, grace]) expect(await person.texts(/^Tunnel \d/)).toEqual(['Tunnel 1', 'Tunnel 2', 'Tunnel 3']);
  } finally {
    await end();
  }
});

test.each(PLACES)('%s a new password counts when the connection breaks before the answer', async (_, open) => {
  const { openPerson, end } = await open();
  try {
    const grace = await openPerson(server, 'grace');
    await grace.press(/, Connected$/, 'Settings', /^Advanced Tools/, /^Change Password/);
    const entries = { 'Current Password': 'password', 'New Password': 'hydrant 12', 'Re-enter New Password': 'hydrant 12' };
    for (const [field, text] of Object.entries(entries)) await grace.write(field, text);
    // Set up before Confirm, so that it meets the request that changes the password.
    await server.control('spoil', { path: '/api/user/setpassword', isLost: true });
    await grace.press('Confirm');
    await grace.see('Password changed');
    // The words on the screen don't prove that the server has the new password; signing in with it
    // does.
    await server.signIn('grace', 'hydrant 12');
  } finally {
    await end();
  }
});

test.each(PLACES)('%s a chat that stays open has rows around the reader alone, who stays there and gets to both ends', async (_, open) => {
  const { openPerson, end } = await open();
  try {
    const alice = await openPerson(server, 'alice');
    await alice.press(/^Alpha Team/, /^Messages/);
    let count = 0;
    // All are of one height: what comes at one end and goes at the other leaves the list as long as it was.
    const talk = async (more: number) => {
      // count lives on between calls: the first writes Order 1 to 320, the second 321 to 640. last
      // is fixed at the start, as count grows inside the loop.
      for (const last = count + more; count < last;) {
        await server.control('write', { user: 'bob', set: 'g1@group.localhost', text: `Order ${++count}` });
      }
    };
    const rows = () => alice.texts(/^Order \d+$/);
    await talk(320);
    await alice.see('Order 320');
    await until(async () => (await rows()).length <= 300);

    // Going to the end and then back to Order 300 leaves the reader away from the newest row,
    // where new ones must not pull the list along.
    await alice.scrollTo('Order 320');
    await alice.scrollTo('Order 300');
    const before = await alice.top('Order 300');
    await talk(320);
    // slice(6) cuts off "Order ", so "Order 512" gives 512. Once past 500, rows have been added
    // below the reader; the next wait lets the surplus go before the height is compared.
    await until(async () => Number((await rows()).at(-1)!.slice(6)) > 500);
    await until(async () => (await rows()).length <= 300);
    expect(Math.abs((await alice.top('Order 300')) - before)).toBeLessThan(2);
    for (const [place, last] of [
      [-1, 'Order 640'],
      [0, 'Order 1'],
    ] as const) {
      // Each round scrolls to the outermost row now present, which brings further ones, until that
      // row is the wanted last one: first down to 640, then up to 1.
      await until(async () => {
        const furthest = (await rows()).at(place)!;
        await alice.scrollTo(furthest);
        return furthest === last;
      });
    }
  } finally {
    await end();
  }
});

test.each(PLACES)('%s whoever reads long reports keeps them before the eyes when many messages come at once', async (_, open) => {
  const { openPerson, end } = await open();
  try {
    const report = (number: number) => `Report ${number}${'\nNothing new.'.repeat(15)}`;
    for (let number = 1; number <= 30; number++)
      await server.control('write', { user: 'bob', set: 'g2@group.localhost', text: report(number) });
    const alice = await openPerson(server, 'alice');
    await alice.press(/^Bravo Team/, /^Messages/);
    await alice.see(/^Report 30/);
    // Two more reports lie below this one, so the reader isn't at the end when the 60 messages
    // come.
    await alice.scrollTo(report(28));
    const before = await alice.top(report(28));
    await server.control('talk', { set: 'g2@group.localhost', count: 60 });
    await until(async () => (await alice.texts(/^Message 60$/)).length > 0);
    expect(Math.abs((await alice.top(report(28))) - before)).toBeLessThan(2);
  } finally {
    await end();
  }
});
