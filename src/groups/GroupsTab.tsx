/*
 * Shows my sets and invitations as a searchable list, in which a tap switches the active set. The
 * entries, the active set and the filters come from the store, while the question and the home
 * picker are local state. A helper from createActiveRow is told of new rows, scrolling and choices
 * and works out where the list should start. Rows and menus act through one host object, whose
 * identity is kept stable so that the memoized rows are not redrawn needlessly.
 */
import { useCallback, useLayoutEffect, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, StyleSheet, View, type LayoutChangeEvent } from 'react-native';
import { QM_GREEN } from '../core/colors';
import { toggleActiveGroup } from '../data/sets/actions';
import { fetchAffiliations } from '../data/sets/rosters';
import { myGroups, setByJid } from '../data/sets/selectors';
import type { SetRecord } from '../data/sets/types';
import { setGroupTabFilters } from '../data/sets/workspace';
import { dispatch, state } from '../store/access';
import { useSelect } from '../store/hooks';
import { Search } from '../ui/Inputs';
import { Spinner } from '../ui/Spinner';
import { UpgradePolicyAlert } from '../ui/UpgradePolicy';
import { absMiddle, TAB_BAR_HEIGHT } from '../ui/styles';
import { GroupListItem, HEIGHT } from './GroupListItem';
import { GroupsTabFooter } from './GroupsTabFooter';
import { HomePicker, SetQuestion } from './SetWindows';
import { createActiveRow, roomBelow } from './activeRow';
import { showInvitation } from './joining';
import { listEntries, type ListEntry } from './list';
import type { Host, Question } from './menu';
import { showSetMenu } from './setMenu';
import { NoResults } from '../ui/NoResults';
import { TALK_TOP } from '../ui/talkButton';
import { TALK_SIDE, useIsAcross } from '../ui/useIsAcross';

const clearFilters = () => void dispatch(setGroupTabFilters({ filterOnJid: null, groupFilterText: '' }));

/** A second call for the same set ends the filter. */
const filterOn = (jid: string) => {
  // Text and single-set filter exclude each other here: setting one set clears the search text.
  if (state().groupTabFilters.filterOnJid === jid) clearFilters();
  else dispatch(setGroupTabFilters({ filterOnJid: jid, groupFilterText: '' }));
};

/** The incident stands for all its groups. */
const familyOf = ({ jid, incident }: SetRecord) => incident || jid;

/**
 * A new group from elsewhere ends the filter, which would otherwise go on showing the old family.
 * With the filter on a group of incident A, opening a new group of A keeps it, while a new group
 * of incident B clears it.
 */
const leaveFilterFor = ({ set, newGroup }: ListEntry) => {
  const filtered = setByJid(state(), state().groupTabFilters.filterOnJid ?? '');
  if (filtered && newGroup && familyOf(set) !== familyOf(filtered)) clearFilters();
};

/** The search box; while the list is narrowed to one set it shows the name of that, and can only be cleared. */
const SearchRow = () => {
  const { t } = useTranslation();
  const { filterOnJid, groupFilterText } = useSelect(({ groupTabFilters }) => groupTabFilters);
  const filteredName = useSelect((current) => (filterOnJid ? myGroups(current)[filterOnJid]?.name : undefined));
  // The filtered set can vanish from my groups while the filter is on. The box is not editable
  // then, so the effect clears the filter, before the screen is painted, and the user is not left
  // with a list narrowed to a set that is gone.
  const isLost = useSelect((current) => !!filterOnJid && !(filterOnJid in myGroups(current)));
  useLayoutEffect(() => {
    if (isLost) clearFilters();
  }, [isLost]);

  // Emptying the box resets both filters, which is how the narrowing to a single set is ended from
  // here.
  const change = (text: string) => (text ? dispatch(setGroupTabFilters({ groupFilterText: text })) : clearFilters());
  return (
    <Search
      value={filterOnJid ? (filteredName ?? '') : groupFilterText}
      onChange={change}
      editable={!filterOnJid}
      placeholder={t('common:labels:search')}
      style={styles.search}
    />
  );
};

/** Keeps clear of the talk button. */
const Banner = () => (
  <View style={[styles.banner, useIsAcross() && styles.beside]} pointerEvents="box-none">
    <UpgradePolicyAlert />
  </View>
);

/**
 * React needs unique keys, so a set must not be in the list twice, for instance as a member's
 * group and as an invitation.
 */
const keyOf = ({ set }: ListEntry) => set.jid;
/**
 * Row 10 starts at 600. This holds as long as rows have exactly this height and nothing, such as a
 * header or separator, stands between or above them.
 */
const layoutOf = (_: unknown, index: number) => ({ length: HEIGHT, offset: HEIGHT * index, index });

