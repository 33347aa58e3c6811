/*
 * An error is thrown inside the app's own engine; the test then looks for it in the log and for a
 * screen that still answers a press.
 */
import { closePhones, takePhone } from '../../scripts/testing/phone/phone';
import { until } from '../../scripts/testing/until';

afterEach(closePhones);

test("what nobody catches stands in the phone's log, and the app goes on", async () => {
  const phone = await takePhone();
  await phone.see('Set Server');
  const { engine, faults, log } = phone.app();
  // Thrown from a timer, so no caller is left on the stack to catch it.
  engine.run("setTimeout(() => { throw new Error('Nobody catches me') })");
  await until(() => log.some((line) => line.includes('Nobody catches me')));
  // It was wanted here.
  expect(faults.splice(0)).toHaveLength(1);
  await phone.press('Confirm');
});
