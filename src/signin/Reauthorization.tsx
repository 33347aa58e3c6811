import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { useAuth } from '../session/AuthProvider';
import { useSelect } from '../store/hooks';
import { Buttons } from '../ui/Buttons';
import type { PushButtonHandle } from '../ui/PushButton';
import { WarningBox } from '../ui/WarningBox';
import { LoginError } from './LoginError';
import { MainButton, SPINNER_DELAY_MS } from './MainButton';
import { Page } from './Page';
import { usePreLoginCheck } from './usePreLoginCheck';

/** Offers to come back as the last user, or as somebody else. */
export const Reauthorization = () => {
  const { t } = useTranslation();
  const reason = useSelect(({ authentication }) => authentication.reason);
  const { username, waitsForNetwork, reauthorize, switchUser } = useAuth();
  const button = useRef<PushButtonHandle>(null);
  usePreLoginCheck();

  const isLoggingIn = useRef(false);
  const logIn = async () => {
    // Whoever does not want to wait for the network tries again at once.
    if (isLoggingIn.current && !waitsForNetwork) return;
    isLoggingIn.current = true;
    button.current?.spinner(SPINNER_DELAY_MS);
    await reauthorize();
    isLoggingIn.current = false;
    // When it has worked, another page is there.
    button.current?.default();
  };

  return (
    <Page news={waitsForNetwork || reason}>
      <MainButton ref={button} icon="user" text={t('mobile:loginAs', { username })} onPress={logIn} />
      <Buttons.Text title={t('mobile:loginAsSomeone')} onPress={switchUser} />
      {waitsForNetwork ? <WarningBox text={t('common:err:checkConnection')} /> : <LoginError error={reason} />}
    </Page>
  );
};
