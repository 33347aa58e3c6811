/*
 * Shows a page that tests a server as soon as it opens and again on request. The hook keeps the
 * result, the log and a run counter; its effect starts `testServer`, which fills the log as it
 * goes and completes with the version. Raising the counter starts the effect anew, and its cleanup
 * silences the run before. The component derives the texts of its rows from that state.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ScrollView, StyleSheet, View } from 'react-native';
import { QM_ERROR_MSG } from '../../core/colors';
import type { ServerEntry } from '../../net/servers';
import { CrashReporter } from '../../platform/crash';
import { useSelect } from '../../store/hooks';
import { copyToClipboard } from '../copyToClipboard';
import { PageHeader } from '../PageHeader';
import { SettingRow } from '../SettingRow';
import { createLog, renderAll, renderShown, type LogEntry } from './diagnosticLog';
import { testServer } from './testServer';

/**
 * Once loading is over, a missing version means that the test failed.
 */
type Result = { loading: boolean; version?: string };

/** The newest test of a server; what earlier ones still find out changes nothing. */
const useConnectionTest = (address: string) => {
  const [result, setResult] = useState<Result>({ loading: true });
  const [log, setLog] = useState<readonly LogEntry[]>([]);
  const [run, setRun] = useState(0);

  useEffect(() => {
    // Belongs to one run of the effect. The old test is not aborted; its log lines and result are
    // merely dropped.
    let isCurrent = true;
    const entries = createLog((lines) => isCurrent && setLog(lines));
    const finish = (version?: string) => isCurrent && setResult({ loading: false, version });
    // An unexpected error is reported and then ends the run like a failed test, so the page does
    // not stay on loading.
    testServer(address, entries).then(finish, (error) => {
      CrashReporter.report(error);
      finish();
    });
    return () => {
      isCurrent = false;
    };
  }, [address, run]);

  // The new counter value is what restarts the effect, since the address stays the same. Result
  // and log are reset with it so that nothing of the last run remains on the page.
  const restart = () => {
    setResult({ loading: true });
    setLog([]);
    setRun(run + 1);
  };
  return { ...result, log, restart };
};

/** Tells whether a server answers, and what support needs to know when it does not. */
export const ConnectionTest = ({ item: { name, address }, onBack }: { item: ServerEntry; onBack: () => void }) => {
  const { t } = useTranslation();
  const theme = useSelect((state) => state.theme);
  const { loading, version, log, restart } = useConnectionTest(address);
  // An empty version text counts as a failure too.
  const failed = !loading && !version;
  // Both the connection row and the version row use this, so they always agree on loading and
  // failure.
  const outcome = (success: string) => {
    if (loading) return t('common:actions:loading');
    return failed ? t('mobile:failed') : success;
  };
  // Copies the error lines as well, which the page itself leaves out.
  const copy = () => copyToClipboard(renderAll(log));

  return (
    <View style={styles.page}>
      <PageHeader title={t('mobile:testConnection')} theme={theme} onBack={onBack} />
      <ScrollView>
        <SettingRow title={t('mobile:nickname')} value={name} />
        <SettingRow title={t('mobile:serverName')} value={address} />
        <SettingRow
          title={t('mobile:connection').trim()}
          value={outcome(t('mobile:successful'))}
          valueStyle={failed && styles.failed}
          button={t('mobile:testConnection')}
          onPress={restart}
        />
        <SettingRow title={t('common:labels:version')} value={outcome(version ?? '')} valueStyle={failed && styles.failed} />
        <SettingRow title={t('mobile:log')} value={renderShown(log)} valueStyle={styles.log} onLongPress={copy} />
      </ScrollView>
    </View>
  );
};

const styles = StyleSheet.create({
  page: { flex: 1 },
  failed: { color: QM_ERROR_MSG },
  log: { fontSize: 13, lineHeight: 19 },
});
