/*
 * Opens the menu of a set and does the work behind several of its entries. The store is read once
 * when the menu opens, and the rights found there decide which entries are put in. An SMS goes
 * from an input window through a question about the status update to the request, and a failure
 * leads back to the input. The SMS windows and the properties return false to their caller, while
 * leaving, filtering and sending are wrapped in andClose.
 */
import { getAlias } from '../core/alias';
import { QM_GREEN } from '../core/colors';
import { formatStamp, readDate } from '../core/dates';
import { holds, mayDo } from '../data/rights/mayDo';
import { myAffiliations } from '../data/sets/memberSelectors';
import { GroupApi } from '../data/sets/requests';
import type { SetRecord } from '../data/sets/types';
import { action, andClose, go } from '../data/view/menu';
import { notice } from '../data/view/notice';
import { ROUTES, routeTo } from '../data/view/route';
import { setLoadingSpinner, showModal } from '../data/view/slices';
import { slowWork } from '../data/view/slowWork';
import { i18n } from '../i18n';
import { CommonIcons } from '../icons/common';
import { dispatch, state, type Thunk } from '../store/access';
import type { ListEntry } from './list';
import { displayGroupManagement, newSubgroupAction, tacticalModeAction } from './manageMenu';
import type { Host } from './menu';

/**
 * The instance is shared and its language can change, so texts are looked up inside the functions,
 * when a window or notice is made, and not once at load.
 */
const { t } = i18n;

export const sendSms =
  (set: SetRecord, msg: string, status_requested: boolean): Thunk<Promise<void>> =>
  async (dispatch) => {
    try {
      // The set's own jid is the single recipient; the members are not listed here.
      await slowWork.follow(() => GroupApi.sendSmsAlert({ msg, recipients: [set.jid], status_requested }));
      dispatch(notice(t('common:msg:smsAlertSuccess')));
    } catch {
      dispatch(notice(t('common:err:smsAlertFail')));
      // The typed message goes back into the input, so nobody has to write it again. The answer
      // about the status update is not kept and is asked for anew.
      askForSms(set, msg);
    }
  };

/** Both buttons send: the question is only what the message offers. */
const askForStatus = (set: SetRecord, msg: string) => {
  // Makes one handler for each answer; the two differ in nothing but the flag that goes with the
  // request.
  const answer = (status_requested: boolean) => andClose(() => dispatch(sendSms(set, msg, status_requested)));
  const label = t('common:labels:requireStatusUpdate');
  dispatch(showModal({ type: 'confirm', label, onSubmit: answer(true), handleRequestClose: answer(false) }));
  return false;
};

const askForSms = (set: SetRecord, text = '') => {
  const onSubmit = (msg: string) => askForStatus(set, msg);
  // Submitting sends nothing yet: the text is handed to askForStatus, whose answer starts the
  // request.
  dispatch(showModal({ type: 'input', label: t('common:actions:sendSmsAlert'), value: text, clearText: true, onSubmit }));
  return false;
};

/** Out of a set that I was invited to. */
const leave =
  ({ jid, type }: SetRecord): Thunk<Promise<void>> =>
  async (dispatch) => {
    dispatch(setLoadingSpinner(true));
    try {
      await GroupApi.leaveInvitedSet(type!, jid);
    } catch {
      dispatch(notice(t('common:err:sorrySomethingWrong')));
    } finally {
      // Runs after success and after failure alike; otherwise a failed request would leave the
      // spinner turning.
      dispatch(setLoadingSpinner(false));
    }
  };

const showProperties = ({ jid, created, creator, deptOwner = '' }: SetRecord) => {
  const { users, depts } = state();
  // Without a creator the value stays empty, a creator found among the users shows the username,
  // and an id that is no longer there shows the text for a deactivated user.
  const creatorName = creator && (users[creator] ? users[creator].username : t('common:contextMenus:userDeactivated'));
  const data = [
    { label: t('deletedGroupsManager:labels:createdDate'), value: created && formatStamp(readDate(created)) },
    { label: t('common:labels:creator'), value: creatorName },
    { label: t('deletedGroupsManager:labels:ownerDept'), value: getAlias(depts[deptOwner]) },
    { label: t('common:labels:jid'), value: jid },
  ];
  dispatch(showModal({ type: 'data', label: t('common:labels:properties'), data }));
  return false;
};

/** What everybody can do with a set, and the way to its administration. */
export const showSetMenu = (entry: ListEntry, host: Host) => {
  const current = state();
  const { set, isInvite } = entry;
  const { jid, type, name } = set;
  // Returns before host.choose, so an invitation or my own entry leaves the host's choice as it
  // was.
  if (isInvite || jid === current.me) return;
  host.choose(jid);

  const noun = t(`common:nouns:${type}`);
  const isIncident = type === 'incident';
  const may = (what: string) => mayDo(current, set, what);
  // An entry whose condition fails stays in the array as a falsy value. The right to send an SMS
  // is named after the type: for an incident it is "incidents.send_sms".
  const options = [
    may('list') &&
      action(
        t('common:actions:viewNoun', { noun: t('common:labels:roster') }),
        CommonIcons.peopleIcon(),
        go(routeTo(ROUTES.roster, [jid])),
      ),
    may('manage') && !isIncident && tacticalModeAction(set),
    holds(current, jid, type!, `${type}s.send_sms`) &&
      action(t('common:actions:sendSmsAlert'), CommonIcons.cellphoneIcon(), () => askForSms(set)),
    action(
      t('common:actions:filterOnNoun', { noun }),
      CommonIcons.filterIcon(),
      andClose(() => host.filterOn(jid)),
      28,
    ),
    isIncident && may('manage_membership') && newSubgroupAction(set),
    may('manage') &&
      action(t('common:actions:manageNoun', { noun }), CommonIcons.manageGroupAltIcon(), () => displayGroupManagement(set, host), 28),
    !!myAffiliations(current)[jid]?.invited &&
      action(
        t('common:actions:leaveNoun', { noun }),
        CommonIcons.leaveGroupIcon(QM_GREEN),
        andClose(() => dispatch(leave(set))),
        28,
      ),
    action(t('common:labels:properties'), CommonIcons.properties(), () => showProperties(set), 28),
  ];
  dispatch(showModal({ type: 'select', label: name, options }));
};
