import { flashMessage } from '../../core/flashMessage';
import { insist } from '../../core/insist';
import { bareJid } from '../../core/jid';
import { sameLogin } from '../../core/loginNumber';
import { uuid } from '../../core/utils';
import { i18n } from '../../i18n';
import { LocalDatabase } from '../../net/database';
import { ANSWER_TIMEOUT } from '../../net/queue';
import { isRefusal } from '../../net/request';
import { getXmppDate } from '../../net/xmpp/time';
import { Alert } from '../../platform/alert';
import { CrashReporter } from '../../platform/crash';
import { DatabaseModule } from '../../platform/database';
import type { Thunk } from '../../store/access';
import type { MessageRecord } from '../chat/message';
import { ChatApi } from '../chat/requests';
import { EmergencyAlertActions } from './emergencyAlert';
import { createNotification } from './notifications';

/** Calls that the server does not have yet, by their id. They outlive a restart. */
const table = () => LocalDatabase.getTable('callsForHelp');

/** The server's own words are an answer. A page that somebody else has put in its place is none. */
const isAnswer = (error: unknown) => isRefusal(error) && !!error.reason;

const send =
  (call: MessageRecord): Thunk<Promise<void>> =>
  async (dispatch) => {
    const isWanted = sameLogin();
    const account = DatabaseModule.name();
    dispatch(EmergencyAlertActions.callWaits(call.id));
    // Each try carries the time of the press, so that others are alarmed once however many arrive.
    const deliver = (to: string) =>
      insist({ attempt: (signal) => ChatApi.sendMessage({ ...call, to }, ANSWER_TIMEOUT, signal), isAnswer, isWanted });
    const own = bareJid(call.from);
    let refusal: string | undefined;
    try {
      await deliver(call.to).catch((error) => {
        // The set may be gone, or its people may have let the caller go, while there was no connection.
        if (!isAnswer(error) || call.to === own) throw error;
        return deliver(own);
      });
    } catch (error) {
      if (!isAnswer(error)) return;
      refusal = (error as Error & { reason: string }).reason;
    }
    if (DatabaseModule.name() === account) table().delete(call.id).catch(CrashReporter.report);
    dispatch(EmergencyAlertActions.callOver(call.id));
    if (refusal === undefined) flashMessage(i18n.t('emergencyAlert:sent'));
    else Alert.alert(i18n.t('common:msg:failedToSendMessage'), refusal);
  };

/** Calls for help in the active workspace. It waits for nothing, not even for the device to keep it. */
export const callForHelp = (): Thunk => (dispatch, getState) => {
  const { me, myResource, activeGroups } = getState();
  const call: MessageRecord = {
    id: uuid(),
    type: 'emergency',
    to: activeGroups[0],
    from: `${me}/${myResource}`,
    body: ' Emergency Alert',
    delay: getXmppDate(),
  };
  table().set(call.id, call).catch(CrashReporter.report);
  dispatch(send(call)).catch(CrashReporter.report);
  dispatch(createNotification());
  flashMessage(i18n.t('emergencyAlert:sending'));
};

/** Goes on with the calls that a restart or a log-out has interrupted. */
export const resumeCallsForHelp = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const calls = Object.values(await table().getDict<MessageRecord>());
  const { calling } = getState().emergencyAlert;
  for (const call of calls) if (!calling.includes(call.id)) dispatch(send(call)).catch(CrashReporter.report);
};
