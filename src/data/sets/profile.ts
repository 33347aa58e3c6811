import { sameLogin } from '../../core/loginNumber';
import { pickBy } from '../../core/utils';
import { OfflineRequestType, queueRequest } from '../../net/queue';
import { CrashReporter } from '../../platform/crash';
import type { Thunk } from '../../store/access';
import { ProfileApi } from '../account/profileApi';
import { forgetEdits, inTurn, unsentOf } from './profileQueue';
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
      const reply = await ProfileApi.updateProfile(jid, sent);
      if (!current()) return undefined;
      const kept = reply?.success
        ? forgetEdits(jid, (_, field) => field in fields, current)
        : queueRequest({ type: OfflineRequestType.PROFILE_UPDATE, data: { jid, props: sent } });
      // Before the next in turn: the queue would send what has just been overtaken.
      await kept.catch(CrashReporter.report);
      return reply;
    });
  };
