import { flashMessage } from '../core/flashMessage';
import { sameLogin } from '../core/loginNumber';
import { removeGroupFilters, toggleActiveGroup } from '../data/sets/actions';
import { failureText, GroupApi } from '../data/sets/requests';
import type { SetRecord } from '../data/sets/types';
import { i18n } from '../i18n';
import { CrashReporter } from '../platform/crash';
import { dispatch, state } from '../store/access';

/** Deletes or archives a set for everybody. Whoever works in it goes to the own workspace. Tells whether the server has done it. */
export const deactivate = async ({ jid, type }: SetRecord, archive: boolean) => {
  const current = sameLogin();
  const { success, reason } = await GroupApi.deactivate(type as 'group' | 'incident', jid, archive).catch((error) => ({
    success: false,
    reason: failureText(error),
  }));
  if (!current()) return false;
  if (!success) {
    flashMessage(reason || i18n.t('common:err:sorrySomethingWrong'));
    return false;
  }
  dispatch(removeGroupFilters(jid)).catch(CrashReporter.report);
  if (state().activeGroups[0] === jid) dispatch(toggleActiveGroup(state().me));
  return true;
};
