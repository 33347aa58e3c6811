import groupBy from 'lodash/groupBy';
import isEqual from 'lodash/isEqual';
import pick from 'lodash/pick';
import { flashRefusal } from '../../core/flashMessage';
import { sameLogin } from '../../core/loginNumber';
import { mapValues, pickBy } from '../../core/utils';
import { i18n } from '../../i18n';
import { locked } from '../../net/database';
import { ANSWER_TIMEOUT, OfflineRequestType, queueRequest, registerHandler, type Handler } from '../../net/queue';
import { untilAnswered } from '../../net/question';
import { isRefusal, reportFault } from '../../net/request';
import { createSerial } from '../../platform/serial';
import { dispatch, state } from '../../store/access';
import { ProfileApi } from '../account/profileApi';
import { tellUnkept } from '../transfers/failure';
import { requestProfile } from './itemQuery';
import { profileEdits } from './profileEdits';
import { updateUsers } from './sync';

type Fields = Record<string, unknown>;

/** Whoever tells the server about a profile does so here, or of two choices the older could arrive last. */
export const inTurn = createSerial();

/** Those of these fields that the server has yet to accept, whatever they are by now. */
export const unsentOf = async (jid: string, fields: Fields) => {
  const waiting = await profileEdits().get(jid);
  return pickBy(fields, (_, field) => !!waiting && field in waiting);
};

/** The edits that are done with need not be sent; the others go with the row that they brought. */
export const forgetEdits = (jid: string, isDone: (value: unknown, field: string) => boolean, isOurs: () => boolean) =>
  locked(async () => {
    const waiting = await profileEdits().get(jid);
    if (!waiting || !isOurs()) return;
    const left = pickBy(waiting, (value, field) => !isDone(value, field));
    if (Object.keys(left).length > 0) await profileEdits().set(jid, left);
    else await profileEdits().delete(jid);
  });

/** Nobody else sees what the server has refused, so it goes from this phone too. What has been chosen since stays. */
const showAccepted = async (jid: string, refused: Fields) => {
  const current = sameLogin();
  const accepted: Fields | undefined = await untilAnswered(() => requestProfile(jid));
  if (!accepted || !current()) return;
  const shown: Fields = { ...state().users[jid] };
  const wrong = pickBy(refused, (value, field) => isEqual(value, shown[field]));
  dispatch(updateUsers({ [jid]: { jid, ...mapValues(wrong, (_, field) => accepted[field]) } }));
};

const requests = { sendProfile: ProfileApi.sendProfile };

/** What people call a field, where it has another name. Those with one name mean nothing without each other. */
const LABELS: Record<string, string | undefined> = {
  prefUnits: 'preferredUnits',
  latitude: 'homeLocation',
  longitude: 'homeLocation',
  resolution: 'homeLocation',
};
const labelOf = (field: string) => LABELS[field] ?? field;

type Refusal = { fields: Fields; reason?: string };

const tellRefusals = (refusals: Refusal[]) => {
  const names = refusals.map(({ fields }) => i18n.t(`common:labels:${labelOf(Object.keys(fields)[0])}`));
  const reasons = new Set(refusals.flatMap(({ reason }) => reason ?? []));
  flashRefusal(i18n.t('common:err:updateFail', { name: names.join(', ') }), [...reasons].join('\n'));
};

const send = async (jid: string, { sendProfile }: typeof requests, isOurs: () => boolean) => {
  const current = sameLogin();
  const waiting: Fields | undefined = await profileEdits().get(jid);
  if (!waiting || !isOurs()) return;
  const forget = (done: Fields) => forgetEdits(jid, (value, field) => isEqual(value, done[field]), isOurs);
  /** Gives what the server does not want. It refuses all that comes together, so that is then sent one by one. */
  const tell = async (fields: Fields): Promise<Refusal[]> => {
    try {
      await sendProfile(jid, fields, ANSWER_TIMEOUT);
    } catch (error) {
      if (!isRefusal(error) || !current()) throw error;
      const choices = Object.values(groupBy(Object.keys(fields), labelOf));
      if (choices.length === 1) return [{ fields, reason: error.reason }];
      const refusals: Refusal[] = [];
      for (const choice of choices) refusals.push(...(await tell(pick(fields, choice))));
      return refusals;
    }
    await forget(fields);
    return [];
  };
  const refusals = await tell(waiting);
  if (refusals.length === 0) return;
  const refused: Fields = Object.assign({}, ...refusals.map(({ fields }) => fields));
  // Or every later edit would be refused with them.
  await forget(refused);
  showAccepted(jid, refused).catch(reportFault);
  tellRefusals(refusals);
};

let isTelling = false;

/**
 * Gives the server's answer to an edit, or nothing when there is none. The app may end before that, or somebody sign out: so the edit
 * lies in the queue already, and goes from there once it is forgotten.
 */
export const tellNow = async (jid: string, props: Fields) => {
  isTelling = true;
  try {
    // Once the server has it, nobody misses the note.
    let unkept: unknown;
    await queueRequest({ type: OfflineRequestType.PROFILE_UPDATE, data: { jid, props } }).catch((error) => (unkept = error));
    const reply = await ProfileApi.updateProfile(jid, props);
    if (unkept && !reply) tellUnkept(unkept);
    return reply;
  } finally {
    isTelling = false;
  }
};

const profiles: Handler<{ data: { jid: string; props: Fields } }, typeof requests> = {
  requests,
  // Others need not wait for an answer that comes by another way.
  isReady: () => !isTelling,
  about: ({ data }) => `profile ${data.jid}`,
  admit: async (request) => {
    const { jid, props } = request.data;
    await profileEdits().set(jid, { ...(await profileEdits().get(jid)), ...props });
    return request;
  },
  process: ({ data: { jid } }, ask, isOurs) => inTurn(() => send(jid, ask, isOurs)),
};

export const registerProfileQueue = () => registerHandler(OfflineRequestType.PROFILE_UPDATE, profiles);
