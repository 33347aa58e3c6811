/*
 * Offers two switches for keeping the screen on, always or while charging. The options are read
 * once on mounting; a change shows at once, is then saved, and is taken back if saving fails.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { AwakeOptions } from '../../data/account/screenAwake';
import { CrashReporter } from '../../platform/crash';
import { ScreenAwakeManager } from '../../session/screenAwake';
import { SettingToggle } from '../../ui/SettingToggle';
import { Explanation } from '../Explanation';
import { Page } from '../Page';

/** Whether the screen stays on. */
export const ScreenSettings = ({ onClose }: { onClose: () => void }) => {
  const { t } = useTranslation();
  // Undefined until the options have been read; meanwhile both switches show as loading.
  const [shown, setShown] = useState<AwakeOptions>();

  useEffect(() => {
    ScreenAwakeManager.get().then(setShown, CrashReporter.report);
  }, []);

  const change = (change: Partial<AwakeOptions>) => {
    // Later spreads win: with `onCharge` true, switching `always` on gives true for both. The
    // charging choice is thus kept while its switch is disabled, and holds again afterwards.
    const options = { always: false, onCharge: false, ...shown, ...change };
    setShown(options);
    ScreenAwakeManager.set(options).catch((error) => {
      CrashReporter.report(error);
      // Goes back to the options that were shown when the switch was pressed.
      setShown(shown);
    });
  };
  return (
    <Page label={t('settings:menu:screen')} onPressBack={onClose}>
      <Explanation text={t('common:labels:screenIdle')} />
      <SettingToggle
        label={t('common:labels:screenOnAlways')}
        isEnabled={!!shown?.always}
        loading={!shown}
        toggleSwitch={(always) => change({ always })}
      />
      <SettingToggle
        label={t('common:labels:screenOnWhileCharging')}
        isEnabled={!!shown?.onCharge}
        loading={!shown}
        disabled={shown?.always}
        toggleSwitch={(onCharge) => change({ onCharge })}
      />
    </Page>
  );
};
