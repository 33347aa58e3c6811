import { i18n } from '../../i18n';
import { OfflineRequestType, queuedRequests } from '../../net/queue';
import type { Thunk } from '../../store/access';
import { hasConnection } from '../account/slices';
import { retractNodes } from '../files/actions';
import { notice } from '../view/notice';
import { getSitrep } from './actions';
import { changeKnown } from './conflicts';
import type { Sitrep } from './slices';
import { forgetCopies, published, refusalOf, reviseRefused, type ReportRequest } from './unsent';

/** Shows again the new reports that were written here before a restart or a log-out and have not gone out: they wait, or were refused. */
export const showQueuedReports = (): Thunk<Promise<void>> => async (dispatch) => {
  const names = await published().getDict<string>();
  for (const queued of await queuedRequests()) {
    const { sitrep } = queued.request as ReportRequest;
    if (queued.type !== OfflineRequestType.SITREP || names[sitrep.jid]) continue;
    dispatch({ type: 'SET_SITREP', sitrep: { ...sitrep, files: sitrep.files_added, refused: refusalOf(queued) } });
  }
};

/** The server may take a refused report now: somebody has given me the right, or made room. */
export const sendReportAgain =
  (jid: string): Thunk<Promise<void>> =>
  async (dispatch) => {
    dispatch(changeKnown({ jid, refused: undefined }));
    await reviseRefused(jid, (request) => request);
  };

/** Gives up what the server did not take. A report that it has shows as the others see it. */
export const dropReport =
  ({ jid, pending }: Sitrep): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    // Only the server knows what the others see.
    if (!pending && !hasConnection(getState())) {
      dispatch(notice(i18n.t('common:msg:forbiddenWhileOffline')));
      return;
    }
    const dropped = await reviseRefused(jid, () => undefined);
    await forgetCopies(dropped?.sitrep.files_added);
    dispatch(changeKnown({ jid, refused: undefined }));
    if (pending) dispatch(retractNodes([jid]));
    else await dispatch(getSitrep(jid));
  };
