import { flashRefusal } from '../core/flashMessage';
import { getDisplayName } from '../core/jid';
import { noop } from '../core/utils';
import { mayDo } from '../data/rights/mayDo';
import { isAsync } from '../data/sets/asyncEndpoints';
import type { Reply } from '../data/sets/requests';
import { myGroups, setByJid } from '../data/sets/selectors';
import groupSort from '../data/sets/sort';
import { getTeamList } from '../data/teamLists/fetching';
import { applyTeamListAndWait } from '../data/teamLists/requests';
import { failureText } from '../data/transfers/failure';
import { confirmFirst } from '../data/view/menu';
import type { ModalOption } from '../data/view/modalMetadata';
import { notice } from '../data/view/notice';
import { showModal } from '../data/view/slices';
import { i18n } from '../i18n';
import { objectIcon } from '../icons/choice';
import { dispatch, state, type Thunk } from '../store/access';

const { t } = i18n;

const nameOf = (jid: string) => {
  const set = setByJid(state(), jid);
  return set ? set.alias || set.name || '' : jid;
};

/** Asks to which group or incident a list is to be applied. */
export const chooseSet = (teamListName: string, apply: (set: string) => unknown) => {
  const current = state();
  const options = groupSort(myGroups(current)).flatMap((set): ModalOption[] => {
    const disabled = !mayDo(current, set, 'manage_membership');
    // An incident stands there for the groups below it.
    if (disabled && set.type !== 'incident') return [];
    const groupName = nameOf(set.jid);
    return [
      {
        text: groupName,
        icon: objectIcon(set),
        isChild: set.child,
        noIcon: true,
        disabled,
        onSelect: () => confirmFirst(t('teamList:applyPrompt', { teamListName, groupName }), () => apply(set.jid)),
      },
    ];
  });
  const nothing = { text: t('common:labels:na'), noIcon: true, onSelect: () => true };
  const label = t('common:actions:applyNoun', { noun: t('common:labels:teamList') });
  dispatch(showModal({ type: 'select', label, options: options.length > 0 ? options : [nothing], hasSearch: options.length > 8 }));
};

/** A set and those whom it did not take, in words. */
export type Refused = { name: string; users: string };
/** The screen from which a list is applied. */
export type ApplyHost = { isOpen: () => boolean; show: (refused: Refused) => void };

/** A failed task of the server is a record, anything else an error. */
const reasonOf = (failure: Reply) => (failure instanceof Error ? failureText(failure) : failure.reason);

/** Puts the people of a list into a set. Whoever has left the screen is still told what has not been done. */
export const applyTo =
  (set: string, list: { jid: string; name: string }, { isOpen, show }: ApplyHost): Thunk<Promise<void>> =>
  async (thenDispatch, getState) => {
    let refused: string[];
    try {
      refused = (await applyTeamListAndWait(list.jid, set, isAsync('ApplyTeamList'))).not_permitted_users ?? [];
    } catch (failure) {
      getState();
      return flashRefusal(t('teamListManager:error:failedToApply'), reasonOf(failure as Reply));
    }
    thenDispatch(notice(t('teamList:applySuccess', { name: list.name })));
    if (refused.length === 0) return;
    // Their names stand in the list, which the files tab has not opened.
    await thenDispatch(getTeamList(list.jid)).catch(noop);
    const { users, teamLists } = getState();
    const names = refused.map((jid) => {
      const person = users[jid] ?? teamLists[list.jid]?.data?.find((member) => member.jid === jid);
      return getDisplayName(person ?? { name: jid });
    });
    const outcome = { name: nameOf(set), users: names.join(', ') };
    if (isOpen()) show(outcome);
    else thenDispatch(notice(t('common:err:usersNotAdded', outcome)));
  };
