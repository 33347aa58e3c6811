import { pickBy } from '../core/utils';
import { requestItems } from '../data/sets/itemQuery';
import { GroupApi } from '../data/sets/requests';
import type { SetMap, SetRecord } from '../data/sets/types';
import { clearNewGroups } from '../data/sets/workspace';
import { andClose } from '../data/view/menu';
import type { ModalOption } from '../data/view/modalMetadata';
import { notice } from '../data/view/notice';
import { hideModal, showModal } from '../data/view/slices';
import { slowWork } from '../data/view/slowWork';
import { i18n } from '../i18n';
import { objectTypeIcon } from '../icons/choice';
import { dispatch, type Thunk } from '../store/access';
import { changeMyPlace } from './myPlace';
import groupSort from '../data/sets/sort';

const { t } = i18n;
type Kind = 'group' | 'incident';

/** Offers to accept or decline an invitation. `onAccepted` is called when the server has taken me in. */
export const showInvitation = ({ jid, name, type }: SetRecord, onAccepted: () => void) => {
  const answer =
    (action: 'accept' | 'decline'): Thunk<Promise<void>> =>
    async (dispatch) => {
      try {
        await slowWork.follow(() => GroupApi.updateInviteRequest(type as Kind, jid, action));
      } catch {
        dispatch(notice(t('common:err:sorrySomethingWrong')));
        return;
      }
      if (action === 'accept') dispatch(onAccepted);
    };
  const option = (text: string, onSelect?: () => void): ModalOption => ({ text, noIcon: true, onSelect: () => (onSelect?.(), true) });
  const options = [
    option(t('common:actions:accept'), () => void dispatch(answer('accept'))),
    option(t('common:actions:decline'), () => void dispatch(answer('decline'))),
    option(t('common:actions:dismiss')),
  ];
  dispatch(clearNewGroups([jid]));
  dispatch(showModal({ type: 'select', label: t('common:labels:invitationTo', { name }), options }));
};

const join =
  (set: SetRecord): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    try {
      await changeMyPlace(set, [{ affiliation: 'manager-assistant', members: [getState().me] }], false);
    } catch {
      dispatch(notice(t('mobile:joinErrorOccurred')));
    }
  };

const offer = (options: ModalOption[]) =>
  showModal({ type: 'select', label: t('common:labels:groupsIncidents'), hasSearch: true, options });

/** Lists the sets of my department that I can join. Groups of an incident come with it. */
export const showJoinDialog = (): Thunk<Promise<void>> => async (dispatch, getState) => {
  const waiting = offer([{ text: t('common:actions:loading'), noIcon: true, disabled: true }]);
  dispatch(waiting);
  // What has been opened since stays.
  const isWaiting = () => getState().modalMetadata === waiting.metadata;
  try {
    const { groups, incidents } = await requestItems({ [getState().defaultDept]: { groups: 1, incidents: 1 } });
    const others = pickBy<SetRecord>({ ...groups, ...incidents } as SetMap, ({ active, myAffiliation, incident }) => {
      return active && myAffiliation === 'none' && !incident;
    });
    const option = (set: SetRecord): ModalOption => ({
      text: set.alias || set.name,
      value: set.jid,
      icon: objectTypeIcon(set),
      noIcon: true,
      onSelect: andClose(() => dispatch(join(set))),
    });
    if (isWaiting()) dispatch(offer(groupSort(others).map(option)));
  } catch {
    if (isWaiting()) dispatch(hideModal());
    dispatch(notice(t('common:err:sorrySomethingWrong')));
  }
};
