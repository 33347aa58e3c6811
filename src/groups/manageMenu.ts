import { naturalSort } from '../core/utils';
import { hasLifecycleCapability, holds, mayDo } from '../data/rights/mayDo';
import { isAsync } from '../data/sets/asyncEndpoints';
import { setGroupMode } from '../data/sets/actions';
import { copyGroup } from '../data/sets/copyGroup';
import { addPendingAction } from '../data/sets/lifecycle';
import { updateProfile } from '../data/sets/profile';
import { myDepts, myGroups } from '../data/sets/selectors';
import { requestSet } from '../data/sets/requests';
import { convertGroupAndWait, incidentClone, ServerTask } from '../data/sets/serverTasks';
import type { SetRecord } from '../data/sets/types';
import { attempt, refusalText, succeeded } from '../data/transfers/failure';
import { ROUTES, routeTo } from '../data/view/route';
import { action, andClose, confirmFirst, go } from '../data/view/menu';
import { notice } from '../data/view/notice';
import { showModal } from '../data/view/slices';
import { i18n } from '../i18n';
import { objectIcon } from '../icons/choice';
import { CommonIcons } from '../icons/common';
import { FileIcons } from '../icons/files';
import { MapToolIcons } from '../icons/mapTools';
import { unlessDone, type RequestError } from '../net/request';
import { dispatch, state, type Thunk } from '../store/access';
import { isOnline } from '../ui/isOnline';
import { isNotEmpty } from '../ui/validators';
import { deactivate } from './deactivate';
import type { Host } from './menu';
import { changeMyPlace } from './myPlace';

const { t } = i18n;

export const tacticalModeAction = ({ jid, mode }: SetRecord) => {
  const isTactical = mode === 'tactical';
  const toggle = andClose(() => dispatch(setGroupMode(jid, isTactical ? 'normal' : 'tactical')));
  return action(t('common:contextMenus:toggleTacticalMode'), CommonIcons.tacticalModeIcon(isTactical ? undefined : '#fff'), toggle, 30);
};

export const newSubgroupAction = ({ jid }: SetRecord) =>
  action(t('groupManager:createNewSubGroup'), CommonIcons.createGroupAltIcon(), go(routeTo(ROUTES.createGroup, ['group', jid])));

const setHomeLocation = (set: SetRecord, host: Host) => {
  if (isOnline()) host.pickHome(set);
  return true;
};

const setColor = ({ jid, color }: SetRecord) => {
  const onColor = (picked: { color: string }) =>
    void dispatch(attempt(() => succeeded(dispatch(updateProfile(jid, { color: picked.color.slice(1) })))));
  dispatch(showModal({ type: 'color', color: `#${color || '0000ff'}`, onColor }));
  return false;
};

const rename = (set: SetRecord, host: Host, typed = set.name, error?: string) => {
  const { jid, type, name = '' } = set;
  const send =
    (newName: string): Thunk<Promise<void>> =>
    async (dispatch) => {
      const change = () => succeeded(dispatch(updateProfile(jid, { name: newName })));
      const isDone = await dispatch(attempt(change, (reason) => rename(set, host, newName, reason)));
      if (isDone) dispatch(notice(t('mobile:renamedSuccess', { groupName: name, newName })));
    };
  const onSubmit = (newName: string) => {
    host.ask({
      jid,
      prompt: t('mobile:renameConfirmation', { current: name, new: newName }),
      onSubmit: () => void dispatch(send(newName)),
    });
    return true;
  };
  const label = t('common:actions:renameNoun', { noun: t(`common:nouns:${type}`) });
  dispatch(showModal({ type: 'input', label, value: typed, error, clearText: true, validators: [isNotEmpty], onSubmit }));
  return false;
};

const convert = ({ jid, name, deptOwner = '' }: SetRecord) =>
  confirmFirst(t('common:contextMenus:convertToIncidentPrompt', { name }), () => {
    // The incident appears when the server has made it.
    const send = () => convertGroupAndWait(deptOwner, jid, isAsync('ConvertGroupToIncident'));
    void dispatch(attempt(() => unlessDone(send(), async () => !!(await requestSet(jid))?.incident)));
  });

const cloneStructure = ({ jid, name }: SetRecord) => {
  const task = Object.values(state().tasks).find(({ targetId }) => targetId === jid);
  const icon = CommonIcons.cloneIncidentIcon();
  const start = andClose(() => dispatch((own) => incidentClone(jid, own)));
  if (task?.status === ServerTask.ERROR) return action(t('common:actions:retryCloneIncidentStructure'), icon, start);
  if (task) return { ...action(t('common:labels:incidentCloningInProgress'), icon, start), disabled: true };
  const ask = () => confirmFirst(t('common:contextMenus:clonePromptIncident', { name }), start);
  return action(t('common:actions:cloneIncidentStructure'), icon, ask);
};

