/*
 * Covers the screen with the state of one set at a time, the first of pendingActions. Closing
 * removes that jid from the store, which lets the next one come to the front. The panel reads the
 * set, its status, the loading flag and the errors from the store, and does not request the status
 * itself. Warning and header stay in place, while the current state and the actions are handed to
 * the timeline as children and scroll with its events.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { QM_GRAYSCALE_3, QM_GREEN, QM_LIGHT_GREEN, QM_WARNING } from '../core/colors';
import { formatDay, readDate } from '../core/dates';
import { getDisplayName } from '../core/jid';
import { daysBetween, entityKey, inDays, removePendingAction, type GroupLifecycleStatus } from '../data/sets/lifecycle';
import { setByJid } from '../data/sets/selectors';
import type { SetRecord } from '../data/sets/types';
import { objectIcon } from '../icons/choice';
import { CommonIcons } from '../icons/common';
import { NO_ANSWER } from '../net/request';
import { MiddleText } from '../platform/middleText';
import { dispatch } from '../store/access';
import { useSelect } from '../store/hooks';
import { CloseButton } from '../ui/CloseButton';
import { hiddenWhen, Layer } from '../ui/Layer';
import { useAlert } from '../ui/ModalWindow';
import { Spinner } from '../ui/Spinner';
import { SvgUri } from '../ui/SvgUri';
import { absMiddle, centeredRow, cover, font, fullWidth, textBaseSize } from '../ui/styles';
import { LifecycleActions } from './LifecycleActions';
import { Fact, Heading } from './LifecycleFacts';
import { LifecycleTimeline } from './LifecycleTimeline';
import { TALK_TOP, useTalkLevel } from '../ui/talkButton';
import { UrgentText } from '../ui/Urgent';
import { TALK_SIDE, useIsAcross } from '../ui/useIsAcross';

/**
 * The set may be unknown. Icon and name are missing then, but the close button is there, so the
 * overlay can be left.
 */
const Header = ({ set, onClose }: { set?: SetRecord; onClose: () => void }) => {
  return (
    <View style={styles.header}>
      <SvgUri width={24} height={24} svgXmlData={CommonIcons.expirationIcon(QM_GREEN)} />
      {set && <SvgUri width={24} height={24} svgXmlData={objectIcon(set)} />}
      <View style={styles.title}>
        <MiddleText role="heading" style={styles.name}>
          {set && getDisplayName(set)}
        </MiddleText>
      </View>
      <CloseButton color={QM_GREEN} size={20} onPress={onClose} />
    </View>
  );
};

/**
 * Turns null into undefined and keeps 0, which is a real deadline. Callers must compare with
 * undefined: a test for truth would hide the last day.
 */
const daysLeft = ({ days_remaining_to_delete: days }: GroupLifecycleStatus) => days ?? undefined;

const WarningCard = ({ type, status }: { type: string; status: GroupLifecycleStatus }) => {
  const { t } = useTranslation();
  const days = daysLeft(status);
  // The count is the number of calendar days since the last use: from late one evening to just
  // after midnight two nights on makes 2. A date that is missing or can't be read gives null and
  // counts as 0.
  const text = t('lifecycleStatusPanel:msg:inactiveWarning', {
    type: t(`reporting:${type}`),
    count: daysBetween(readDate(status.last_activity_at), new Date()) ?? 0,
    deadline: days === undefined ? '' : formatDay(inDays(days)),
  });
  return <Text style={styles.warning}>{text}</Text>;
};

const CurrentState = ({ status }: { status: GroupLifecycleStatus }) => {
  const { t } = useTranslation();
  const { state, last_activity_at: lastActivity } = status;
  // Without a deadline the line for it is left out, while 0 days are shown.
  const days = daysLeft(status);
  return (
    <View>
      <Heading text={t('lifecycleStatusPanel:currentState')} />
      <Fact
        label={t('lifecycleStatusPanel:states:status')}
        value={t(`lifecycleStatusPanel:status:${state}`)}
        style={state === 'inactive' && styles.inactive}
      />
      {!!lastActivity && <Fact label={t('lifecycleStatusPanel:states:lastActive')} value={formatDay(readDate(lastActivity))} />}
      {days !== undefined && (
        <Fact
          label={t('lifecycleStatusPanel:states:deadline')}
          value={t('lifecycleStatusPanel:states:daysRemainingToDelete', { date: formatDay(inDays(days)), count: days })}
        />
      )}
    </View>
  );
};

