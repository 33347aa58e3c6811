import { sendMessageAgain, takeBackMessage } from '../../../src/data/chat/outbox';
import { getSitrep } from '../../../src/data/reports/actions';
import { dropReport, sendReportAgain } from '../../../src/data/reports/outbox';
import { ServiceRegistry } from '../../../src/data/services';
import { arriving } from '../../../src/data/transfers/queueUpload';
import { State as UploadState } from '../../../src/data/transfers/uploadBundle';
import { queuedRequests } from '../../../src/net/queue';
import { dispatch, state } from '../../../src/store/access';

const messages = () => Object.values(state().chat).flatMap((conversation) => Object.values(conversation));

const placeholders = () =>
  state()
    .objects.values()
    .filter(({ pending }) => pending);
const uploads = () => state().uploads.tasks.map((id) => ({ id, ...state().uploads.details[id] }));

/** What this phone has still to send, in words. What the server did not take waits for its writer. */
export const whatWaits = async () => {
  const refused = (await queuedRequests()).filter(({ request }) => request.refusal !== undefined);
  const isRefused = (text: string) => refused.some(({ request }) => JSON.stringify(request).includes(text));
  return [
    ...(await queuedRequests()).flatMap((row) => (row.request.refusal === undefined ? `${row.type} ${JSON.stringify(row.request)}` : [])),
    ...uploads().flatMap((upload) => (isRefused(upload.id) ? [] : `upload ${JSON.stringify(upload)}`)),
    ...[...arriving].map((id) => `file ${id}`),
    ...state().emergencyAlert.calling.map((id) => `call for help ${id}`),
    ...messages().flatMap((message) => (message.pending && message.refused === undefined ? `message "${message.body}"` : [])),
    ...placeholders().flatMap(({ jid, name }) => (isRefused(jid) ? [] : `placeholder "${name}"`)),
  ];
};

/** Somebody sees what the server did not take, and has it sent again, or gives it up. Gives what that was. */
export const settleRefused = async (givesUp: boolean) => {
  const settled: string[] = [];
  for (const message of messages()) {
    if (message.refused === undefined && !message.error) continue;
    settled.push(message.body);
    await dispatch(givesUp ? takeBackMessage(message) : sendMessageAgain(message));
  }
  // After a restart it takes an opening to see that changes of a report have been refused.
  for (const { request } of await queuedRequests()) {
    const jid = 'sitrep' in request ? request.sitrep.jid : '';
    if (request.refusal !== undefined && jid.includes('@')) await dispatch(getSitrep(jid));
  }
  for (const report of Object.values(state().sitreps)) {
    if (report.refused === undefined) continue;
    settled.push(JSON.stringify(report));
    await dispatch(givesUp ? dropReport(report) : sendReportAgain(report.jid));
  }
  for (const { id, name = '', state: progress } of uploads()) {
    if (progress !== UploadState.ERROR) continue;
    settled.push(name);
    if (givesUp) await ServiceRegistry.Upload.cancel(id);
    else ServiceRegistry.Upload.resume(id);
  }
  return settled;
};
