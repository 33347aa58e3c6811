import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, View } from 'react-native';
import { QM_ERROR_MSG, QM_GREEN } from '../core/colors';
import { flashMessage } from '../core/flashMessage';
import { testConnection } from '../data/account/actions';
import { useCurrentServer } from '../data/account/currentServer';
import { forgetAllOpened } from '../data/files/folders';
import { setRoute } from '../data/view/navigation';
import { ROUTES, routeTo } from '../data/view/route';
import { deviceModel } from '../platform/device';
import { openUrl } from '../platform/urls';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';
import { PageHeader } from '../ui/PageHeader';
import { SelectModal } from '../ui/SelectModal';
import { NetworkSecurity } from './NetworkSecurity';
import { SettingRow } from '../ui/SettingRow';
import { getIPSettings } from './ipSettings';

/** Whether the server answers as one of ours; nothing until that is known. */
const useServerCheck = (address: string) => {
  const [works, setWorks] = useState<boolean>();
  const [run, setRun] = useState(0);
  useEffect(() => {
    let isCurrent = true;
    const finish = (version?: string) => isCurrent && setWorks(!!version);
    if (address) testConnection(address).then(finish, () => finish());
    return () => {
      isCurrent = false;
    };
  }, [address, run]);

  const checkAgain = () => {
    setWorks(undefined);
    setRun(run + 1);
  };
  return { works, checkAgain };
};

const ClearCache = ({ onClose }: { onClose: () => void }) => {
  const { t } = useTranslation();
  const theme = useSelect((state) => state.theme);
  const clear = async () => {
    const success = await forgetAllOpened().catch(() => false);
    flashMessage(t(success ? 'mobile:cacheCleared' : 'mobile:somthWrongClearingCache'));
    if (success) onClose();
  };
  return <SelectModal prompt={t('mobile:clearCacheQuestion')} theme={theme} onSubmit={clear} onRequestClose={onClose} />;
};

/** What can be set, and found out, before anybody has signed in. */
export const LoginSettings = () => {
  const { t } = useTranslation();
  const theme = useSelect((state) => state.theme);
  const id = useSelect(({ server }) => server ?? '');
  const localIP = useSelect(({ settings }) => settings.localIP);
  const aboutPage = useSelect(({ settings }) => settings.aboutPageUrl || 'about');
  const version = useSelect(({ appVersion }) => appVersion);
  const { name, address = '' } = useCurrentServer() ?? {};
  const { works, checkAgain } = useServerCheck(address);
  const [view, setView] = useState<'list' | 'certificate' | 'clearCache'>('list');
  const hasServer = address.trim() !== '';

  useEffect(() => {
    void getIPSettings();
  }, []);
  useEffect(() => {
    if (!hasServer) dispatch(setRoute(ROUTES.servers));
  }, [hasServer]);

  const closeCertificate = () => {
    setView('list');
    checkAgain();
  };
  if (view === 'certificate') return <NetworkSecurity onBack={closeCertificate} />;
  if (view === 'clearCache') return <ClearCache onClose={() => setView('list')} />;

  const openAboutPage = () =>
    openUrl(`https://${address}/${aboutPage.replace(/^\/+/, '')}`).catch(() => flashMessage(t('common:err:sorrySomethingWrong')));
  const outcome = works ? { text: t('mobile:successful'), color: QM_GREEN } : { text: t('mobile:failed'), color: QM_ERROR_MSG };
  return (
    <View style={styles.page}>
      <PageHeader title={t('mobile:settings')} theme={theme} onBack={() => dispatch(setRoute(ROUTES.login))} />
      <ScrollView>
        <SettingRow
          title={t('mobile:server')}
          value={name}
          button={t('common:actions:edit')}
          onPress={() => dispatch(setRoute(ROUTES.servers))}
        />
        <SettingRow
          title={t('mobile:securityCertificate')}
          value={t('mobile:securityCertificateDescription')}
          valueStyle={{ color: theme.textColor.SECONDARY }}
          button={t('common:actions:view')}
          onPress={() => setView('certificate')}
        />
        <SettingRow
          title={t('mobile:connection').trim()}
          value={works === undefined ? t('common:actions:loading') : outcome.text}
          valueStyle={works !== undefined && { color: outcome.color }}
          button={t('mobile:testConnection')}
          onPress={() => dispatch(setRoute(routeTo(ROUTES.servers, [id])))}
        />
        <SettingRow title={t('mobile:deviceModel')} value={deviceModel} />
        <SettingRow title={t('mobile:deviceIpAddress')} value={localIP} />
        <SettingRow title={t('common:labels:version')} value={version} button={t('common:labels:about')} onPress={openAboutPage} />
        <SettingRow title={t('mobile:cache')} button={t('mobile:clearCache')} onPress={() => setView('clearCache')} />
      </ScrollView>
    </View>
  );
};

const styles = StyleSheet.create({ page: { flex: 1 } });
