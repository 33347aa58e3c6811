import type { TFunction } from 'i18next';
import { StyleSheet, Text, View } from 'react-native';
import { PENDING, QM_ERROR_MSG, QM_LIGHT_GREEN } from '../core/colors';
import { hasConnection } from '../data/account/slices';
import { attachmentJid } from '../data/chat/message';
import { sendMessageAgain, takeBackMessage, uploadOf } from '../data/chat/outbox';
import type { StoredMessage } from '../data/chat/slices';
import { State } from '../data/transfers/uploadBundle';
import { confirmFirst } from '../data/view/menu';
import { CrashReporter } from '../platform/crash';
import { dispatch, type Thunk } from '../store/access';
import { useSelect } from '../store/hooks';
import { centeredRow, font } from '../ui/styles';
import { Touch } from '../ui/Touch';
import type { Row } from './rows';

type Properties = { row: Row; t: TFunction };

const Waiting = ({ row: { message, file }, t }: Properties) => {
  const isConnected = useSelect(hasConnection);
  const waitsForFile = message.attachment && !file && !attachmentJid(message);
  // Who reads that it waits may close the app.
  const isSending = message.unsaved || (isConnected && !waitsForFile);
  const key = isSending ? 'chat:state:sending' : waitsForFile ? 'mobile:uploadPending' : 'common:labels:pending';
  return <Text style={styles.waiting}>{t(key)}</Text>;
};

const run = (work: Thunk<Promise<void>>) => void dispatch(work).catch(CrashReporter.report);

const Action = ({ label, color, onPress }: { label: string; color: string; onPress: () => void }) => (
  <Touch onPress={onPress} style={styles.action}>
    <Text style={[styles.label, { color }]}>{label}</Text>
  </Touch>
);

/** Its file may have failed before the message was sent. Without a network an upload fails, and goes on by itself with the next one. */
const useFailure = (message: StoredMessage, t: TFunction) => {
  const { refused, error } = message;
  const upload = useSelect(({ uploads }) => uploads.details[uploadOf(message) ?? '']);
  const isConnected = useSelect(hasConnection);
  const hasStopped = upload?.state === State.ERROR && isConnected;
  if (refused === undefined && !(upload ? hasStopped : error)) return undefined;
  const names = { action: t('common:actions:upload'), type: t('common:nouns:file'), filename: error?.filename ?? upload?.name };
  return {
    why: [upload || error ? t('common:err:fileSystemFailure', names) : t('chat:state:failed'), refused || upload?.reason],
    canGoOn: refused !== undefined || !!upload,
  };
};

/** Below a message of mine that the others do not have: whether it waits, or why it failed and what can be done. */
export const MessageState = ({ row, t }: Properties) => {
  const { message } = row;
  const failure = useFailure(message, t);
  if (!failure) return <Waiting row={row} t={t} />;
  // Its words and photo exist nowhere else, and "Retry" lies beside the button.
  const remove = () => {
    const label = t('groupManager:deleteObj', { object: t('notification:types:message') });
    confirmFirst(label, () => run(takeBackMessage(message)));
  };
  return (
    <>
      <Text style={styles.failed}>{failure.why.filter(Boolean).join('\n')}</Text>
      <View style={styles.actions}>
        <Action label={t('common:actions:remove')} color={QM_ERROR_MSG} onPress={remove} />
        {failure.canGoOn && (
          <Action label={t('common:actions:retry')} color={QM_LIGHT_GREEN} onPress={() => run(sendMessageAgain(message))} />
        )}
      </View>
    </>
  );
};

const styles = StyleSheet.create({
  waiting: { marginTop: 4, color: PENDING, ...font.ITALIC, fontSize: 14 },
  failed: { marginTop: 4, color: QM_ERROR_MSG, ...font.BOLD, fontSize: 14 },
  actions: { ...centeredRow, gap: 8 },
  action: { justifyContent: 'center', minHeight: 44, paddingHorizontal: 12 },
  label: { ...font.BOLD, fontSize: 16 },
});
