/*
 * Draws one row of the group list: icon, name, incident, status marks and an options button. The
 * row is memoized and reads small values from the store by itself, so a change to one set need not
 * draw the others again. It changes nothing in the store; taps and long presses go to the
 * callbacks of the list together with the entry.
 */
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { INVITE_PENDING, QM_DARK_GREEN, QM_ORANGE, QM_WARNING } from '../core/colors';
import { hasLifecycleCapability } from '../data/rights/mayDo';
import { objectIcon } from '../icons/choice';
import { CommonIcons } from '../icons/common';
import { MiddleText } from '../platform/middleText';
import type { State } from '../store/access';
import { useSelect } from '../store/hooks';
import { HorizontalRule } from '../ui/HorizontalRule';
import { IconButton } from '../ui/IconButton';
import { SvgUri } from '../ui/SvgUri';
import { Touch } from '../ui/Touch';
import { centeredRow, font, keepsColors } from '../ui/styles';
import type { ListEntry } from './list';

/** Of every row, so that the list knows the place of each without measuring. */
export const HEIGHT = 60;

/**
 * Replaces the theme's text colour as well, because the theme's own might not be readable on this
 * blue.
 */
const SELECTED = { background: 'rgb(0,68,255)', text: '#ffff00' };
/** Larger letters would not fit. */
const LARGEST = 1.2;

/** Somebody has to do something, or the server deletes the set. Groups of an incident stay as long as it does. */
const isExpiring = (state: State, { set }: ListEntry) =>
  hasLifecycleCapability(state) &&
  !set.incident &&
  set.lifecycleStatus?.state === 'inactive' &&
  state.depts[set.deptOwner ?? '']?.lifecyclePolicy?.lifecycle_policy_enabled === true;

/**
 * Made once when the module loads and shared by the rows. The label doubles as the React key of
 * the mark, so no two marks may have the same one.
 */
const MARKS = {
  expiring: { label: 'lifecycleStatusPanel:status:inactive', icon: CommonIcons.expirationIcon(QM_WARNING) },
  tactical: { label: 'common:labels:tactical', icon: CommonIcons.tacticalModeIcon() },
  emergency: { label: 'emergencyAlert:title', icon: CommonIcons.alert() },
};

/** What the row shows besides its entry. */
const useMarks = (entry: ListEntry) => {
  const { jid, mode } = entry.set;
  // Both store hooks run on every render, whether or not their mark ends up visible. Putting one
  // behind a condition would break React's rule that hooks keep their order.
  const shown = {
    expiring: useSelect((state) => isExpiring(state, entry)),
    tactical: mode === 'tactical',
    emergency: useSelect(({ emergencyAlert }) => jid in emergencyAlert.events),
  };
  // This list fixes the order, for the icons as well as for the spoken label: a tactical set with
  // an alert shows the tactical mark first.
  return (['expiring', 'tactical', 'emergency'] as const).filter((name) => shown[name]).map((name) => MARKS[name]);
};

/**
 * Both callbacks must keep their identity between renders of the list; a new function each time
 * would defeat the memo and redraw the rows.
 */
type Properties = { entry: ListEntry; onPress: (entry: ListEntry) => void; onOptions: (entry: ListEntry) => void };

/** One of my sets, or an invitation. */
export const GroupListItem = memo(({ entry, onPress, onOptions }: Properties) => {
  const { set, isInvite, child, highlight, newGroup } = entry;
  const { t } = useTranslation();
  const theme = useSelect((state) => state.theme);
  // Reduced to a boolean inside the selector, so that switching sets matters to the row that is
  // left and the one that is entered, not to the others.
  const selected = useSelect(({ activeGroups }) => activeGroups[0] === set.jid);
  const isMine = useSelect(({ me }) => me === set.jid);
  // A child row leaves the incident's name out, both on screen and in the label.
  const incidentName = useSelect(({ incidents }) => (child ? undefined : incidents[set.incident ?? '']?.name));
  const marks = useMarks(entry);

  const name = set.name || t('common:labels:myWorkspace');
  // Highlight and new group are shown by colour alone, so the label says it in words for those who
  // cannot see them.
  const news = highlight || newGroup ? t('mobile:newContent') : undefined;
  // Empty parts drop out before joining: a set called "Team 4" in tactical mode, with no incident
  // and no news, reads "Team 4, Tactical".
  const label = [isInvite ? t('common:labels:invitationTo', { name }) : name, incidentName, ...marks.map((mark) => t(mark.label)), news]
    .filter(Boolean)
    .join(', ');
  // The first match wins: an invitation keeps its colour even when selected, and selection covers
  // the colour of a new group. With none of them the value is undefined and the row stays without
  // a background.
  const background = (isInvite && INVITE_PENDING) || (selected && SELECTED.background) || (newGroup && QM_DARK_GREEN) || undefined;
  const color = selected ? SELECTED.text : theme.textColor.PRIMARY;

  return (
    <View style={[styles.row, { backgroundColor: background }, background !== undefined && keepsColors]}>
      <View style={[styles.edge, highlight && styles.highlight]} />
      <Touch
        aria-label={label}
        // Screen readers of browsers read "pressed", those of phones "selected".
        aria-pressed={selected}
        accessibilityState={{ selected }}
        onPress={() => onPress(entry)}
        onLongPress={() => onOptions(entry)}
        style={[styles.press, child && styles.child]}
      >
        <SvgUri width={30} height={30} svgXmlData={objectIcon(set)} />
        <View style={styles.texts}>
          <MiddleText maxFontSizeMultiplier={LARGEST} style={[styles.name, { color }]}>
            {name}
          </MiddleText>
          {incidentName && (
            <Text numberOfLines={1} maxFontSizeMultiplier={LARGEST} style={[styles.incident, { color: theme.textColor.HEADING }]}>
              {incidentName}
            </Text>
          )}
        </View>
        {marks.map((mark) => (
          <View key={mark.label} style={selected && styles.plate}>
            <SvgUri width={22} height={22} svgXmlData={mark.icon} />
          </View>
        ))}
      </Touch>
      {isMine || isInvite ? (
        <View style={styles.noOptions} />
      ) : (
        <IconButton
          iconLibrary="Ionicons"
          iconName="ellipsis-horizontal"
          iconSize={28}
          iconColor={theme.iconColor}
          btnStyle={styles.options}
          onPress={() => onOptions(entry)}
          accessibilityLabel={`${t('common:labels:options')}, ${name}`}
        />
      )}
      <HorizontalRule />
    </View>
  );
});
// The function given to memo is anonymous, so without this the component would have no name in
// React's tools and warnings.
GroupListItem.displayName = 'GroupListItem';

/**
 * The row height is fixed, so the texts must fit: line heights of 29 and 17 make 46, and at the
 * largest scale of 1.2 about 55, still below 60. A child's padding of 38 is the usual 8 plus the
 * 30 of an icon, which indents it by one icon.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', height: HEIGHT },
  edge: { width: 10 },
  highlight: { ...keepsColors, backgroundColor: QM_ORANGE },
  press: { ...centeredRow, flex: 1, gap: 10, paddingStart: 8 },
  child: { paddingStart: 38 },
  texts: { flex: 1 },
  name: { ...font.REGULAR, fontSize: 24, lineHeight: 29 },
  incident: { ...font.REGULAR, fontSize: 14, lineHeight: 17 },
  // The marks have colours of their own, which the blue of the selected row would swallow.
  plate: { padding: 3, borderRadius: 6, backgroundColor: '#fff' },
  options: { width: 58 },
  noOptions: { width: 30 },
});
