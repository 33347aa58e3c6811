import { i18n } from '../../i18n';
import { OfflineRequestType, queuedRequests, queueRequest } from '../../net/queue';
import type { Thunk } from '../../store/access';
import { hasConnection } from '../account/slices';
import { retractNodes } from '../files/actions';
import { notice } from '../view/notice';
import { getSitrep } from './actions';
import { changeKnown } from './conflicts';
import { newRecord } from './records';
import type { Sitrep } from './slices';
import {
  findSaved,
  forgetCopies,
  nameOfReport,
  published,
  refusalOf,
  refusedRequests,
  reviseRefused,
  untouchedFiles,
  type ReportRequest,
} from './unsent';

/** Shows again the new reports that were written here before a restart or a log-out and have not gone out: they wait, or were refused. */
export const showQueuedReports = (): Thunk<Promise<void>> => async (dispatch) => {
  const names = await published().getDict<string>();
  const all = await queuedRequests();
  const submitted = new Set(all.flatMap(({ type, request }) => (type === OfflineRequestType.SITREP_SUBSTATE ? request.sitrep.jid : [])));
  for (const queued of all) {
    const { sitrep } = queued.request as ReportRequest;
    if (queued.type !== OfflineRequestType.SITREP || names[sitrep.jid]) continue;
    const pendingSubmit = submitted.has(sitrep.jid);
    dispatch({ type: 'SET_SITREP', sitrep: { ...sitrep, files: sitrep.files_added, refused: refusalOf(queued), pendingSubmit } });
  }
};

/** The server may take a refused report now: somebody has given me the right, or made room. */
export const sendReportAgain =
  (jid: string): Thunk<Promise<void>> =>
  async (dispatch) => {
    dispatch(changeKnown({ jid, refused: undefined }));
    await reviseRefused(jid, (request) => request);
  };

/** Takes back what the server did not take. A report that it has shows as the others see it, which only the server knows. */
const takeBack =
  (jid: string, isNew: boolean): Thunk<Promise<void>> =>
  async (dispatch) => {
    await reviseRefused(jid, () => undefined);
    dispatch(changeKnown({ jid, refused: undefined }));
    if (isNew) dispatch(retractNodes([jid]));
    else await dispatch(getSitrep(jid));
  };

const mayTakeBack =
  (isNew: boolean): Thunk<boolean> =>
  (dispatch, getState) => {
    const isPossible = isNew || hasConnection(getState());
    if (!isPossible) dispatch(notice(i18n.t('common:msg:forbiddenWhileOffline')));
    return isPossible;
  };

/** Gives up what the server did not take. */
export const dropReport =
  ({ jid, pending: isNew = false }: Sitrep): Thunk<Promise<void>> =>
  async (dispatch) => {
    if (!dispatch(mayTakeBack(isNew))) return;
    const dropped = await findSaved(jid, await refusedRequests());
    await dispatch(takeBack(jid, isNew));
    await forgetCopies(dropped?.request.sitrep.files_added);
  };

/** Makes a new report in the own workspace of what the server did not take: the place for which it was written may be gone. */
export const keepReport =
  (jid: string): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { request } = (await findSaved(jid, await refusedRequests())) ?? {};
    const isNew = !!request?.setOpts;
    if (!request || !dispatch(mayTakeBack(isNew))) return;
    const { me, users } = getState();
    const { sitrep, former } = request;
    const { data, latitude, longitude, sitreptype, files_added: added = [] } = sitrep;
    const kept = untouchedFiles(former?.files, sitrep).filter(({ unpublished }) => !unpublished);
    const files = { files_added: [...kept, ...added], files_removed: [] };
    const filled = { data: data ?? {}, latitude, longitude, sitreptype: sitreptype ?? '', ...files };
    const node = users[me]?.rootNodeId;
    const report = newRecord(getState(), { name: nameOfReport(request), nodeId: node, owner: me }, filled);
    await queueRequest({ type: OfflineRequestType.SITREP, sitrep: report, setOpts: { set: me, container: 'share', node } });
    dispatch({ type: 'SET_SITREP', sitrep: { ...report, files: filled.files_added } });
    await dispatch(takeBack(jid, isNew));
  };