/** My sets and invitations. A tap makes one the set that I work in. */
export const GroupsTab = () => {
  const entries = useSelect(listEntries);
  const active = useSelect(({ activeGroups }) => activeGroups[0]);
  const filters = useSelect(({ groupTabFilters }) => groupTabFilters);
  // Kept in state rather than in a memo, so that one helper and its functions last as long as the
  // tab.
  const [{ setList, onScroll, measure, track, update }] = useState(createActiveRow);
  // Undefined means that the start depends on the height, which is not known yet: a spinner shows
  // until onLayout has measured it. An active set at index 0, or one not in the list (-1), needs
  // no measuring and starts at the top.
  const [start, setStart] = useState(() => (entries.findIndex(({ set }) => set.jid === active) > 0 ? undefined : 0));
  const [room, setRoom] = useState(TALK_TOP.tab);
  const [question, setQuestion] = useState<Question>();
  const [homeOf, setHomeOf] = useState<SetRecord>();

  // A layout effect, so the helper knows the new rows before they are painted and does not work
  // with the previous ones.
  useLayoutEffect(() => update(entries, active, filters), [update, entries, active, filters]);

  // Depends on track alone, which does not change, so host and the callbacks built on it stay the
  // same object and function across renders.
  const host = useMemo((): Host => {
    const choose = (jid: string, hasJoined = false) => {
      // Comes before the dispatch, which changes the active set and leads to the next update: by
      // then the helper already knows that the choice was made here.
      track(jid);
      dispatch(toggleActiveGroup(jid));
      void dispatch(fetchAffiliations(jid, hasJoined));
    };
    return { choose, filterOn, ask: setQuestion, pickHome: setHomeOf };
  }, [track]);
  const press = useCallback(
    (entry: ListEntry) => {
      const { jid } = entry.set;
      // An invitation is not opened by the tap itself. The set is chosen in the callback passed to
      // showInvitation, with true to say that it has just been joined.
      if (entry.isInvite) return showInvitation(entry.set, () => host.choose(jid, true));
      // Runs while the old filter is still in force, as it has to compare the entry with the set
      // filtered on.
      leaveFilterFor(entry);
      host.choose(jid);
    },
    [host],
  );
  const showOptions = useCallback(
    (entry: ListEntry) => {
      leaveFilterFor(entry);
      showSetMenu(entry, host);
    },
    [host],
  );
  // Closes the question only if it is still the one this callback was made for. A late answer to
  // an earlier question then leaves a newer one open.
  const closeQuestion = useCallback(() => setQuestion((shown) => (shown === question ? undefined : shown)), [question]);
  const closeHome = useCallback(() => setHomeOf(undefined), []);

  const onLayout = ({ nativeEvent }: LayoutChangeEvent) => {
    const { height } = nativeEvent.layout;
    // Measured for the set that is active now; the result becomes the first row to show.
    const first = measure(height, active);
    setRoom(roomBelow(height));
    // The first known start stays: a later layout, say after turning the device, does not replace
    // it, and ?? keeps a start of 0 as well.
    setStart((current) => current ?? first);
  };

  return (
    <View style={styles.screen}>
      <SearchRow />
      <View style={styles.fill} onLayout={onLayout}>
        {start === undefined ? (
          <View style={absMiddle}>
            <Spinner color={QM_GREEN} />
          </View>
        ) : (
          <FlatList
            ref={setList}
            data={entries}
            ListEmptyComponent={filters.groupFilterText ? NoResults : undefined}
            keyExtractor={keyOf}
            getItemLayout={layoutOf}
            initialScrollIndex={start}
            initialNumToRender={7}
            windowSize={5}
            maxToRenderPerBatch={5}
            renderItem={({ item }) => <GroupListItem entry={item} onPress={press} onOptions={showOptions} />}
            onScroll={onScroll}
            scrollEventThrottle={16}
            keyboardShouldPersistTaps="handled"
            contentContainerStyle={{ paddingBottom: room }}
          />
        )}
        <Banner />
      </View>
      <GroupsTabFooter />
      {question && <SetQuestion question={question} onClose={closeQuestion} />}
      {homeOf && <HomePicker set={homeOf} onClose={closeHome} />}
    </View>
  );
};

/**
 * In the banner's style list beside comes last, so its bottom and end replace those of banner,
 * while position and maxWidth stay in force.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, marginTop: TAB_BAR_HEIGHT },
  fill: { flex: 1 },
  search: { height: 50, borderWidth: 0, borderBottomWidth: StyleSheet.hairlineWidth },
  banner: { position: 'absolute', bottom: TALK_TOP.tab, end: 10, maxWidth: 250 },
  beside: { bottom: 5, end: TALK_SIDE },
});