const managedIncidents = () =>
  Object.values(state().incidents)
    .filter((incident) => holds(state(), incident.jid, 'incident', 'incidents.manage_incident'))
    .sort((a, b) => naturalSort(a.name ?? '', b.name ?? ''));

const cloneToIncident = (set: SetRecord, incidents: SetRecord[]) => {
  const { name } = set;
  const options = incidents.map((incident) => {
    const question = t('groupManager:selectModal:confirmPrompt', { group: name, incident: incident.name });
    const ask = () => confirmFirst(question, () => void dispatch(attempt(() => dispatch(copyGroup(incident, set)))));
    return { ...action(incident.name ?? '', objectIcon(incident), ask), value: incident.jid };
  });
  dispatch(showModal({ type: 'select', label: t('common:contextMenus:addCloneToIncidentPrompt', { name }), options }));
  return false;
};

const PLACES = ['manager', 'manager-assistant', 'member'];

/** The server takes whole rosters, so everybody's place goes along with my leaving. */
const leave =
  (set: SetRecord): Thunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { affiliations, me } = getState();
    const others = (affiliations[set.jid] ?? []).filter(({ member }) => member !== me);
    const places = PLACES.map((affiliation) => ({
      members: others.filter((entry) => entry.affiliation === affiliation).map(({ member }) => member),
      affiliation,
    }));
    try {
      await changeMyPlace(set, [...places, { members: [me], affiliation: 'none' }], true);
    } catch (error) {
      dispatch(notice(refusalText(error as RequestError)));
    }
  };

const end = (set: SetRecord, host: Host, archive: boolean) => {
  const prompt = `${t(archive ? 'common:actions:archive' : 'common:actions:delete')} ${set.name}?`;
  host.ask({ jid: set.jid, prompt, onSubmit: () => dispatch(deactivate(set, archive)) });
  return true;
};

/** Everything that looks after a set. */
export const displayGroupManagement = (set: SetRecord, host: Host) => {
  const current = state();
  const { jid, type, name, incident, color, deptOwner = '', myAffiliation } = set;
  const isIncident = type === 'incident';
  /** It comes and goes with an incident of mine, however its row was found. */
  const isChild = !!incident && incident in myGroups(current);
  const noun = t(`common:nouns:${type}`);
  const may = (what: string) => mayDo(current, set, what);
  const mayArchive = !hasLifecycleCapability(current) || !!myDepts(current)[deptOwner]?.lifecyclePolicy?.archive_capability_enabled;
  const incidents = isIncident || incident ? [] : managedIncidents();
  const mayConvert = !isIncident && !incident && holds(current, current.defaultDept, 'dept', 'agency.create_incident');

  const options = [
    may('manage_membership') &&
      action(
        t('common:actions:editNoun', { noun: t('common:labels:roster') }),
        CommonIcons.manageGroupIcon(),
        go(routeTo(ROUTES.editRoster, [jid])),
      ),
    action(t('wb:setHomeLocation'), MapToolIcons.setHomeIcon(), () => setHomeLocation(set, host)),
    action(t('departmentProfile:setColor'), CommonIcons.circleIcon(`#${color || 'ffffff'}`), () => setColor(set), 30),
    !isIncident && tacticalModeAction(set),
    may('manage') && action(t('common:actions:renameNoun', { noun }), CommonIcons.notesIcon(), () => rename(set, host)),
    may('manage_membership') && isIncident && newSubgroupAction(set),
    mayConvert && action(t('common:labels:convertToIncident'), CommonIcons.incidentIcon(), () => convert(set)),
    isIncident && may('manage') && cloneStructure(set),
    incidents.length > 0 &&
      action(t('groupManager:selectModal:label'), CommonIcons.cloneGroupToIncidentsIcon(), () => cloneToIncident(set, incidents)),
    !isIncident &&
      !isChild &&
      myAffiliation !== 'manager' &&
      action(
        t('common:actions:leaveNoun', { noun }),
        CommonIcons.leaveGroupIcon(),
        andClose(() => dispatch(leave(set))),
      ),
    may('delete') && !isChild && action(t('common:actions:deleteNoun', { noun }), FileIcons.trashIcon(), () => end(set, host, false)),
    may('archive') &&
      !isChild &&
      mayArchive &&
      action(t('common:actions:archiveNoun', { noun }), CommonIcons.archiveGroupIcon(), () => end(set, host, true)),
    hasLifecycleCapability(current) &&
      may('manage') &&
      !isChild &&
      action(
        t('common:labels:lifecycleDetails'),
        CommonIcons.expirationIcon(),
        andClose(() => dispatch(addPendingAction(jid))),
      ),
  ];
  dispatch(showModal({ type: 'select', label: t('common:actions:manageNoun', { noun: name }), options }));
  return false;
};
