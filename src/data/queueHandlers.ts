import { dispatch } from '../store/access';
import { registerChatQueue } from './chat/queue';
import { registerDrawingQueue } from './drawings/queue';
import { onRefusals } from '../net/queue';
import { CrashReporter } from '../platform/crash';
import { showRefused } from './refused/actions';
import { getSitrep } from './reports/actions';
import { registerReports } from './reports/queue';
import { reportRequests } from './reports/requests';
import { fetchListingsOf } from './sets/loading';
import { registerProfileQueue } from './sets/profileQueue';

export const registerQueueHandlers = () => {
  registerChatQueue();
  registerDrawingQueue();
  registerProfileQueue();
  onRefusals(() => void dispatch(showRefused()).catch(CrashReporter.report));
  const reload = async (jid: string) => {
    await dispatch(getSitrep(jid));
    await dispatch(fetchListingsOf(jid));
  };
  registerReports({ ...reportRequests, reload });
};
