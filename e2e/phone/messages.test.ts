import { closePhones, mainScreen, openApp, type Phone } from '../../scripts/testing/phone/phone';
import { startServer, type TestServer } from '../../scripts/testing/server';

let server: TestServer;

beforeAll(async () => void (server = await startServer()));
afterEach(closePhones);
afterAll(() => server.stop());

/** Once the group's files are there, nothing more is on its way when the connection goes. */
const openChat = async (phone: Phone) => {
  await phone.press('Alpha Team', /^Files/);
  await phone.see('Shift plan.pdf');
  await phone.press(/^Messages/);
};
const write = async (phone: Phone, text: string) => {
  await phone.write(/^To:/, text);
  await phone.press('Send');
};

test('what was written in a tunnel goes out once, though the system ended the app there', async () => {
  const [alice, grace] = await Promise.all([openApp(server, 'alice'), openApp(server, 'grace')]);
  await Promise.all([openChat(alice), openChat(grace)]);
  alice.device.setOnline(false);
  await alice.see(/, Disconnected$/);
  await write(alice, 'From a tunnel');
  await alice.see('Pending');
  alice.kill();

  alice.device.setOnline(true);
  alice.open();
  await mainScreen(alice);
  await grace.see('From a tunnel');
  await write(grace, 'Heard you');
  await openChat(alice);
  await alice.see('Heard you');
  expect(alice.count('From a tunnel')).toBe(1);
});
