/*
 * Offers to extend, archive or delete a set whose lifecycle is active or inactive. What is offered
 * depends on my rights, on the policy of the department that owns the set, and for an extension
 * also on the status. A press first asks for confirmation, and then dispatches the request.
 * Archiving and deleting share one path through end, which marks the local record once the server
 * has agreed. With nothing to offer, the heading is left out too.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { QM_GRAYSCALE_1, QM_GREEN } from '../core/colors';
import { formatDay } from '../core/dates';
import { getDisplayName } from '../core/jid';
import { mayDo } from '../data/rights/mayDo';
import { inDays, type GroupLifecycleStatus } from '../data/sets/lifecycle';
import { extendInactivity } from '../data/sets/lifecycleRequests';
import { updateGroups, updateIncidents } from '../data/sets/records';
import type { SetRecord } from '../data/sets/types';
import { dispatch, type Thunk } from '../store/access';
import { useSelect } from '../store/hooks';
import { Touch } from '../ui/Touch';
import { font, textBaseSize, touchTarget } from '../ui/styles';
import { Heading } from './LifecycleFacts';
import { deactivate } from './deactivate';
import { confirmFirst } from '../data/view/menu';

const QUESTIONS = {
  group: {
    extend: 'lifecycleStatusPanel:confirmExtendDeadlineGroup',
    archive: 'lifecycleStatusPanel:confirmArchiveGroup',
    delete: 'lifecycleStatusPanel:confirmDeleteGroup',
  },
  incident: {
    extend: 'lifecycleStatusPanel:confirmExtendDeadlineIncident',
    archive: 'lifecycleStatusPanel:confirmArchiveIncident',
    delete: 'lifecycleStatusPanel:confirmDeleteIncident',
  },
};

/**
 * Archiving and deleting differ just in the flag for the server. In the local store both mark the
 * record as deleted.
 */
const end =
  (set: SetRecord, archive: boolean): Thunk<Promise<void>> =>
  async (dispatch) => {
    // False means that the server has not done it. The record must then stay as it is, or a living
    // set would vanish from the store.
    if (!(await dispatch(deactivate(set, archive)))) return;
    const update = set.type === 'incident' ? updateIncidents : updateGroups;
    dispatch(update({ [set.jid]: { deleted: true } }));
  };

type Properties = { set: SetRecord; status: GroupLifecycleStatus; onClose: () => void };

/** What I may do about the deadline of a set. */
export const LifecycleActions = ({ set, status, onClose }: Properties) => {
  const { t } = useTranslation();
  // A set without an owner gets '' here, which leads to the empty return below.
  const { jid, type, deptOwner = '' } = set;
  const policy = useSelect(({ lifecycle }) => lifecycle.policy.effective[deptOwner]);
  const mayManage = useSelect((current) => mayDo(current, set, 'manage'));
  const mayArchive = useSelect((current) => mayDo(current, set, 'archive'));
  const mayDelete = useSelect((current) => mayDo(current, set, 'delete'));

  const exists = status.state === 'active' || status.state === 'inactive';
  const targetName = getDisplayName(set);
  // This return has to stay below the selectors: hooks must run in the same order at each render,
  // also when nothing is drawn.
  if (!exists || !targetName || !deptOwner) return null;

  const questions = QUESTIONS[type === 'incident' ? 'incident' : 'group'];
  // Without a policy this is 0, and an extension by 0 days is not offered.
  const days = policy?.inactive_extend_days ?? 0;
  const extend = () => {
    // With 3 days left and 14 added, the question names the day 17 days ahead. The date serves the
    // question alone: the request carries the id and the type, and no deadline.
    const date = formatDay(inDays((status.days_remaining_to_delete ?? 0) + days));
    confirmFirst(t(questions.extend, { count: days, date, targetName }), () => dispatch(extendInactivity({ id: jid, type })));
  };
  // Called while rendering to make the handler of a button. The second call asks, and the callback
  // acts.
  const endAfter = (question: string, archive: boolean) => () =>
    confirmFirst(t(question, { targetName }), () => {
      // The end of the set is not waited for: the panel closes as soon as the user has confirmed.
      void dispatch(end(set, archive));
      onClose();
    });

  // An extension needs the right to manage, an inactive set, an extension that is left and a
  // number of days above 0. Archiving needs an explicit true in the policy, so a missing policy
  // counts as no. Deleting needs the right alone.
  const offered = [
    {
      text: 'lifecycleStatusPanel:actions:extendDeadline',
      shown: mayManage && status.state === 'inactive' && !!status.extensions_remaining && !!days,
      onPress: extend,
    },
    {
      text: 'common:actions:archive',
      shown: mayArchive && policy?.archive_capability_enabled === true,
      onPress: endAfter(questions.archive, true),
    },
    { text: 'common:actions:delete', shown: mayDelete, onPress: endAfter(questions.delete, false) },
  ].filter(({ shown }) => shown);
  if (offered.length === 0) return null;

  return (
    <View>
      <Heading text={t('lifecycleStatusPanel:label:actions')} />
      <View style={styles.buttons}>
        {offered.map(({ text, onPress }) => (
          <Touch key={text} onPress={onPress} style={styles.button}>
            <Text style={styles.text}>{t(text)}</Text>
          </Touch>
        ))}
      </View>
    </View>
  );
};

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  button: { ...touchTarget, paddingHorizontal: 18, borderRadius: 14, backgroundColor: QM_GRAYSCALE_1 },
  text: { color: QM_GREEN, ...font.BOLD, fontSize: textBaseSize },
});
