import { noop, pickBy } from '../core/utils';
import { fetchTeamList } from '../data/teamLists/fetching';
import { TeamListManager } from '../data/teamLists/manager';
import type { ListedMember, ListedMembers } from '../data/teamLists/members';
import { failureText } from '../data/transfers/failure';
import { action, andClose } from '../data/view/menu';
import { notice } from '../data/view/notice';
import { showModal } from '../data/view/slices';
import { i18n } from '../i18n';
import { CrashReporter } from '../platform/crash';
import { dispatch, type Thunk } from '../store/access';

const { t } = i18n;

const NEXT: Record<string, string | undefined> = {
  member: 'manager-assistant',
  'manager-assistant': 'deleted',
  deleted: 'member',
  none: 'member',
};

/** What a tap makes of somebody; nothing where it takes the person off the list at once. */
export const afterTap = ({ affiliation = 'member' }: ListedMember) => {
  if (!TeamListManager.supportsAffiliations()) return undefined;
  const next = NEXT[affiliation];
  if (!next) CrashReporter.report(new Error(`Unknown team list affiliation: ${affiliation}`));
  return next ?? affiliation;
};

const CHOICES = [
  { label: 'common:actions:promoteToAssistantManager', from: ['member', 'none', 'deleted'], to: 'manager-assistant' },
  { label: 'common:actions:demoteToMember', from: ['manager-assistant'], to: 'member' },
  { label: 'common:actions:promoteToMember', from: ['none', 'deleted'], to: 'member' },
  { label: 'teamList:removeFromGroupIncident', from: ['member', 'manager-assistant', 'deleted'], to: 'none' },
];

/** Offers what can be done with somebody. `set` gets the new affiliation, or nothing to take the person off the list. */
export const showMemberMenu = ({ username, affiliation = 'member' }: ListedMember, set: (affiliation?: string) => void) => {
  const hasAffiliations = TeamListManager.supportsAffiliations();
  const choose = (label: string, next?: string) =>
    action(
      t(label),
      '',
      andClose(() => set(next)),
    );
  const choices = hasAffiliations ? CHOICES.filter(({ from }) => from.includes(affiliation)) : [];
  const showChoices = () => {
    const options = choices.map(({ label, to }) => choose(label, to));
    dispatch(showModal({ type: 'select', label: t('teamList:setTeamListActions'), options }));
    return false;
  };
  const options = [
    choices.length > 0 && action(t('teamList:setTeamListActions'), '', showChoices),
    affiliation in NEXT && affiliation !== 'deleted' && choose('teamList:deleteFromTeamList', hasAffiliations ? 'deleted' : undefined),
  ];
  if (options.some(Boolean)) dispatch(showModal({ type: 'select', label: username ?? '', options }));
};

/** Sends what has been changed since the list was as `stored`. Tells whether it is saved, and the person why it is not. */
export const saveList =
  (jid: string, edited: ListedMembers, stored: ListedMembers): Thunk<Promise<boolean>> =>
  async (thenDispatch, getState) => {
    const left = pickBy(edited, ({ affiliation }) => affiliation !== 'deleted');
    try {
      const isSent = await TeamListManager.saveMembers(jid, left, stored);
      // The server tells of the change, too, but perhaps later than the list is shown again.
      if (isSent) await thenDispatch(fetchTeamList(jid, getState().objects.get(jid)?.modified)).catch(noop);
      return true;
    } catch (error) {
      thenDispatch(notice(failureText(error)));
      return false;
    }
  };
