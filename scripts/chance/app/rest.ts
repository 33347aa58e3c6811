import { isUserJid } from '../../../src/core/jid';
import { giveUp, sendAgain } from '../../../src/data/refused/actions';
import { refusedRequests } from '../../../src/data/reports/unsent';
import { ServiceRegistry } from '../../../src/data/services';
import { arriving } from '../../../src/data/transfers/queueUpload';
import { myGroups } from '../../../src/data/sets/selectors';
import { State as UploadState } from '../../../src/data/transfers/uploadBundle';
import { queuedRequests } from '../../../src/net/queue';
import { dispatch, state } from '../../../src/store/access';

/** Of the conversations that can still be opened. */
const messages = () =>
  Object.entries(state().chat).flatMap(([jid, conversation]) =>
    isUserJid(jid) || jid in myGroups(state()) ? Object.values(conversation) : [],
  );

const placeholders = () =>
  state()
    .objects.values()
    .filter(({ pending }) => pending);
const uploads = () => state().uploads.tasks.map((id) => ({ id, ...state().uploads.details[id] }));

/** What this phone has still to send, in words. What the server did not take waits for its writer. */
export const whatWaits = async () => {
  const refused = await refusedRequests();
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
  const settled = JSON.stringify([await refusedRequests(), uploads().filter(({ state: progress }) => progress === UploadState.ERROR)]);
  for (const one of state().refused) await dispatch(givesUp ? giveUp(one) : sendAgain(one));
  for (const { id, state: progress } of uploads()) {
    if (progress !== UploadState.ERROR) continue;
    if (givesUp) await ServiceRegistry.Upload.cancel(id);
    else ServiceRegistry.Upload.resume(id);
  }
  return settled;
};
