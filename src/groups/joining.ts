import { flashMessage } from '../core/flashMessage';
import { sameLogin } from '../core/loginNumber';
import { pickBy } from '../core/utils';
import { requestItems } from '../data/sets/itemQuery';
import { GroupApi } from '../data/sets/requests';
import type { SetMap, SetRecord } from '../data/sets/types';
import type { ModalOption } from '../data/view/modalMetadata';
import { showModal } from '../data/view/slices';
import { i18n } from '../i18n';
import { objectTypeIcon } from '../icons/choice';
import { dispatch, state } from '../store/access';
import { changeMyPlace } from './myPlace';
import groupSort from './sort';

const { t } = i18n;
type Kind = 'group' | 'incident';

/** Offers to accept or decline an invitation. `onAccepted` is called when the server has taken me in. */
export const showInvitation = ({ jid, name, type }: SetRecord, onAccepted: () => void) => {
  const answer = async (action: 'accept' | 'decline') => {
    const current = sameLogin();
    try {
      await GroupApi.updateInviteRequest(type as Kind, jid, action);
    } catch {
      if (current()) flashMessage(t('common:err:sorrySomethingWrong'));
      return;
    }
    if (action === 'accept' && current()) onAccepted();
  };
  const option = (text: string, onSelect?: () => void): ModalOption => ({ text, noIcon: true, onSelect: () => (onSelect?.(), true) });
  const options = [
    option(t('common:actions:accept'), () => void answer('accept')),
    option(t('common:actions:decline'), () => void answer('decline')),
    option(t('common:actions:dismiss')),
  ];
  dispatch(showModal({ type: 'select', label: t('common:labels:invitationTo', { name }), options }));
};

const join = async (set: SetRecord) => {
  const current = sameLogin();
  try {
    await changeMyPlace(set, [{ affiliation: 'manager-assistant', members: [state().me] }], false);
  } catch {
    if (current()) flashMessage(t('mobile:joinErrorOccurred'));
  }
};

const offer = (options: ModalOption[]) =>
  dispatch(showModal({ type: 'select', label: t('common:labels:groupsIncidents'), hasSearch: true, options }));

/** Lists the sets of my department that I can join. Groups of an incident come with it. */
export const showJoinDialog = async () => {
  offer([{ text: t('common:actions:loading'), noIcon: true, disabled: true }]);
  const { defaultDept } = state();
  const current = sameLogin();
  try {
    const { groups, incidents } = await requestItems({ [defaultDept]: { groups: 1, incidents: 1 } });
    if (!current()) return;
    const others = pickBy<SetRecord>({ ...groups, ...incidents } as SetMap, ({ active, myAffiliation, incident }) => {
      return active && myAffiliation === 'none' && !incident;
    });
    const option = (set: SetRecord): ModalOption => ({
      text: set.alias || set.name,
      value: set.jid,
      icon: objectTypeIcon(set),
      noIcon: true,
      onSelect: () => {
        void join(set);
        return true;
      },
    });
    offer(groupSort(others).map(option));
  } catch {
    if (current()) flashMessage(t('common:err:sorrySomethingWrong'));
  }
};
