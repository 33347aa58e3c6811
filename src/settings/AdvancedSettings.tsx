/*
 * Offers the password change, the connection test and the about page of the server. The test takes
 * the place of the whole page until it is left, whereas the password window lies over the rows.
 * The version row builds the address of the about page from the domain in the settings and the
 * current server.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { flashMessage } from '../core/flashMessage';
import { useCurrentServer } from '../data/account/currentServer';
import { CrashReporter } from '../platform/crash';
import { canOpenUrl, openUrl } from '../platform/urls';
import { useSelect } from '../store/hooks';
import { InputListItem } from '../ui/InputListItem';
import { ConnectionTest } from '../ui/connectionTest/ConnectionTest';
import { ChangePassword } from './ChangePassword';
import { Page } from './Page';

/** Tools for the account and the connection. */
export const AdvancedSettings = ({ onPressBack }: { onPressBack: () => void }) => {
  const { t } = useTranslation();
  const server = useCurrentServer();
  const domain = useSelect(({ settings }) => settings.domain);
  // An empty setting also falls back to the default path.
  const aboutPage = useSelect(({ settings }) => settings.aboutPageUrl || '/about');
  const version = useSelect((state) => state.appVersion);
  const [isTesting, setIsTesting] = useState(false);
  const [isChanging, setIsChanging] = useState(false);
  // This early return has to stay below the hooks, since React needs them to run in the same order
  // on every render. The test needs a server to work on, so without one the rows remain.
  if (isTesting && server) return <ConnectionTest item={server} onBack={() => setIsTesting(false)} />;

  // If the server's address is the domain followed by :8443, cutting off the port gives the
  // domain, and the full address with its port is used. If the two differ in more than the port,
  // the bare domain is used.
  const openAboutPage = async () => {
    // The domain has no port, but the server's address may have one.
    const host = server?.address.replace(/:\d+$/, '') === domain ? server?.address : domain;
    const url = `https://${host}${aboutPage}`;
    // An address that the device cannot open ends in a message, while a rejected promise goes to
    // the crash reporter in the row's handler.
    if (await canOpenUrl(url)) await openUrl(url);
    else flashMessage(t('common:err:sorrySomethingWrong'));
  };
  return (
    <Page label={t('settings:menu:advancedTools')} onPressBack={onPressBack}>
      <InputListItem
        label={t('common:actions:changePass')}
        value={t('settings:menu:changePassDesc')}
        updateStateOnChange
        onPress={() => setIsChanging(true)}
      />
      <InputListItem label={t('mobile:connection').trim()} value={server?.name} updateStateOnChange onPress={() => setIsTesting(true)} />
      <InputListItem
        label={t('common:labels:version')}
        value={version}
        updateStateOnChange
        onPress={() => void openAboutPage().catch(CrashReporter.report)}
      />
      <ChangePassword visible={isChanging} onRequestClose={() => setIsChanging(false)} />
    </Page>
  );
};