/** The text that has come last. It stays when its source is cleared, or nobody would have time to read it. */
const useLatest = (...texts: (string | null | undefined)[]) => {
  // What is there at the first render counts as seen, so an error from before the panel opened is
  // not shown. The state keeps the texts by place, and the callers must pass them in the same
  // order each time.
  const [{ seen, latest }, setState] = useState({ seen: texts, latest: '' });
  const changed = texts.filter((text, place) => text !== seen[place]);
  // Setting state while rendering makes React render again at once, before anything is shown. The
  // condition is needed, or this would never end. When ['A', undefined] follows two empty places,
  // latest becomes 'A'. When 'A' is cleared, the change holds no text and 'A' stays. Of two new
  // texts the first wins.
  if (changed.length > 0) setState({ seen: texts, latest: changed.find(Boolean) ?? latest });
  return latest;
};

/** Where a set stands between its last use and its deletion, and what can be done about it. */
const LifecycleStatus = ({ jid, onClose }: { jid: string; onClose: () => void }) => {
  const set = useSelect((current) => setByJid(current, jid));
  // The status is stored under the bare jid, but loading and errors under this key, which for a
  // group is 'group:' followed by the jid.
  const key = entityKey({ type: set?.type, jid });
  const status = useSelect(({ lifecycle }) => lifecycle.status.byGroupId[jid]);
  const loading = useSelect(({ lifecycle }) => lifecycle.status.loading[key]);
  // The error of the status comes first, so it wins over one of the events that arrives in the
  // same render.
  const failure = useLatest(
    useSelect(({ lifecycle }) => lifecycle.status.errors[key]),
    // That nobody has answered ends by itself, and the timeline says so.
    useSelect(({ lifecycle: { events } }) => (events.errors[key] === NO_ANSWER ? null : events.errors[key])),
  );
  const isAcross = useIsAcross();
  // The order matters: the veil comes after the content it covers, and the failure after the veil,
  // so that it can be read while something loads.
  return (
    <View style={styles.panel}>
      <Header set={set} onClose={onClose} />
      {set?.type && status?.state === 'inactive' && <WarningCard type={set.type} status={status} />}
      <LifecycleTimeline type={set?.type} jid={jid}>
        {status && <CurrentState status={status} />}
        {set && status && <LifecycleActions set={set} status={status} onClose={onClose} />}
      </LifecycleTimeline>
      {loading && (
        <View style={styles.veil}>
          <Spinner color={QM_LIGHT_GREEN} />
        </View>
      )}
      {failure ? <UrgentText style={[styles.failure, isAcross && styles.beside]}>{failure}</UrgentText> : null}
    </View>
  );
};

/** Shows the sets that wait for an answer one after another, over every screen. */
export const LifecyclePendingActions = ({ pendingActions: [jid] }: { pendingActions: string[] }) => {
  const { t } = useTranslation();
  const covered = useAlert();
  // Called before the return below, so that it also learns when the last set has gone.
  useTalkLevel(!!jid);
  if (!jid) return null;
  // The key gives each set a fresh LifecycleStatus. Without it, useLatest would carry the failure
  // text of one set over to the next.
  return (
    <View style={styles.overlay} {...hiddenWhen(covered)}>
      <Layer key={jid} accessibilityLabel={t('common:labels:lifecycleDetails')}>
        <LifecycleStatus jid={jid} onClose={() => dispatch(removePendingAction(jid))} />
      </Layer>
    </View>
  );
};

/**
 * beside comes after failure in the style array, so its bottom of 50 replaces the distance that
 * keeps the text above the talk button.
 */
const styles = StyleSheet.create({
  overlay: { ...cover, zIndex: 99, backgroundColor: '#000000D9' },
  panel: { flex: 1, backgroundColor: QM_GRAYSCALE_3 },
  header: { ...centeredRow, gap: 10, paddingStart: 15, paddingEnd: 5, paddingVertical: 5 },
  title: { flex: 1 },
  name: { color: '#fff', ...font.BOLD, fontSize: textBaseSize },
  warning: { padding: 15, color: '#000', backgroundColor: QM_WARNING, ...font.BOLD, fontSize: textBaseSize },
  inactive: { color: QM_WARNING, fontSize: textBaseSize + 2 },
  veil: { ...cover, ...absMiddle, backgroundColor: 'rgba(0, 0, 0, 0.5)' },
  failure: {
    ...fullWidth,
    bottom: TALK_TOP.window,
    marginHorizontal: 10,
    padding: 15,
    color: '#fff',
    // White on this red has little contrast: weight and size make up for it.
    backgroundColor: 'red',
    ...font.BOLD,
    fontSize: 19,
  },
  beside: { bottom: 50, end: TALK_SIDE },
});
