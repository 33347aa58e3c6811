import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { QM_ERROR_MSG } from '../core/colors';
import { dropReport, sendReportAgain } from '../data/reports/outbox';
import type { Sitrep } from '../data/reports/slices';
import { confirmFirst } from '../data/view/menu';
import { CrashReporter } from '../platform/crash';
import { dispatch } from '../store/access';
import { Buttons } from '../ui/Buttons';
import { centeredRow } from '../ui/styles';
import { InfoCard } from './InfoCard';

type Properties = {
  report: Sitrep;
  /** It is as the others see it again. */
  onDropped: () => void;
};

/** Above a report that the server did not take: why, and what can be done apart from mending it. */
export const RefusedCard = ({ report, onDropped }: Properties) => {
  const { t } = useTranslation();
  const { jid, name = '', refused, pending } = report;
  // Of a report that the others have, only what was written here goes.
  const question = pending ? t('groupManager:deleteObj', { object: name }) : `${name}\n\n${t('deletedGroupsManager:unsavedChanges')}`;
  const drop = () => dispatch(dropReport(report)).then(onDropped).catch(CrashReporter.report);
  return (
    <>
      <InfoCard isUrgent>{[t('chat:state:failed'), refused].filter(Boolean).join('\n')}</InfoCard>
      <View style={styles.actions}>
        <Buttons.Text title={t('common:actions:remove')} color={QM_ERROR_MSG} onPress={() => confirmFirst(question, drop)} />
        <Buttons.Text title={t('common:actions:retry')} onPress={() => void dispatch(sendReportAgain(jid)).catch(CrashReporter.report)} />
      </View>
    </>
  );
};

const styles = StyleSheet.create({ actions: { ...centeredRow, justifyContent: 'flex-end', paddingHorizontal: 10 } });
