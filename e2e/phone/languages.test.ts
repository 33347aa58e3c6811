/*
 * Two phones run side by side, one set to ar-EG and one left as it comes, and the same cancel
 * button must lie on opposite sides of the window's middle.
 */
import { closePhones, createTrustingDevice, takePhone } from '../../scripts/testing/phone/phone';

afterEach(closePhones);

test('on an Arabic phone the app speaks Arabic, and everything begins on the right', async () => {
  const device = createTrustingDevice();
  device.language = 'ar-EG';
  const arabic = await takePhone(device);
  await arabic.see('تعيين الخادم');
  const english = await takePhone();
  await english.see('Set Server');
  const middle = device.window.width / 2;
  expect(arabic.box('إلغاء').x).toBeGreaterThan(middle);
  expect(english.box('Cancel').x).toBeLessThan(middle);
});
