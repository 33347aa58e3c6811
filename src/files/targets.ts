import { flashMessage } from '../core/flashMessage';
import { getDisplayName } from '../core/jid';
import { ACTION, getActions, type Action } from '../data/files/actionRules';
import { getFileName } from '../data/files/fileNames';
import { FileSystem } from '../data/files/fileSystem';
import { copyObject } from '../data/files/requests';
import { myGroups } from '../data/sets/selectors';
import groupSort from '../data/sets/sort';
import type { SetRecord } from '../data/sets/types';
import { failureText } from '../data/transfers/failure';
import type { ModalOption } from '../data/view/modalMetadata';
import { notice } from '../data/view/notice';
import { CONNECTED_STATES } from '../data/view/route';
import { showModal } from '../data/view/slices';
import { i18n } from '../i18n';
import { objectIcon } from '../icons/choice';
import { dispatch, state, type Thunk } from '../store/access';
import type { Row } from './folder';

const { t } = i18n;

export const SHARES: Action[] = [ACTION.SHARE_EDIT, ACTION.SHARE_READ_ONLY];

type Target = SetRecord & { rootNodeId: number };

/** My own workspace and my groups and incidents, as far as the file can be brought there in one of these ways. */
export const targetsFor = (file: Row, wanted: Action[]): Target[] => {
  const { users, me } = state();
  const sets = [...(users[me] ? [users[me]] : []), ...groupSort(myGroups(state()))];
  return sets.filter(
    (set): set is Target => !!set.rootNodeId && Object.keys(getActions(file, set.jid, set.rootNodeId, new Set(wanted))).length > 0,
  );
};

/** Some work makes sense only at once. Tells whether it can be done now, and says so when it cannot. */
export const isOnline = () => {
  if (CONNECTED_STATES.has(state().authentication.status)) return true;
  flashMessage(t('common:msg:forbiddenWhileOffline'));
  return false;
};

const chooseTarget = (label: string, targets: Target[], run: (target: Target) => unknown) => {
  if (!isOnline()) return true;
  const options = targets.map((target): ModalOption => ({
    value: target.jid,
    text: target.jid === state().me ? t('common:labels:myWorkspace') : getDisplayName(target),
    icon: objectIcon(target),
    isChild: target.child,
    noIcon: true,
    onSelect: () => {
      void run(target);
      return true;
    },
  }));
  dispatch(showModal({ type: 'select', label, options, hasSearch: options.length > 8 }));
  return false;
};

const copyTo =
  (file: Row, { rootNodeId }: Target): Thunk<Promise<void>> =>
  async (dispatch) => {
    try {
      await copyObject(file.nodeId, rootNodeId);
    } catch (error) {
      dispatch(notice(failureText(error)));
    }
  };

export const copy = (file: Row) =>
  chooseTarget(`${t('common:actions:copy')} "${getFileName(file)}"`, targetsFor(file, [ACTION.COPY]), (target) =>
    dispatch(copyTo(file, target)),
  );

/** What the others may do with it is asked afterwards. */
export const share = (file: Row) =>
  chooseTarget(`${t('common:labels:shareSettings')}: ${getFileName(file)}`, targetsFor(file, SHARES), ({ jid, rootNodeId }) =>
    FileSystem.send(jid, rootNodeId, [file], new Set(SHARES), { onFailure: flashMessage }),
  );
