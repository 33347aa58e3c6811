/*
 * Lets the last user log in again with one button, or switch to another user with a second one.
 * What the session reports and the presses still running here decide together whether the main
 * button spins. While the network is awaited, a warning about the connection takes the place of
 * the log-in error.
 */
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useAuth } from '../session/AuthProvider';
import { useSelect } from '../store/hooks';
import { Buttons } from '../ui/Buttons';
import type { PushButtonHandle } from '../ui/PushButton';
import { WarningBox } from '../ui/WarningBox';
import { LoginError } from './LoginError';
import { MainButton, SPINNER_DELAY_MS } from './MainButton';
import { NewServer } from './NewServer';
import { Page } from './Page';
import { usePreLoginCheck } from './usePreLoginCheck';

/** Offers to come back as the last user, or as somebody else. */
export const Reauthorization = () => {
  const { t } = useTranslation();
  const reason = useSelect(({ authentication }) => authentication.reason);
  const { username, waitsForNetwork, logsInAgain, reauthorize, switchUser } = useAuth();
  const button = useRef<PushButtonHandle>(null);
  usePreLoginCheck();

  const [presses, setPresses] = useState(0);
  const isLoggingIn = logsInAgain || presses > 0;
  useEffect(() => {
    // The cleanup needs this very handle, and the ref may already be empty when it runs.
    const shown = button.current;
    if (!isLoggingIn || !shown) return;
    shown.spinner(SPINNER_DELAY_MS);
    // When it has worked, another page is there.
    return shown.default;
  }, [isLoggingIn]);

  const logIn = async () => {
    // Whoever does not want to wait for the network tries again at once.
    if (presses > 0 && !waitsForNetwork) return;
    // A count, not a flag, because presses can overlap while the network is awaited. With two
    // running it goes 1, 2, 1, 0, and the spinner stays until the last has ended.
    setPresses((count) => count + 1);
    await reauthorize();
    setPresses((count) => count - 1);
  };

  return (
    <Page news={waitsForNetwork || reason}>
      <MainButton ref={button} icon="user" text={t('mobile:loginAs', { username })} onPress={logIn} />
      <NewServer />
      <Buttons.Text title={t('mobile:loginAsSomeone')} onPress={switchUser} />
      {waitsForNetwork ? <WarningBox text={t('common:err:checkConnection')} /> : <LoginError error={reason} />}
    </Page>
  );
};
