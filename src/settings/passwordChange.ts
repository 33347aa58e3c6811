import { sameLogin } from '../core/loginNumber';
import { ProfileApi } from '../data/account/profileApi';
import { CrashReporter } from '../platform/crash';
import { repeatsRequests } from '../platform/network';
import { SessionManager } from '../session/SessionManager';

type Change = { jid: string; current: string; next: string };

/**
 * Gives what changes a password, and gives the server's answer. `adopt` has this device sign in with the new one from then on. With a lost
 * answer nobody knows which of the two holds: whoever tries again with the old one would be refused, and this device for good. Where a
 * request is sent again unnoticed, the refusal can be the answer to the second one.
 */
export const createPasswordChange = (adopt: (password: string) => Promise<void>) => {
  let unsure: string | undefined;
  return async ({ jid, current, next }: Change) => {
    const isSame = sameLogin();
    let reply = await ProfileApi.updatePassword(jid, current, next);
    if (!reply) unsure = next;
    // Whoever may change it from the new one has it.
    if (!reply?.success && (repeatsRequests || unsure === next) && isSame()) {
      const check = await ProfileApi.updatePassword(jid, next, next);
      if (check?.success) reply = check;
    }
    if (!reply?.success || !isSame()) return reply;
    // The session comes back with what is saved by then.
    await adopt(next).catch(CrashReporter.report);
    if (isSame()) SessionManager.forceReconnect();
    return reply;
  };
};
