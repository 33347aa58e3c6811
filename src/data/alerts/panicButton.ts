import { sameLogin } from '../../core/loginNumber';
import { mapValues, pickBy } from '../../core/utils';
import { untilAnswered } from '../../net/question';
import { reportFault } from '../../net/request';
import type { Thunk } from '../../store/access';
import { setSettings } from '../account/actions';
import { SettingsApi } from '../account/serverApi';
import { asCall, isPossibleCall, type MessageRecord } from '../chat/message';
import { alarmForMissedCalls } from './alarms';
import { EmergencyAlertActions } from './emergencyAlert';

/** By their id. A call that comes while the question is on its way may know better than the answer, and has it asked once more. */
type Calls = Set<string>;
let question: { calls: Calls; isWanted: () => boolean } | undefined;

const askAbout =
  (calls: Calls): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    while (calls.size > 0) {
      const asked = [...calls];
      const { panicButtonEnabled } = await untilAnswered(SettingsApi.settings);
      if (panicButtonEnabled === true) {
        dispatch(setSettings({ panicButtonEnabled }));
        dispatch(EmergencyAlertActions.enable());
        const conversations = mapValues(getState().chat, (messages) => Object.values(messages).filter(isPossibleCall).map(asCall));
        dispatch({ type: 'RECEIVE_MESSAGES', conversations: pickBy(conversations, ({ length }) => length > 0), unread: [] });
        return void dispatch(alarmForMissedCalls(calls));
      }
      asked.forEach((id) => calls.delete(id));
    }
  };

/** Only a connect tells whether there is a panic button. Where it has been switched on since, these are no ordinary messages. */
export const checkPanicButton =
  (messages: MessageRecord[]): Thunk =>
  (dispatch) => {
    const ids = messages.map(({ id }) => id);
    if (question?.isWanted()) return ids.forEach((id) => question!.calls.add(id));
    const mine = { calls: new Set(ids), isWanted: sameLogin() };
    question = mine;
    void dispatch(askAbout(mine.calls))
      .catch(reportFault)
      .finally(() => {
        if (question === mine) question = undefined;
      });
  };
