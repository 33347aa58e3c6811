import { sameLogin } from '../../core/loginNumber';
import { pickBy } from '../../core/utils';
import { i18n } from '../../i18n';
import { startQueue } from '../../net/queue';
import { CrashReporter } from '../../platform/crash';
import type { Thunk } from '../../store/access';
import { ProfileApi } from '../account/profileApi';
import { refusalText } from '../transfers/failure';
import { notice } from '../view/notice';
import { forgetEdits, inTurn, tellNow, unsentOf } from './profileQueue';
import { setByJid } from './selectors';
import { updateUsers } from './sync';
import type { SetRecord } from './types';

type Reply = { success: boolean; reason?: string };

/**
 * Changes a profile on the server, and gives its answer, or nothing when there is none. What I tell about myself shows at once
 * and is sent until the server has answered; any other set changes when the server says so.
 */
export const updateProfile =
  (jid: string, fields: Partial<SetRecord>): Thunk<Promise<Reply | undefined>> =>
  async (dispatch, getState) => {
    const set = setByJid(getState(), jid);
    const changed = pickBy(fields, (value, field) => !set || value !== set[field as keyof SetRecord]);
    if (set?.type !== 'user') return ProfileApi.updateProfile(jid, changed);
    const current = sameLogin();
    dispatch(updateUsers({ [jid]: changed }));
    return inTurn(async () => {
      // The next account's session would send it.
      if (!current()) return undefined;
      // What shows here already may not have reached the server, or something older waits for it.
      const sent = { ...changed, ...(await unsentOf(jid, fields)) };
      const reply = await tellNow(jid, sent);
      if (!current()) return undefined;
      // Before the next in turn: the queue would send what has just been overtaken.
      if (reply?.success) await forgetEdits(jid, (_, field) => field in fields, current).catch(CrashReporter.report);
      startQueue();
      return reply;
    });
  };

/** Where a set is at home, for everybody. Tells the person whether it has been kept. */
export const saveHome =
  (jid: string, place: { longitude: number; latitude: number; resolution?: number }): Thunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    const reply = await dispatch(updateProfile(jid, place));
    // My own goes out later.
    if (!reply && setByJid(getState(), jid)?.type === 'user') return true;
    const done = i18n.t('common:msg:updateSuccess', { name: i18n.t('common:labels:homeLocation') });
    const failure = reply ? refusalText(reply) : i18n.t('common:err:checkConnection');
    dispatch(notice(reply?.success ? done : failure));
    return !!reply?.success;
  };
