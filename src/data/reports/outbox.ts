import { i18n } from '../../i18n';
import { locked, OfflineRequestType, queuedRequests, reviseRequest } from '../../net/queue';
import type { Thunk } from '../../store/access';
import { retractNodes } from '../files/actions';
import { notice } from '../view/notice';
import { CONNECTED_STATES } from '../view/route';
import { getSitrep } from './actions';
import { changeKnown } from './conflicts';
import type { Sitrep } from './slices';
import { findSaved, forgetCopies, published, refusalOf, refusedRequests, type ReportRequest } from './unsent';

/** Shows again the new reports that were written here before a restart or a log-out and have not gone out: they wait, or were refused. */
export const showQueuedReports = (): Thunk<Promise<void>> => async (dispatch) => {
  const names = await published().getDict<string>();
  for (const queued of await queuedRequests()) {
    const { sitrep } = queued.request as ReportRequest;
    if (queued.type !== OfflineRequestType.SITREP || names[sitrep.jid]) continue;
    dispatch({ type: 'SET_SITREP', sitrep: { ...sitrep, files: sitrep.files_added, refused: refusalOf(queued) } });
  }
};

const revise = async (jid: string, change: (request: ReportRequest) => ReportRequest | undefined) => {
  // After the queue has noted the refusal.
  const row = await locked(async () => findSaved(jid, await refusedRequests()));
  if (row) await reviseRequest(({ id }) => id === row.id, change);
  return row?.request;
};

/** The server may take a refused report now: somebody has given me the right, or made room. */
export const sendReportAgain =
  (jid: string): Thunk<Promise<void>> =>
  async (dispatch) => {
    dispatch(changeKnown({ jid, refused: undefined }));
    await revise(jid, (request) => request);
  };

/** Gives up what the server did not take. A report that it has shows as the others see it. */
export const dropReport =
  ({ jid, pending }: Sitrep): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    // Only the server knows what the others see.
    if (!pending && !CONNECTED_STATES.has(getState().authentication.status)) {
      dispatch(notice(i18n.t('common:msg:forbiddenWhileOffline')));
      return;
    }
    const dropped = await revise(jid, () => undefined);
    await forgetCopies(dropped?.sitrep.files_added);
    dispatch(changeKnown({ jid, refused: undefined }));
    if (pending) dispatch(retractNodes([jid]));
    else await dispatch(getSitrep(jid));
  };
