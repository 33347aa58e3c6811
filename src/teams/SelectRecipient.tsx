/*
 * Shows a window in which one recipient is chosen and reports its JID after a short pause.
 * useRecipients builds the rows from the store, Content filters them by the search text and draws
 * them, and SelectRecipient holds the choice, its timer and the state of the user picker. A tap on
 * a row and a pick in the user picker both end in choose, which starts the timer that calls
 * onSelect. The owner must then set visible to false, because only hiding or unmounting makes the
 * window ready for another choice.
 */
import { useEffect, useMemo, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FlatList, StyleSheet, Text } from 'react-native';
import { QM_GREEN } from '../core/colors';
import { getDisplayName } from '../core/jid';
import { isFound, pickBy } from '../core/utils';
import type { PermissionSet } from '../data/rights/permissionSets';
import { myGroups } from '../data/sets/selectors';
import groupSort from '../data/sets/sort';
import type { SetRecord } from '../data/sets/types';
import { objectTypeIcon } from '../icons/choice';
import { useSelect } from '../store/hooks';
import { Inputs } from '../ui/Inputs';
import { PickerFrame, PickerHeader } from '../ui/members/PickerFrame';
import { featureModals } from '../ui/modalRegistry';
import { centeredRow, font, fontColor, textBaseSize } from '../ui/styles';
import { SvgUri } from '../ui/SvgUri';
import { useRowsClearOfTalk } from '../ui/talkButton';
import { Touch } from '../ui/Touch';

const { UserPickerModal } = featureModals;

/** The choice is seen for a moment before the window goes. */
const PAUSE_MS = 500;
/**
 * Used by the row style as well as by layoutOf. The two must agree, or the list would scroll to
 * wrong places.
 */
const HEIGHT = 64;
/**
 * Spares the list from measuring its rows: row 3 starts at 64 * 3 = 192. This holds only while
 * nothing inside the list stands above the rows, which is why the search field and the row for
 * picking a user are outside it.
 */
const layoutOf = (_: unknown, index: number) => ({ length: HEIGHT, offset: HEIGHT * index, index });
const keyOf = ({ jid }: SetRecord) => jid;

type Choice = {
  title: string;
  titleIcon?: string;
  /** False where only my workspace and my sets can be chosen. */
  users?: boolean;
  /** Which groups and incidents are offered. */
  filter?: (set: SetRecord, permissions: PermissionSet) => boolean;
  /** Which rows cannot be chosen. */
  disableFn?: (set: SetRecord) => boolean;
};
type Properties = Choice & { visible: boolean; onSelect: (jid: string) => void; onRequestClose: () => void };

/** My own workspace, then my groups and incidents, each incident followed by its groups. */
const useRecipients = (filter: Choice['filter']) => {
  const { t } = useTranslation();
  // Undefined while the store has no record of the user; the list then starts with the sets.
  const me = useSelect((state) => state.users[state.me]);
  const groups = useSelect(myGroups);
  const permissions = useSelect((state) => state.permissions);
  // A filter that is a new function on each render would defeat this memo, so callers do well to
  // define theirs outside the component.
  return useMemo(() => {
    // Only the sets pass through the filter. My own workspace is added afterwards and is offered
    // whatever the filter says.
    const sets = groupSort(filter ? pickBy(groups, (set, jid) => filter(set, permissions[jid])) : groups);
    // The label replaces the record's own name, so the search matches what the row is called here.
    return me ? [{ ...me, name: t('common:labels:myWorkspace') }, ...sets] : sets;
  }, [filter, groups, me, permissions, t]);
};

/**
 * The set is partial because the row that opens the user picker has just a type and a name.
 */
type RowProps = { set: Partial<SetRecord>; chosen?: boolean; disabled?: boolean; onPress: () => void };

const Row = ({ set, chosen, disabled, onPress }: RowProps) => (
  <Touch
    aria-pressed={chosen}
    aria-disabled={disabled}
    disabled={disabled}
    onPress={onPress}
    style={[styles.row, set.child && styles.child, disabled && styles.disabled, chosen && styles.chosen]}
  >
    <SvgUri width={24} height={24} svgXmlData={objectTypeIcon(set)} />
    <Text numberOfLines={1} style={styles.name}>
      {getDisplayName(set)}
    </Text>
  </Touch>
);

