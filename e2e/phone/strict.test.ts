/*
 * Tests the imitated phone itself rather than the app. Scripts run in its engine and call native
 * modules wrongly, and each wrong call must leave its exact sentence among the faults.
 */
import { closePhones, takePhone } from '../../scripts/testing/phone/phone';
import { until } from '../../scripts/testing/until';

afterEach(closePhones);

test('the phone of the tests refuses what a real one would, and what nobody has imitated', async () => {
  const { engine, faults } = (await takePhone()).app();
  for (const [script, fault] of [
    ['nativeModuleProxy.ToastAndroid.show("Two parameters are wanted")', 'ToastAndroid.show takes 2 parameters, not 1'],
    ['nativeModuleProxy.Vibration.vibrate("long")', 'Vibration.vibrate wants its parameter 0 to be of the type number, not long'],
    ['expo.modules.ExpoHaptics.impactAsync()', 'ExpoHaptics.impactAsync takes 1 parameters, not 0'],
    ['expo.modules.ExpoBattery.getBatteryLevelAsync(1)', 'ExpoBattery.getBatteryLevelAsync takes 0 parameters, not 1'],
    ['expo.modules.ExpoCamera.launchScanner({})', 'Nobody stands in for ExpoCamera.launchScanner yet'],
  ]) {
    // The async wrapper turns a fault thrown at once into a rejection, and the empty catch
    // swallows it, so the list of faults is the only place to find it.
    engine.run(`(async () => ${script})().catch(() => {})`);
    await until(() => faults.includes(fault));
  }
  faults.length = 0;
  // `typeof` gives 'undefined' for a name that does not exist, where reading it would throw.
  expect(engine.run('[typeof Iterator, typeof WebAssembly, typeof Intl.Segmenter, typeof expo.modules.NoSuchModule]').join()).toBe(
    'undefined,undefined,undefined,undefined',
  );
});
