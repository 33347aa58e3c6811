import { sameLogin } from '../../core/loginNumber';
import { locked } from '../../net/database';
import { reviseRequest, type Queued } from '../../net/queue';
import type { Thunk } from '../../store/access';
import { addChatMessages, hideUnsentMessage } from '../chat/actions';
import type { MessageRecord } from '../chat/message';
import { sendMessageAgain, takeBackMessage } from '../chat/outbox';
import type { PublishRecord } from '../files/requests';
import { dropReport, keepReport, sendReportAgain } from '../reports/outbox';
import { CONFLICT, nameOfReport, refusedRequests, type ReportRequest } from '../reports/unsent';
import { setByJid } from '../sets/selectors';
import type { Refused } from './slice';

/** Of a file, of a message, or of both together. */
type Sent = { publish?: { object: PublishRecord }; message?: MessageRecord };

const isReport = (request: Sent | ReportRequest): request is ReportRequest => 'sitrep' in request;

const describe = ({ id, request }: Queued<Sent | ReportRequest>): Refused => {
  const about = { id, reason: request.refusal ?? '' };
  if (isReport(request)) return { ...about, kind: 'report', text: nameOfReport(request), canKeep: true };
  const { publish, message } = request;
  const name = publish?.object.name ?? '';
  if (!message) return { ...about, kind: 'file', text: name, canKeep: true };
  return { ...about, kind: 'message', text: message.body || name, to: message.toAlias, canKeep: !!publish };
};

/** Tells the store what the server has refused. Between two texts of one report its writer chooses elsewhere. */
export const showRefused = (): Thunk<Promise<void>> => async (dispatch) => {
  const isWanted = sameLogin();
  const rows = await locked(refusedRequests);
  if (isWanted()) dispatch({ type: 'SET_REFUSED', refused: rows.filter(({ request }) => request.refusal !== CONFLICT).map(describe) });
};

const isRowOf =
  ({ id }: Refused) =>
  (queued: Queued) =>
    queued.id === id;
const requestOf = async (refused: Refused): Promise<Sent | ReportRequest | undefined> =>
  (await refusedRequests()).find(isRowOf(refused))?.request;

/** The server may take it by now. */
export const sendAgain =
  (refused: Refused): Thunk<Promise<void>> =>
  async (dispatch) => {
    const request = await requestOf(refused);
    if (request && isReport(request)) return dispatch(sendReportAgain(request.sitrep.jid));
    if (request?.message?.id) return dispatch(sendMessageAgain({ ...request.message, pending: true, refused: refused.reason }));
    await reviseRequest(isRowOf(refused), (same) => same);
  };

export const giveUp =
  (refused: Refused): Thunk<Promise<void>> =>
  async (dispatch) => {
    const request = await requestOf(refused);
    if (request && isReport(request)) return dispatch(dropReport({ jid: request.sitrep.jid, pending: !!request.setOpts }));
    if (request?.message?.id) return dispatch(takeBackMessage(request.message));
    await reviseRequest(isRowOf(refused), () => undefined);
  };

/** Sends it to the own workspace, which is always there. A file takes its message along. */
export const keepInWorkspace =
  (refused: Refused): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const request = await requestOf(refused);
    if (!request) return;
    if (isReport(request)) return dispatch(keepReport(request.sitrep.jid));
    const { me } = getState();
    const place = { setJid: me, containerType: 'share', parentNode: setByJid(getState(), me)?.rootNodeId };
    const message = request.message && { ...request.message, to: me };
    if (message) {
      dispatch(hideUnsentMessage(request.message!));
      dispatch(addChatMessages(me, [{ ...message, pending: true }]));
    }
    await reviseRequest(isRowOf(refused), ({ publish }) => ({ publish: { object: { ...publish.object, ...place } }, message }));
  };