type ContentProps = Choice & { chosen?: string; onChoose: (jid: string) => void; onPickUser: () => void; onRequestClose: () => void };

const Content = ({ title, titleIcon, users = true, filter, disableFn, chosen, onChoose, onPickUser, onRequestClose }: ContentProps) => {
  const { t } = useTranslation();
  // Undefined means that the search field is closed, empty text that it is open. Closing it drops
  // the text, so the full list comes back.
  const [search, setSearch] = useState<string>();
  const recipients = useRecipients(filter);
  const shown = recipients.filter(({ name }) => isFound(search ?? '', name));
  return (
    <>
      <PickerHeader
        title={title}
        icon={titleIcon}
        searching={search !== undefined}
        onSearch={() => setSearch(search === undefined ? '' : undefined)}
        onClose={onRequestClose}
      />
      {search !== undefined && <Inputs.Default autoFocus label={t('common:actions:filter')} value={search} onChange={setSearch} />}
      {users && <Row set={{ type: 'user', name: t('common:actions:selectUser') }} onPress={onPickUser} />}
      <FlatList
        data={shown}
        keyExtractor={keyOf}
        getItemLayout={layoutOf}
        renderItem={({ item }) => (
          <Row set={item} chosen={item.jid === chosen} disabled={disableFn?.(item)} onPress={() => onChoose(item.jid)} />
        )}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={useRowsClearOfTalk()}
      />
    </>
  );
};

/** Asks for my own workspace, for one of my sets or for a person. Its owner hides it after the choice. */
export const SelectRecipient = ({ visible, onSelect, onRequestClose, ...choice }: Properties) => {
  const { t } = useTranslation();
  const [isPicking, setPicking] = useState(false);
  const [chosen, setChosen] = useState<string>();
  // One choice for each time that the window is shown: a double tap must not do the work twice.
  const pause = useRef<ReturnType<typeof setTimeout>>(undefined);
  // The cleanup is registered only while the window is visible, and so runs when it is hidden or
  // unmounted. It stops a choice that is still pausing and resets everything for the next showing.
  useEffect(() => {
    if (!visible) return;
    return () => {
      clearTimeout(pause.current);
      pause.current = undefined;
      setChosen(undefined);
      setPicking(false);
    };
  }, [visible]);

  // Serves the rows and the user picker alike.
  const choose = (jid: string) => {
    // Comes before the check, so that the user picker closes even if the choice itself is ignored.
    setPicking(false);
    // The timer's handle stays in the ref after the timer has fired. A tap 600 ms after the first
    // is therefore still ignored if the window has not been hidden by then.
    if (!visible || pause.current !== undefined) return;
    setChosen(jid);
    // The extra argument is handed on to onSelect when the 500 ms are over.
    pause.current = setTimeout(onSelect, PAUSE_MS, jid);
  };
  // The user picker exists only while this window is visible, and a missing users counts as true,
  // as it does in Content.
  return (
    <>
      <PickerFrame visible={visible} title={choice.title} onRequestClose={onRequestClose}>
        <Content {...choice} chosen={chosen} onChoose={choose} onPickUser={() => setPicking(true)} onRequestClose={onRequestClose} />
      </PickerFrame>
      {visible && choice.users !== false && (
        <UserPickerModal
          options="users"
          visible={isPicking}
          label={t('common:actions:selectUser')}
          multidept
          onSelect={choose}
          onRequestClose={() => setPicking(false)}
        />
      )}
    </>
  );
};

const styles = StyleSheet.create({
  row: {
    ...centeredRow,
    gap: 12,
    height: HEIGHT,
    paddingHorizontal: 12,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: '#555',
  },
  child: { paddingStart: 50 },
  disabled: { opacity: 0.5 },
  chosen: { borderStartWidth: 4, borderStartColor: QM_GREEN, backgroundColor: '#333' },
  name: { flex: 1, color: fontColor.PRIMARY, ...font.REGULAR, fontSize: textBaseSize },
});
